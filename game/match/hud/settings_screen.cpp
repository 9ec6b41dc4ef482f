/*
 * Opens the settings over the pause page and leads back from them. Enabling the page hides the
 * pause screen and takes the back key; disabling it shows the pause screen again, whichever way it
 * was closed. The back key and the back button raise the same event, which ends in OnBtnBack.
 */
#include "game/match/hud/settings_screen.h"

#include "engine/scene/find.h"
#include "game/framework/core/app_controller.h"
#include "game/framework/core/back_key.h"
#include "game/match/hud/pause_screen.h"
#include "game/widgets/options_controls.h"
#include "game/widgets/replay_kit.h"

ReplayKitInfo* SettingsView::BtnReplayKitBroadcast() const {
  return btnBroadcast.Get();
}
ReplayKitInfo* SettingsView::BtnReplayKitRecord() const {
  return btnRecord.Get();
}
OptionsControlsController* SettingsView::OptionsControlsController() const {
  return optionsControlsController.Get();
}

// Looks the controller up once and keeps it. While none is found, each call searches again.
PauseController* SettingsView::PauseController() {
  if (!pauseController) pauseController = Find<::PauseController>();
  return pauseController.Get();
}

// These functions change the application's model, which also stores the settings.
void SettingsView::SetAutoAttack(bool on) {
  AppController::Instance()->Model()->InputSettings().SetAutoAttack(on);
}
void SettingsView::SetAutoAim(bool on) {
  AppController::Instance()->Model()->InputSettings().SetAutoAim(on);
}

void SettingsController::_OnEnable() {
  BackKey::Take(this, &SettingsController::OnBackKey);
  ShowPauseScreen(false);
  View().OnBackBtnClickEvent.Hear(this, &SettingsController::OnBtnBack);
}

void SettingsController::_OnDisable() {
  ShowPauseScreen(true);
}

// Changes the opacity instead of deactivating the pause page, whose _OnDisable would hide the
// shared background and close the popups.
void SettingsController::ShowPauseScreen(bool show) {
  PauseController* pause = View().PauseController();
  if (!pause) return;
  if (auto* group = pause->View().CanvasGroup()) group->opacity = show ? 1 : 0;
  if (const auto& loadouts = pause->View().loadouts) loadouts->SetActive(show);
}

void SettingsController::OnBackKey() {
  View().OnBackBtnClick();  // an event, because the tutorial also handles it
}

void SettingsController::OnBtnBack() {
  Owner().SetActive(false);
  // Clears the reference as it is used, so a later opening can't return to an outdated page.
  if (_previousPage) std::exchange(_previousPage, {})->SetActive(true);
}
