/*
 * Connects the sliders, switches and arrows to AudioSettings and QualityController. A moved volume
 * slider writes to AudioSettings, whose change notice comes back through OnObjectChanged and
 * refreshes both sliders and their texts. The quality and the effects have no such notice, so
 * their handlers update the view and QualityController together. Volumes are stored from 0 to 1
 * and shown from 0 to 100.
 */
#include "game/menu/options/options_sound.h"

#include "engine/base/text.h"
#include "engine/ui/slider.h"
#include "engine/ui/text.h"
#include "game/framework/core/app_controller.h"
#include "game/framework/core/virtual_input.h"
#include "game/framework/scene/quality_controller.h"
#include "game/framework/texts/localization_text.h"

namespace {

// Null while the game is quitting.
AudioSettings* Volumes() {
  return AppController::IsAlive() ? &AppController::Instance()->Model()->AudioSettings() : nullptr;
}

// The text is taken from the slider and not from `volume`, so the two agree even if the slider
// adjusts the value. A volume of 0.256 shows "26%".
void Show(float volume, Slider& slider, Text& text) {
  slider.SetValue(volume * 100);
  text.text = Format("{0:00}%", std::nearbyint(slider.Value()));
}

}

// Relies on the order of TypeQuality: the hint appears for HIGH and ULTRA, and the arrows are
// switched off at the two ends. HIGH gives the key "settings_title_high".
void StatesQuality::Set(TypeQuality type) {
  typeQuality = type;
  iconHint->SetActive(type >= TypeQuality::HIGH);
  Label->SetLocalizationKey("settings_title_" + ToLower(EnumName(type)));
  Next.SetActive(type != TypeQuality::ULTRA);
  Previous.SetActive(type != TypeQuality::AUTO);
}

void OptionsSoundAndDisplayView::OnApplyModel(const std::any& model) {
  // The cast gives null unless the model holds exactly an AudioSettings*, so any other model is
  // ignored.
  const auto* given = std::any_cast<AudioSettings*>(&model);
  if (!given) return;
  const float music = (*given)->MusicVolume(), sounds = (*given)->SoundsVolume();
  Show(music, *musicVolumeSlider, *volumeMusicText);
  Show(sounds, *volumeSoundSlider, *volumeSoundsText);
}

void OptionsSoundAndDisplayView::EachFrame() {
  if (CrossPlatformInputManager::GetButtonUp("SettingsBack")) OnBtnBackClick();
}

// Fills the page before adding the handlers. Otherwise, the sliders would write the values back.
void OptionsSoundAndDisplayController::_OnEnable() {
  OptionsPageController::_OnEnable();
  OptionsSoundAndDisplayView& view = View();
  if (AudioSettings* volumes = Volumes()) {
    // Paired with RemoveObserver in _OnDisable, so a closed page is no longer notified.
    volumes->AddObserver(*this);
    view.ApplyModel(volumes);
  }
  auto& quality = *QualityController::Instance();
  view.bloodFX.SetActive(quality.UseGlobalBlood());
  view.postFX.SetActive(quality.UseGlobalPostFx());
  // The stored number is the position in TypeQuality, from 0 for AUTO to 5 for ULTRA. Reordering
  // the levels would change what saved settings mean.
  view.statesQuality.Set(static_cast<TypeQuality>(quality.DeviceQualitySettings()));

  using Self = OptionsSoundAndDisplayController;
  view.OnChangeMusicVolumeEvent.Hear(this, &Self::OnChangeMusicVolume);
  view.OnChangeSoundVolumeEvent.Hear(this, &Self::OnChangeSoundVolume);
  view.OnSwitchBloodFxEvent.Hear(this, &Self::OnSwitchBloodFx);
  view.OnSwitchPostFxEvent.Hear(this, &Self::OnSwitchPostFx);
  view.OnIncreaseQualityClickEvent.Hear(this, &Self::OnIncreaseQualityClick);
  view.OnDecreaseQualityClickEvent.Hear(this, &Self::OnDecreaseQualityClick);
  view.OnBtnDefaultClickEvent.Hear(this, &Self::OnBtnDefaultClick);
}

void OptionsSoundAndDisplayController::_OnDisable() {
  OptionsPageController::_OnDisable();
  // The page can also be disabled while the game quits, and then there are no settings to leave.
  if (AudioSettings* volumes = Volumes()) volumes->RemoveObserver(*this);
}

void OptionsSoundAndDisplayController::OnObjectChanged(Observable& observable) {
  if (auto* volumes = dynamic_cast<AudioSettings*>(&observable)) View().ApplyModel(volumes);
}

void OptionsSoundAndDisplayController::OnChangeMusicVolume() {
  // Turns per cent back into the stored range: 35 on the slider is saved as 0.35.
  if (AudioSettings* volumes = Volumes()) volumes->SetMusicVolume(View().musicVolumeSlider->Value() / 100);
}
void OptionsSoundAndDisplayController::OnChangeSoundVolume() {
  if (AudioSettings* volumes = Volumes()) volumes->SetSoundsVolume(View().volumeSoundSlider->Value() / 100);
}

void OptionsSoundAndDisplayController::OnSwitchBloodFx(bool state) {
  QualityController::Instance()->SetUseGlobalBlood(state);
  // Needed because OnBtnDefaultClick calls this too, without the player having moved the switch.
  View().bloodFX.SetActive(state);
}
void OptionsSoundAndDisplayController::OnSwitchPostFx(bool state) {
  QualityController::Instance()->SetUseGlobalPostFx(state);
  View().postFX.SetActive(state);
}

void OptionsSoundAndDisplayController::OnIncreaseQualityClick() {
  const TypeQuality level = View().statesQuality.typeQuality;
  // Stops at the last level: HIGH, 4, becomes 5, and ULTRA stays.
  if (level != TypeQuality::ULTRA) SetStateQuality(static_cast<int>(level) + 1);
}
void OptionsSoundAndDisplayController::OnDecreaseQualityClick() {
  const TypeQuality level = View().statesQuality.typeQuality;
  if (level != TypeQuality::AUTO) SetStateQuality(static_cast<int>(level) - 1);
}
void OptionsSoundAndDisplayController::SetStateQuality(int level) {
  View().statesQuality.Set(static_cast<TypeQuality>(level));
  QualityController::Instance()->SetDeviceQualitySettings(static_cast<std::uint8_t>(level));
}

// Level 0 is AUTO. The handlers are called directly so that the view changes along with the
// settings, while the volume sliders follow through OnObjectChanged. The volumes come last because
// without AudioSettings the method ends early, with the rest already reset.
void OptionsSoundAndDisplayController::OnBtnDefaultClick() {
  SetStateQuality(0);
  OnSwitchPostFx(false);
  OnSwitchBloodFx(true);
  AudioSettings* volumes = Volumes();
  if (!volumes) return;
  volumes->SetSoundsVolume(1);
  volumes->SetMusicVolume(1);
}
