/*
 * Fills the controls page from the input settings and writes the player's changes back. An event
 * of the view reaches a handler of the controller, which changes the settings but no widget. The
 * page follows through OnObjectChanged, which applies the whole model again, so the controller
 * observes the settings while the page is enabled. When Chosen returns null, the handlers do
 * nothing.
 */
#include "game/widgets/options_controls.h"

#include "engine/base/text.h"
#include "engine/ui/slider.h"
#include "engine/ui/text.h"
#include "game/framework/core/app_controller.h"
#include "game/framework/core/virtual_input.h"

namespace {

constexpr float kDefaultSensitivity = 50;

// Null while the game is quitting.
InputSettings* Chosen() {
  return AppController::IsAlive() ? &AppController::Instance()->Model()->InputSettings() : nullptr;
}

std::string Percent(float value) {
  // Rounds to a whole number, so 49.6 becomes 50.
  return Format("{0:00}%", std::nearbyint(value));
}

}

void OptionsControlsView::OnApplyModel(const std::any& model) {
  // The pointer form of any_cast gives null instead of throwing if the type differs. The match
  // must be exact: a const InputSettings* would be ignored too.
  const auto* given = std::any_cast<InputSettings*>(&model);
  if (!given) return;
  const InputSettings& settings = **given;
  sensitivityTextX->text = Percent(settings.SensivityX());
  sensitivityTextY->text = Percent(settings.SensivityY());
  sensitiveYSlider->SetValue(settings.SensivityY());
  sensitiveXSlider->SetValue(settings.SensivityX());
  autoAttack.SetActive(settings.AutoAttack());
  autoAim.SetActive(settings.AutoAim());
  // Must come after the SetActive calls above, because both set the same objects. With fixed
  // assists, neither arrow can be pressed and the labels show the off state, whatever the settings
  // say.
  if (settings.AssistsAreFixed()) {
    autoAttack.SetUnavailable();
    autoAim.SetUnavailable();
  }
  invAxisY.SetActive(settings.InvAxisY());
}

void OptionsControlsView::EachFrame() {
  if (CrossPlatformInputManager::GetButtonUp("SettingsBack")) OnBtnBackClick();
}

// Fills the page before adding the handlers. Otherwise, the sliders would write the values back.
void OptionsControlsController::_OnEnable() {
  OptionsPageController::_OnEnable();
  OptionsControlsView& view = View();
  if (InputSettings* settings = Chosen()) {
    settings->AddObserver(*this);
    view.ApplyModel(settings);
  }
  using Self = OptionsControlsController;
  view.OnAutoAimSwitchEvent.Hear(this, &Self::OnAutoAimSwitch);
  view.OnAutoAttackSwitchEvent.Hear(this, &Self::OnAutoAttackSwitch);
  view.OnInvAxisYSwitchEvent.Hear(this, &Self::OnInvAxisYSwitch);
  view.OnChangeSensitivityXEvent.Hear(this, &Self::OnChangeSensitivityX);
  view.OnChangeSensitivityYEvent.Hear(this, &Self::OnChangeSensitivityY);
  view.OnBtnDefaultClickEvent.Hear(this, &Self::OnBtnDefaultClick);
}

void OptionsControlsController::_OnDisable() {
  OptionsPageController::_OnDisable();
  // Undoes AddObserver in _OnEnable, so that a closed page isn't refilled.
  if (InputSettings* settings = Chosen()) settings->RemoveObserver(*this);
}

void OptionsControlsController::OnObjectChanged(Observable& observable) {
  if (auto* settings = dynamic_cast<InputSettings*>(&observable)) View().ApplyModel(settings);
}

void OptionsControlsController::OnAutoAimSwitch(bool on) {
  if (InputSettings* settings = Chosen()) settings->SetAutoAim(on);
}
void OptionsControlsController::OnAutoAttackSwitch(bool on) {
  if (InputSettings* settings = Chosen()) settings->SetAutoAttack(on);
}
void OptionsControlsController::OnInvAxisYSwitch(bool on) {
  if (InputSettings* settings = Chosen()) settings->SetInvAxisY(on);
}
void OptionsControlsController::OnChangeSensitivityX() {
  // The event carries no value, so it is read from the slider.
  if (InputSettings* settings = Chosen()) settings->SetSensivityX(View().sensitiveXSlider->Value());
}
void OptionsControlsController::OnChangeSensitivityY() {
  if (InputSettings* settings = Chosen()) settings->SetSensivityY(View().sensitiveYSlider->Value());
}

void OptionsControlsController::OnBtnDefaultClick() {
  InputSettings* settings = Chosen();
  if (!settings) return;
  settings->SetSensivityX(kDefaultSensitivity);
  settings->SetSensivityY(kDefaultSensitivity);
  settings->SetInvAxisY(false);
  // Auto aim and auto attack are left to ResetAssists, which is told whether touch is the input in
  // use.
  settings->ResetAssists(CrossPlatformInputManager::Active() == CrossPlatformInputManager::Source::Touch);
}
