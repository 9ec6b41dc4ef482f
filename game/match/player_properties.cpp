/*
 * Gives fixed answers whatever the arguments: the writing methods change nothing, and the reading
 * ones return 0, an empty text or Team::None.
 */
#include "game/match/player_properties.h"

void PlayerProperties::PostScore(const PlayerPtr&, int, bool, const Properties&) {}
void PlayerProperties::PostTeamScore(Team, int, std::string) {}
// The result is 0 even when kills are passed in, so it can't serve as a running total.
int PlayerProperties::PostKill(const PlayerPtr&, int) {
  return 0;
}
void PlayerProperties::PostDeaths(const PlayerPtr&, int, const std::optional<std::string>&) {}
// With false, no kill counts as the room's first.
bool PlayerProperties::PostFirstBloodValue() {
  return false;
}
void PlayerProperties::PostTime(const PlayerPtr&, float) {}
void PlayerProperties::PostWave(const PlayerPtr&, int) {}
int PlayerProperties::GetPlayerScore(const PlayerPtr&, bool) {
  return 0;
}
Team PlayerProperties::GetPlayerTeam(const PlayerPtr&) {
  return Team::None;
}
int PlayerProperties::GetKills(const PlayerPtr&) {
  return 0;
}
int PlayerProperties::GetDeaths(const PlayerPtr&) {
  return 0;
}
std::string PlayerProperties::GetLastKillerName(const PlayerPtr&) {
  return {};
}
int PlayerProperties::GetFirstBloodValue() {
  return 0;
}
