// What the players of a room know of it and of each other: the names of the properties, and reading and
// writing of those that change during a match.
#pragma once

#include "game/match/game_modes.h"
#include "services/rooms/player.h"

struct PropiertiesKeys {
  // The room's.
  static constexpr const char *TimeRoomKey = "TimeRoom", *RoomClosed = "RoomClosed", *Waiting = "Waiting",
                              *MatchLobby = "MatchLobby", *StartTimeRoomKey = "StartTimeRoom",
                              *GameModeKey = "GameMode", *SceneNameKey = "LevelName",
                              *CustomSceneName = "CustomSceneName", *MasterLevel = "MasterLevel",
                              *Team1Score = "Team1Score", *Team2Score = "Team2Score",
                              *FirstBlood = "FirstBlood", *Tournament = "Tournament";
  // A player's.
  static constexpr const char *TeamKey = "Team", *KillsKey = "Kills", *DeathsKey = "Deaths",
                              *ScoreKey = "Score", *AssistScoreKey = "AssistScore", *KillerKey = "Killer",
                              *RatingKey = "Rating", *LevelKey = "Level", *KillSignKey = "KillSign",
                              *KillSignColorKey = "KillSignColor", *AvatarUrlKey = "AvatarUrl",
                              *PlayFabIdKey = "PlayFabId", *TimeKey = "Time", *WaveKey = "Wave",
                              *JoinedFromLobbyKey = "JoinedFromLobby", *WeaponKey = "WeaponKey",
                              *WeaponRarityKey = "WeaponRarity", *WeaponLevelKey = "WeaponLevel";
};

// Before its match. Later the room is open, or is that of a match.
inline bool IsSquadGathering(const Properties& room) {
  return Property<bool>(room, PropiertiesKeys::MatchLobby) &&
         Property<bool>(room, PropiertiesKeys::RoomClosed);
}

// Others' figures are counted on here, so they are cut to what no match reaches.
inline int Counted(int figure) {
  constexpr int kMost = 1'000'000;
  return std::clamp(figure, -kMost, kMost);
}

// Outside a room they do nothing and answer 0, no text or no team.
class PlayerProperties {
 public:
  // Adds to the player's score and his team's; no score falls below 0. `addHash` travels in the same write.
  static void PostScore(const PlayerPtr& player, int ScoreToAdd, bool assist = false,
                        const Properties& addHash = {});
  static void PostTeamScore(Team team, int scoreToAdd, std::string gameMode = {});  // none: the room's
  static int PostKill(const PlayerPtr& player, int kills);                          // the new total
  static void PostDeaths(const PlayerPtr& player, int deaths, const std::optional<std::string>& killer = {});
  static bool PostFirstBloodValue();  // true for the first kill of the room alone
  static void PostTime(const PlayerPtr& player, float time);
  static void PostWave(const PlayerPtr& player, int wave);

  static int GetPlayerScore(const PlayerPtr& player, bool assist = false);
  static Team GetPlayerTeam(const PlayerPtr& player);
  static int GetKills(const PlayerPtr& player);
  static int GetDeaths(const PlayerPtr& player);
  static std::string GetLastKillerName(const PlayerPtr& player);
  static int GetFirstBloodValue();
};
