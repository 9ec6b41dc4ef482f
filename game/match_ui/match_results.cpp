/*
 * Takes the player out of a finished match. The quit button starts a fade-out through the room
 * menu, while the end of the start animation calls LeftOfRoom. Both rely on the room menu that
 * OnCreate looks up once, together with the two mode flags read by _OnEnable.
 */
#include "game/match_ui/match_results.h"

#include "game/backend/account/playfab_manager.h"
#include "game/framework/services/analytics_manager.h"
#include "game/framework/services/utility_helper.h"
#include "game/match/game_manager.h"
#include "game/match/main_scene_connection.h"
#include "game/match/room_menu.h"

void MatchResultsController::OnStartAnimationFinished() {
  if (roomMenu) roomMenu->LeftOfRoom();
}
void MatchResultsController::OnBtnPreviosClick() {}
void MatchResultsController::OnBtnNextClick() {}
void MatchResultsController::OnBtnQuitClick() {
  // Without a room menu the click does nothing and isn't tracked either.
  if (!roomMenu) return;
  AnalyticsManager::Instance()->TrackBtnComplete();
  roomMenu->FadeOut(true, this);
}
void MatchResultsController::OnBtnNextMatchClick() {}
void MatchResultsController::OnBtnShareClick() {}
void MatchResultsController::OnPaginatorValueChanged(bool) {}
void MatchResultsController::ShowRewardsBottomButton() {}
void MatchResultsController::OnShowGreenQuitButton() {}
bool MatchResultsController::MarkJustUnlocked(int, int) {
  return false;
}
void MatchResultsController::OnCreate() {
  gameManager = kv_UtilityHelper::GetGameManager();
  // Without a game manager roomMenu stays empty, and isMorkinMode then becomes false.
  if (gameManager) roomMenu = gameManager->Get<kv_RoomMenu>();
  isMorkinMode = roomMenu && roomMenu->GetGameMode() == GameMode::GV;
  const auto profile = PlayFabManager::Instance()->PlayerSettings();
  // A missing profile counts as no tournament.
  isTournament = profile && profile->Tournament.TournamentMode();
}
void MatchResultsController::_OnEnable() {
  View().OnBtnQuitClickEvent.Add(this, &MatchResultsController::OnBtnQuitClick);
  // Only raised here, not cleared: after a tournament or a GV match the flag keeps its earlier
  // value.
  if (!isTournament && !isMorkinMode) MainSceneConnection::showTrainingPopup = true;
}
void MatchResultsController::_OnDisable() {
  View().OnBtnQuitClickEvent.Remove(this, &MatchResultsController::OnBtnQuitClick);
}
