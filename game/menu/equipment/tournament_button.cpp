/*
 * Shows whether a tournament is upcoming, live or absent, with the time until its start and end.
 * The look is refreshed as soon as the button is enabled and then by a timer, which is stopped by
 * the same name when it is disabled.
 */
#include "game/menu/equipment/tournament_button.h"

#include "engine/ui/text.h"
#include "game/match/rules/utility_helper.h"
#include "game/menu/hub/main_scene_connection.h"
#include "game/menu/tournament/game_on_manager.h"
#include "game/menu/tournament/tournament_entry.h"

static constexpr const char* kTimer = "GameModeActiveTimer";

void TournamentButton::WhenEnabled() {
  GameModeActiveTimer();
  StartTimer(kTimer, 1, 1, &TournamentButton::GameModeActiveTimer);
}

void TournamentButton::WhenDisabled() {
  StopTimer(kTimer);
}

void TournamentButton::GameModeActiveTimer() {
  const auto* manager = Owner().Root().Get<GameOnManager>();
  const auto info = manager ? manager->currentTournamentInfo : nullptr;
  // Exactly one of the three objects ends up active. Without a manager or tournament info, or once
  // the tournament is over, that is `inactive`, and both time texts keep their last content.
  const bool isOpen = info && !info->IsOver();
  const bool isUpcoming = isOpen && info->IsToCome();
  gameModeBadgeUpcoming->SetActive(isUpcoming);
  gameModeBadgeLive->SetActive(isOpen && !isUpcoming);
  inactive->SetActive(!isOpen);
  if (!isOpen) return;
  nextEventInTimeText->text = kv_UtilityHelper::GetTimeFormatD(info->UntilStart());
  currentEventTimeText->text = kv_UtilityHelper::GetTimeFormatD(info->UntilEnd());
}

void TournamentButton::OnBtnTournamentClick() {
  SceneObject& root = Owner().Root();
  TournamentEntry::Press(root.Get<GameOnManager>(), root.Get<MainSceneConnection>());
}
