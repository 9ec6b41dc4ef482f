/*
 * Publishes the local player's starting values to the room and makes sure that the room has both
 * team scores. This happens when the component starts inside a room, or later, when a room is
 * joined. Account data is gathered first and then sent together with zeroed match values, so other
 * clients see a clean slate next to the player's profile. Scores are the master's task, and a
 * change of master triggers that part again.
 */
#include "game/match/rules/setting_propiertis.h"

#include "game/account/own.h"
#include "game/account/playfab_manager.h"
#include "game/framework/rooms/player_properties.h"
#include "game/match/last_match.h"
#include "services/rooms/client.h"

namespace {

using Keys = PropiertiesKeys;

// Account data that other players may see.
struct ProfileValues {
  std::int64_t rating = 0;
  int level = 0;
  std::string killSign, killSignColor, avatarUrl, playFabId;
};

// Without an account manager, every value keeps its default. Without loaded settings, only the
// rating, level and kill sign do: the avatar and the id come from other places and are still
// filled in.
ProfileValues FromAccount() {
  if (!PlayFabManager::IsAlive()) return {};
  auto& backend = *PlayFabManager::Instance();
  ProfileValues values;
  if (const auto profile = backend.PlayerSettings()) {
    const auto& progress = profile->Progress;
    // The values follow the order of the fields in ProfileValues, so a new field there must be
    // added here at the same position. The two empty ones are set below.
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

// Adds only missing scores, so a new master keeps those of a running match.
void AddTeamScores() {
  // The callers don't check who is master, so this does. It also guarantees that Room() below
  // isn't null.
  if (!Rooms::InRoom() || !Rooms::IsMaster()) return;
  for (const char* key : {Keys::Team1Score, Keys::Team2Score}) {
    // Each key is checked by itself, so a room that has only one of the scores gets the other.
    if (!Rooms::Room()->properties.Contains(key)) Rooms::SetRoomProperties({{key, 0}});
  }
}

}

// Sends each property in its own message, in this order.
void kv_SettingPropiertis::SettingPropiertis() {
  AddTeamScores();
  const ProfileValues own = FromAccount();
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
  // Outside a room, the objects are hidden.
  if (CTFObjects)
    CTFObjects->SetActive(room && Property<GameMode>(room->properties, Keys::GameModeKey) == GameMode::CTF);
}

void kv_SettingPropiertis::WhenStarted() {
  if (!Rooms::InRoom()) return;
  SettingPropiertis();
  GetRoomInfo();
  if (PlayFabManager::IsAlive() && !Rooms::IsOffline())
    Own::Login().SetPlayerLastRoomName(Rooms::Room()->name, true);
}

// Only called if the scene was loaded before joining, as in the tutorial's offline room.
void kv_SettingPropiertis::WhenRoomJoined() {
  LastMatch::nextMatchId = 0;
  SettingPropiertis();
  if (Rooms::InRoom() && PlayFabManager::IsAlive()) Own::Login().SetPlayerLastRoomName(Rooms::Room()->name);
}

// The previous master may have left before it could add the scores.
void kv_SettingPropiertis::WhenMasterSwitched(const PlayerPtr&) {
  // Clients that aren't the new master return at once from AddTeamScores.
  AddTeamScores();
}
