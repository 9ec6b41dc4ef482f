/*
 * Runs a repeating timer while the component is enabled; each tick reads the current tournament
 * afresh, so a change of tournament shows without a listener.
 */
#include "game/menu/tournament/tournament_countdown.h"

#include "engine/ui/text.h"
#include "game/match/rules/utility_helper.h"
#include "game/menu/tournament/game_on_manager.h"

constexpr const char* kTimer = "ShowTimeLeft";

void TournamentCountdown::WhenEnabled() {
  StartTimer(kTimer, 0, 1, &TournamentCountdown::ShowTimeLeft);
}

void TournamentCountdown::WhenDisabled() {
  StopTimer(kTimer);
}

void TournamentCountdown::ShowTimeLeft() {
  const auto& tournament = GameOnManager::CurrentTournamentInfo;
  // Clamped, so a tournament past its end shows zero, as does a missing one, and not a negative
  // time.
  const TimeSpan left = tournament ? std::max(tournament->UntilEnd(), TimeSpan()) : TimeSpan();
  Get<Text>()->text = kv_UtilityHelper::GetTimeFormatD(left);
}
