/*
 * Stores what the player decides about the training in the profile's progress, and the last
 * version whose news was shown in the settings. In the training popup, closing counts as skipping
 * after a win and as continuing before one.
 */
#include "game/menu/shell/shell_popups.h"

#include "engine/scene/application.h"
#include "engine/storage/settings.h"
#include "game/account/own.h"
#include "game/account/playfab_manager.h"

namespace {

void StoreChoice(bool PlayerSettingsData::PlayerProgress::* choice) {
  const auto profile = Own::Profile();
  // The exchange sets the flag and returns its old value, so a choice already stored isn't sent
  // again.
  if (!profile || std::exchange(profile->Progress.*choice, true)) return;
  PlayFabManager::Instance()->SetUserData("Progress", JsonText(profile->Progress), true);
}

}

void PopupTrainingCompletedView::WhenEnabled() {
  HidingPopupView::WhenEnabled();
  winState->SetActive(HasWon());
  loseState->SetActive(!HasWon());
}

void PopupTrainingCompletedView::Close() {
  HasWon() ? OnSkipButtonClick() : OnContinueButtonClick();
}

void PopupTrainingCompletedView::OnContinueButtonClick() {
  if (Owner().Active()) {
    Own::Store().TrainingGoesOn();
    if (HasWon()) StoreChoice(&PlayerSettingsData::PlayerProgress::TrainsAfterWin);
  }
  // Calls the base class explicitly, since this class's Close would lead back to the button
  // handlers without end.
  HidingPopupView::Close();
}

void PopupTrainingCompletedView::OnSkipButtonClick() {
  // Has to run before the popup closes, because EndTraining does nothing once the popup is
  // inactive.
  EndTraining();
  HidingPopupView::Close();
}

bool PopupTrainingCompletedView::HasWon() {
  return PlayFabManager::Instance()->GetStatistics("NumOfWins") > 0;
}

void PopupTrainingCompletedView::EndTraining() {
  const auto profile = Own::Profile();
  if (!Owner().Active() || !profile || profile->Progress.TrainingCompleted) return;
  profile->updateNeeded = true;  // makes the first page show popups that were waiting for this
  StoreChoice(&PlayerSettingsData::PlayerProgress::TrainingCompleted);
}

// --- what is new ---

static constexpr const char* kSeenVersion = "LatestVersionPopupWhatIsNewShow";

bool PopupWhatIsNew::IsNeedShow() const {
  // Any difference counts, so going back to an older version shows the popup too.
  return Settings::GetText(kSeenVersion) != Application::VersionText();
}

void PopupWhatIsNew::WhenEnabled() {
  HidingPopupView::WhenEnabled();
  // Stored on opening, so it doesn't matter how the popup is closed.
  if (IsNeedShow()) Settings::SetText(kSeenVersion, Application::VersionText());
}
