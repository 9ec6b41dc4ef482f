/*
 * Resets what the other players can read about the local player, at scene start and again when a
 * room is joined. Account data is gathered first, with zeros and empty strings in place of
 * whatever the backend can't give, then written to the local player's properties together with
 * cleared match counters. Team scores belong to the room instead, so here the master creates them,
 * also when that role passes to another player.
 */
#include "game/match/setting_propiertis.h"

#include "game/backend/account/own.h"
#include "game/backend/account/playfab_manager.h"
#include "game/hub/main_scene_connection.h"
#include "game/match/player_properties.h"
#include "services/rooms/client.h"

namespace {

using Keys = PropiertiesKeys;

// What the others may know of the player's account.
struct ProfileValues {
  std::int64_t rating = 0;
  int level = 0;
  std::string killSign, killSignColor, avatarUrl, playFabId;
};

// Without a backend the result is all zeros and empty strings, so the caller can send it without
// checking.
ProfileValues FromAccount() {
  if (!PlayFabManager::IsAlive()) return {};
  auto& backend = *PlayFabManager::Instance();
  ProfileValues values;
  if (const auto profile = backend.PlayerSettings()) {
    const auto& progress = profile->Progress;
    // Filled by position, so the order must match the fields of ProfileValues. The two empty
    // values at the end are set below, because they don't depend on the profile.
    values = {backend.GetStatistics("Rating"),
              progress.CurrentLevel,
              progress.KillSign,
              progress.KillSignColor,
              {},
              {}};
  }
  values.avatarUrl = backend.PlayFabStore().AvatarURL();
  if (const auto& account = backend.PlayFabLogin().LoggedInUserInfo) values.playFabId = account->playFabId;
  return values;
}

// A master who came later finds the scores of a running match.
void AddTeamScores() {
  if (!Rooms::InRoom() || !Rooms::IsMaster()) return;
  for (const char* key : {Keys::Team1Score, Keys::Team2Score}) {
    // Only a missing score is created: a room with 3 points for one team keeps the 3, so repeated
    // calls don't reset a match.
    if (!Rooms::Room()->properties.Contains(key)) Rooms::SetRoomProperties({{key, 0}});
  }
}

}

// Each key travels alone, in this order.
void kv_SettingPropiertis::SettingPropiertis() {
  AddTeamScores();
  const ProfileValues own = FromAccount();
  // Team, weapon, kills and deaths are cleared too, so a call in mid-match wipes the player's
  // result.
  const Properties fresh{{Keys::TeamKey, std::string(EnumName(Team::None))},
                         {Keys::WeaponKey, std::string()},
                         {Keys::WeaponLevelKey, 0},
                         {Keys::WeaponRarityKey, 0},
                         {Keys::KillsKey, 0},
                         {Keys::KillerKey, std::string()},
                         {Keys::DeathsKey, 0},
                         {Keys::ScoreKey, 0},
                         {Keys::AssistScoreKey, 0},
                         {Keys::RatingKey, own.rating},
                         {Keys::LevelKey, own.level},
                         {Keys::KillSignKey, own.killSign},
                         {Keys::AvatarUrlKey, own.avatarUrl},
                         {Keys::PlayFabIdKey, own.playFabId},
                         {Keys::KillSignColorKey, own.killSignColor},
                         {Keys::TimeKey, 0.0f},
                         {Keys::WaveKey, 0}};
  for (const auto& property : fresh) Rooms::LocalPlayer()->SetProperties({property});
}

void kv_SettingPropiertis::GetRoomInfo() {
  const RoomInfo* room = Rooms::Room();
  // Without a room the objects are hidden, and the check on `room` must come before its properties
  // are read.
  if (CTFObjects)
    CTFObjects->SetActive(room && Property<GameMode>(room->properties, Keys::GameModeKey) == GameMode::CTF);
}

void kv_SettingPropiertis::WhenStarted() {
  // Without a room there is nothing to fill yet; WhenRoomJoined does it later.
  if (!Rooms::InRoom()) return;
  SettingPropiertis();
  GetRoomInfo();
  if (PlayFabManager::IsAlive() && !Rooms::IsOffline())
    Own::Login().SetPlayerLastRoomName(Rooms::Room()->name, true);
}

// Reached with the scene already there: a room of one's own.
void kv_SettingPropiertis::WhenRoomJoined() {
  MainSceneConnection::nextMatchId = 0;
  SettingPropiertis();
  if (Rooms::InRoom() && PlayFabManager::IsAlive()) Own::Login().SetPlayerLastRoomName(Rooms::Room()->name);
}

// The last one may have gone before he had loaded the scene.
void kv_SettingPropiertis::WhenMasterSwitched(const PlayerPtr&) {
  AddTeamScores();
}
