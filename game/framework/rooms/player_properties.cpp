/*
 * Reads and changes the figures of a match, which are stored as properties of the players and of
 * the room. Numbers are read through Number and OfRoom, which turn a missing player or room into 0
 * and limit the rest. Most writes read the old figure, work out the new total and send that.
 * PostScore also passes its change on to PostTeamScore.
 */
#include "game/framework/rooms/player_properties.h"

#include "services/rooms/client.h"

namespace {

// Limiting the figure here keeps sums such as old score plus new points far from the limits of int
// for ordinary amounts.
int Number(const PlayerPtr& player, const char* key) {
  return player ? Counted(Property<int>(player->Table(), key)) : 0;
}

int OfRoom(const char* key) {
  const RoomInfo* room = Rooms::Room();
  return room ? Counted(Property<int>(room->properties, key)) : 0;
}

}

bool IsMonsterMatch() {
  const RoomInfo* room = Rooms::Room();
  return room && Property<GameMode>(room->properties, PropiertiesKeys::GameModeKey) == GameMode::GV;
}

// The team's score changes by the same amount as the player's: if a player with 3 points loses 20, the team
// loses 3.
void PlayerProperties::PostScore(const PlayerPtr& player, int ScoreToAdd, bool assist,
                                 const Properties& addHash) {
  const RoomInfo* room = Rooms::Room();
  if (!player || !room) return;
  const int before = GetPlayerScore(player);
  const int after = std::max(0, before + ScoreToAdd);
  // Everything is collected first, so that the player's properties change in a single message.
  Properties changes;
  changes[PropiertiesKeys::ScoreKey] = after;
  Merge(changes, addHash);
  // Counts assists, not points: it rises by 1 whatever ScoreToAdd is. It is set after the merge,
  // so it replaces an assist score in addHash.
  if (assist) changes[PropiertiesKeys::AssistScoreKey] = GetPlayerScore(player, true) + 1;
  player->SetProperties(changes);
  PostTeamScore(GetPlayerTeam(player), after - before);
}

void PlayerProperties::PostTeamScore(Team team, int scoreToAdd, std::string gameMode) {
  const RoomInfo* room = Rooms::Room();
  if (!room) return;
  if (gameMode.empty()) gameMode = Property<std::string>(room->properties, PropiertiesKeys::GameModeKey);
  const auto mode = EnumFrom<GameMode>(gameMode);
  // The other modes have no team scores to change.
  if (mode != GameMode::TDM && mode != GameMode::GV) return;
  const Team first = mode == GameMode::TDM ? Team::Delta : Team::Players;
  // In TDM, Delta's points go to Team1Score and Recon's to Team2Score. In GV, those of Players go
  // to Team1Score and those of Morkins to Team2Score.
  const char* key = team == first ? PropiertiesKeys::Team1Score : PropiertiesKeys::Team2Score;
  // A score that the room doesn't have yet isn't created here.
  if (!room->properties.Find(key)) return;
  Rooms::AddToRoomProperty(key, scoreToAdd);
}

// With 4 kills so far and 2 new ones, 6 is both sent and returned, so callers needn't read the
// property again.
int PlayerProperties::PostKill(const PlayerPtr& player, int kills) {
  if (!player || !Rooms::InRoom()) return 0;
  const int total = GetKills(player) + kills;
  player->SetProperties({{PropiertiesKeys::KillsKey, total}});
  return total;
}

void PlayerProperties::PostDeaths(const PlayerPtr& player, int deaths,
                                  const std::optional<std::string>& killer) {
  if (!player || !Rooms::InRoom()) return;
  Properties changes;
  if (deaths > 0) changes[PropiertiesKeys::DeathsKey] = GetDeaths(player) + deaths;
  // An empty name is written too and replaces the previous killer; only a missing one leaves it
  // unchanged.
  if (killer) changes[PropiertiesKeys::KillerKey] = *killer;
  player->SetProperties(changes);
}

bool PlayerProperties::PostFirstBloodValue() {
  if (!Rooms::InRoom() || GetFirstBloodValue() > 0) return false;
  Rooms::SetRoomProperties({{PropiertiesKeys::FirstBlood, 1}});
  return true;
}

void PlayerProperties::PostTime(const PlayerPtr& player, float time) {
  if (player && Rooms::InRoom()) player->SetProperties({{PropiertiesKeys::TimeKey, time}});
}

void PlayerProperties::PostWave(const PlayerPtr& player, int wave) {
  if (player && Rooms::InRoom()) player->SetProperties({{PropiertiesKeys::WaveKey, wave}});
}

int PlayerProperties::GetPlayerScore(const PlayerPtr& player, bool assist) {
  return Number(player, assist ? PropiertiesKeys::AssistScoreKey : PropiertiesKeys::ScoreKey);
}

Team PlayerProperties::GetPlayerTeam(const PlayerPtr& player) {
  return player ? Property<Team>(player->Table(), PropiertiesKeys::TeamKey) : Team::None;
}

int PlayerProperties::GetKills(const PlayerPtr& player) {
  return Number(player, PropiertiesKeys::KillsKey);
}

int PlayerProperties::GetDeaths(const PlayerPtr& player) {
  return Number(player, PropiertiesKeys::DeathsKey);
}

std::string PlayerProperties::GetLastKillerName(const PlayerPtr& player) {
  return player ? Property<std::string>(player->Table(), PropiertiesKeys::KillerKey) : std::string();
}

int PlayerProperties::GetFirstBloodValue() {
  return OfRoom(PropiertiesKeys::FirstBlood);
}
