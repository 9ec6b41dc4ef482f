/*
 * Runs the pause page: it chooses the visible bottom button, fills in the tournament and mode
 * texts, and passes input on to the match, the settings page and the recorder. The view raises
 * events for clicks and the settings key, and the controller hears them from _OnEnable on. Each
 * opening refreshes the title, the tournament panel and the recording buttons, since all of them
 * may have changed in the meantime. Opening the settings leaves this page active underneath.
 */
#include "game/match/hud/pause_screen.h"

#include "engine/input/input.h"
#include "engine/ui/button.h"
#include "engine/ui/place.h"
#include "engine/ui/text.h"
#include "game/account/own.h"
#include "game/account/tournament/game_on_api.h"
#include "game/framework/core/back_key.h"
#include "game/framework/core/popup_manager.h"
#include "game/framework/core/virtual_input.h"
#include "game/framework/rooms/player_properties.h"
#include "game/framework/texts/localization_text.h"
#include "game/match/hud/settings_screen.h"
#include "game/widgets/replay_kit.h"
#include "game/widgets/tournament_badge.h"
#include "services/rooms/client.h"

// The string is kept even without a label, so DeployCountdown() returns the latest value in either
// case.
void PauseView::SetDeployCountdown(const std::string& text) {
  deployCountdown = text;
  if (_deployCountdownText) _deployCountdownText->SetParameters(text);
}
void PauseView::SetRespawnInCountdown(const std::string& text) {
  respawnInCountdown = text;
  if (_respawnInCountdownText) _respawnInCountdownText->SetParameters(text);
}

void PauseView::ToggleResumeButton(BottomButton button) {
  deployButton->SetActive(button == BottomButton::Deploy);
  resumeButton->SetActive(button == BottomButton::Resume);
  respawnInButton->SetActive(button == BottomButton::Respawn);
}

void PauseView::UpdateTournamentInfo() {
  const bool isTournament = Own::IsInTournament();
  careerGO->SetActive(!isTournament);
  tournamentGO->SetActive(isTournament);
  // The leaderboard is only read in a tournament. It may be null here, which the check below
  // allows for.
  if (!isTournament) return;
  const auto* board = GameOnAPI::LeaderboardInfo.get();
  tournamentBadge->Show(board);
  // If the player has no place yet, the badge displays a text instead of the score.
  if (!board || !board->currentPlayer) tournamentBadge->tournamentScore->text.clear();
}

void PauseView::EachFrame() {
  if (CrossPlatformInputManager::GetButtonUp("Settings")) OnSettingsBtnClickEvent.Raise();
}

// The record button of the pause page arrives through the view's event, but those of the settings
// page are connected directly. This is done once at the start, not at each opening.
void PauseController::OnStart() {
  const SettingsView& settings = View().SettingsController->View();
  for (const auto& widget : {settings.btnRecord, settings.btnBroadcast})
    widget->Get<Button>()->OnClick.Add(this, &PauseController::OnBtnRecord);
}

void PauseController::_OnEnable() {
  BackKey::Take(this, &PauseController::OnBackKey);
  View().OnSettingsBtnClickEvent.Hear(this, &PauseController::OnBtnSettingsClick);
  View().OnBtnRecordClickEvent.Hear(this, &PauseController::OnBtnRecord);
  UpdatePreviewMap();
  View().UpdateTournamentInfo();
  if (pauseBG) pauseBG->SetActive(true);
  // Places the pointer on the button, so that players with a gamepad can press it immediately. All three
  // buttons are in the same place.
  if (Input::WithGamepad()) Input::SteerPointer(ScreenRectOf(*View().deployButton).Centre());
  // Comes last and brings the buttons up to date with a recording that began or ended while the
  // page was closed.
  FollowRecorder();
}

void PauseController::_OnDisable() {
  if (pauseBG) pauseBG->SetActive(false);
  // Close its popups, too. Otherwise, they would cover the match.
  if (PopupManager::IsAlive()) PopupManager::Instance()->CloseAllPopups();
}

// Back only resumes a running life. While the deploy or respawn button is shown instead, the key
// does nothing. The tap goes through the virtual input, as if the player had touched the control
// named "resume".
void PauseController::OnBackKey() {
  if (View().resumeButton->Active()) CrossPlatformInputManager::Touch().Tap("resume");
}

void PauseController::ShowPopupConfirm() {
  if (auto* question = PopupManager::Instance()->GetRegisteredPopup<PopupConfirmView>()) question->Show();
}

// The pause page isn't deactivated here. The settings page makes it transparent when it opens, and
// activates the page stored here when the player goes back.
void PauseController::OnBtnSettingsClick() {
  SettingsController& settings = *View().SettingsController;
  settings.SetPreviousPage(&Owner());
  settings.Owner().SetActive(true);
}

// For other modes, the title doesn't change.
void PauseController::UpdatePreviewMap() {
  // Without a connection or a room there is no mode to read, and the title stays as it is.
  const RoomInfo* room = Rooms::IsConnected() ? Rooms::Room() : nullptr;
  if (!room || !View().ModeName) return;
  const auto mode = Property<std::string>(room->properties, PropiertiesKeys::GameModeKey);
  if (mode == "FFA") View().ModeName->SetLocalizationKey("mode_title_deathmatch");
  if (mode == "TDM") View().ModeName->SetLocalizationKey("mode_title_team_deathmatch");
}
