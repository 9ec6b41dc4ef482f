// Properties that the players in a room share: their names, and functions for those that change during a
// match.
#pragma once

#include "game/framework/rooms/game_modes.h"
#include "services/rooms/player.h"

struct PropiertiesKeys {
  // Properties of the room.
  static constexpr const char *TimeRoomKey = "TimeRoom", *RoomClosed = "RoomClosed", *Waiting = "Waiting",
                              *MatchLobby = "MatchLobby", *StartTimeRoomKey = "StartTimeRoom",
                              *GameModeKey = "GameMode", *SceneNameKey = "LevelName",
                              *CustomSceneName = "CustomSceneName", *MasterLevel = "MasterLevel",
                              *Team1Score = "Team1Score", *Team2Score = "Team2Score",
                              *FirstBlood = "FirstBlood", *Tournament = "Tournament";
  // Properties of a player.
  static constexpr const char *TeamKey = "Team", *KillsKey = "Kills", *DeathsKey = "Deaths",
                              *ScoreKey = "Score", *AssistScoreKey = "AssistScore", *KillerKey = "Killer",
                              *RatingKey = "Rating", *LevelKey = "Level", *KillSignKey = "KillSign",
                              *KillSignColorKey = "KillSignColor", *AvatarUrlKey = "AvatarUrl",
                              *PlayFabIdKey = "PlayFabId", *TimeKey = "Time", *WaveKey = "Wave",
                              *JoinedFromLobbyKey = "JoinedFromLobby", *WeaponKey = "WeaponKey",
                              *WeaponRarityKey = "WeaponRarity", *WeaponLevelKey = "WeaponLevel";
};

// True while a squad gathers in the room. When its match starts, one of these properties changes.
inline bool IsSquadGathering(const Properties& room) {
  return Property<bool>(room, PropiertiesKeys::MatchLobby) &&
         Property<bool>(room, PropiertiesKeys::RoomClosed);
}

bool IsMonsterMatch();  // true if the current room's match is against monsters

// Limits numbers received from other players, because they are used in calculations. No match reaches this
// limit.
inline int Counted(int figure) {
  constexpr int kMost = 1'000'000;
  return std::clamp(figure, -kMost, kMost);
}

// Outside a room, nothing is written. Missing values are read as 0, an empty text or Team::None.
class PlayerProperties {
 public:
  // Adds to the scores of the player and their team; no score falls below 0. `addHash` contains other
  // properties to send in the same message.
  static void PostScore(const PlayerPtr& player, int ScoreToAdd, bool assist = false,
                        const Properties& addHash = {});
  static void PostTeamScore(Team team, int scoreToAdd, std::string gameMode = {});  // empty: the room's mode
  static int PostKill(const PlayerPtr& player, int kills);                          // returns the new total
  static void PostDeaths(const PlayerPtr& player, int deaths, const std::optional<std::string>& killer = {});
  static bool PostFirstBloodValue();  // returns true only for the first kill in the room
  static void PostTime(const PlayerPtr& player, float time);
  static void PostWave(const PlayerPtr& player, int wave);

  static int GetPlayerScore(const PlayerPtr& player, bool assist = false);
  static Team GetPlayerTeam(const PlayerPtr& player);
  static int GetKills(const PlayerPtr& player);
  static int GetDeaths(const PlayerPtr& player);
  static std::string GetLastKillerName(const PlayerPtr& player);
  static int GetFirstBloodValue();
};
