// Teams, boosts, and what happens when players leave, pause or lose their connection. See spawn_point.cpp for
// where players appear, and game_manager_bots.cpp for bots.
#include "game/match/rules/game_manager.h"

#include "engine/base/random.h"
#include "engine/picture/camera.h"
#include "engine/pools/pool.h"
#include "engine/scene/find.h"
#include "engine/time/time.h"
#include "game/account/analytics/analytics_manager.h"
#include "game/account/character/player_settings_storage.h"
#include "game/account/own.h"
#include "game/framework/rooms/player_properties.h"
#include "game/match/event_handler.h"
#include "game/match/last_match.h"
#include "game/match/rules/utility_helper.h"
#include "game/match/rules/weather_controller.h"
#include "game/widgets/replay_kit.h"
#include "services/rooms/client.h"

namespace {

constexpr int kLiveEffects = 40;  // maximum number of effects for each template
// A connection lost within this time after resuming was lost because of the pause, and isn't reported as an
// error.
constexpr double kLineLostByPauseSeconds = 2;

void WriteTeam(const PlayerPtr& player, Team team) {
  player->SetProperties({{PropiertiesKeys::TeamKey, std::string(EnumName(team))}});
}

}

void kv_GameManager::WhenCreated() {
  kv_UtilityHelper::SetGameManager(this);
  if (IsTutor) Own::Store().LoadDefaultPlayerSettings();
  Rooms::SetMessageQueue(true);
  KillZone = KillZoneUI;
  using enum PullManagers;
  for (const auto pool : {BulletHoles, BulletOnHitParticles, BulletAudio, FootStepAudio, EjectedShells})
    Pools::Create(std::string(EnumName(pool)), {.limit = kLiveEffects}).Group().SetParent(&Owner());
  ReplayKitManager& recorder = *ReplayKitManager::Instance();
  if (recorder.Settings().IsAutoRecord()) recorder.StartRecording();
}

void kv_GameManager::WhenDestroyed() {
  if (IsTutor && PlayFabManager::IsAlive()) Own::Store().SetPlayerSettings(nullptr);
}

// --- teams ---

Team kv_GameManager::SmallerSide(int delta, int recon) {
  if (delta == recon) return Random::Shared().Below(0, 2) == 0 ? Team::Delta : Team::Recon;
  return delta > recon ? Team::Recon : Team::Delta;
}

void kv_GameManager::SetPlayerTeam(const PlayerPtr& player) {
  const auto others = [&](Team team) {
    return static_cast<int>(std::ranges::count_if(Rooms::Players(), [&](const PlayerPtr& other) {
      return other->nickname != player->nickname && GetTeamEnum(other) == team;
    }));
  };
  // Once all others have a team, their numbers are known.
  const bool isLast = GetGameMode() == GameMode::TDM && others(Team::None) == 0;
  WriteTeam(player, isLast ? SmallerSide(others(Team::Delta), others(Team::Recon)) : ChooseTeam(player));
}

Team kv_GameManager::ExpectedTeam(const PlayerPtr& player) const {
  const Team team = GetTeamEnum(player);
  return team == Team::None ? ChooseTeam(player) : team;
}

// Several players may choose a team at the same time, without knowing of each other's choice. To get the same
// result in every game, no matter which choices it knows already, this only considers the players who joined
// earlier, and assigns teams to the undecided ones in that order.
Team kv_GameManager::ChooseTeam(const PlayerPtr& player) const {
  const GameMode mode = GetGameMode();
  if (mode != GameMode::TDM) return mode == GameMode::GV ? Team::Players : Team::All;
  int delta = 0, recon = 0;
  for (const PlayerPtr& earlier : Rooms::Players()) {
    if (earlier == player) break;
    Team side = GetTeamEnum(earlier);
    if (side == Team::None) side = delta > recon ? Team::Recon : Team::Delta;
    if (side == Team::Delta) ++delta;
    if (side == Team::Recon) ++recon;
  }
  return delta > recon ? Team::Recon : Team::Delta;
}

void kv_GameManager::WhenPlayerJoined(const PlayerPtr& player) {
  std::erase_if(PlayersLeft, [&](const PlayerPtr& left) { return left->nickname == player->nickname; });
  if (Rooms::IsMaster()) PlayerConnected(player);
}

void kv_GameManager::PlayerConnected(const PlayerPtr& player) {
  // Hits and kills identify fighters by name. If a bot has the new player's name, replace it with one that
  // has another name.
  for (const auto& bot : BotList(Bots())) {
    if (bot->name == player->nickname) RespawnBot(bot);
  }
  SetPlayerTeam(player);
  const Team team = PlayerProperties::GetPlayerTeam(player);
  DestroyBotAsTeam(team);
  kv_EventHandler::KillEvent(player->nickname, {}, "gp_title_joined", std::string(EnumName(team)),
                             kv_EventHandler::Joined);
  if (auto* weather = WeatherController()) weather->Sync();
}

// --- the local player ---

void kv_GameManager::SpawnPlayer(Team team) {
  DestroyPlayer(OurPlayer);
  WriteTeam(Rooms::LocalPlayer(), team);
  const SpawnPlace place = GetSpawn(OwnShare(PointsOf(team), team));
  OurPlayer =
      Rooms::Instantiate(HasSecondLook(team) ? Player_Team_2 : Player_Team_1, place.position, place.rotation);
  if (!OurPlayer) return;
  RoomCameraActivated(false);
  kv_UtilityHelper::LockCursor(true);
  kv_EventHandler::PlayerLocalSpawnEvent(std::string(EnumName(team)));
  if (auto* storage = OurPlayer->Get<PlayerSettingsStorage>(); storage && !IsTutor) {
    storage->NotifyListeners();  // immediately, so that the player doesn't appear without weapons
  } else if (const auto profile = Own::Profile()) {
    profile->updateNeeded = true;  // the training hands out weapons later
  }
  SpawnAdditionalBotsForTDM();
}

void kv_GameManager::DestroyPlayer(Ref<SceneObject> avatar) {
  Rooms::Destroy(avatar ? avatar : OurPlayer);
}

void kv_GameManager::RoomCameraActivated(bool active) {
  if (m_RoomCamera) m_RoomCamera->Owner().SetActive(active);
}

WeatherController* kv_GameManager::WeatherController() {
  if (!std::exchange(hasLookedForWeather, true)) weatherController = Find<::WeatherController>();
  return weatherController.Get();
}

// --- boosts ---

bool kv_GameManager::BoostDamageActivated() {
  if (BoostActivated("BoostDamage")) return true;
  if (!boostDmgEnd) GetItemsFromInventory();
  return boostDmgEnd && *boostDmgEnd > Own::Store().UtcNow();
}

bool kv_GameManager::BoostExperienceActivated() {
  if (BoostActivated("BoostExperience")) return true;
  if (!boostExpEnd) GetItemsFromInventory();
  return boostExpEnd && *boostExpEnd > Own::Store().UtcNow();
}

bool kv_GameManager::BoostActivated(const std::string& key) const {
  const auto profile = Own::Profile();
  const auto* boost = profile ? profile->Items.Find(key) : nullptr;
  return boost && DateTime::FromUnixSeconds((*boost)->Timestamp) > Own::Store().UtcNow();
}

void kv_GameManager::GetItemsFromInventory() {
  const PlayFabStore& store = Own::Store();
  const auto* boosts = store.ItemInitSettings<BoostInitSettings>("Boosts");
  if (!boosts) return;
  for (const InventoryItem& item : store.UserInventory()) {
    if (item.ItemClass != "Boost") continue;
    const auto boost = std::ranges::find(*boosts, item.ItemId, &BoostInitSettings::ItemID);
    if (boost == boosts->end()) continue;
    // Boosts of the same kind follow one another, in any order.
    if ((*boost)->BoostType == BoostTypes::Dmg) boostDmgEnd = std::max(boostDmgEnd, item.Expiration);
    if ((*boost)->BoostType == BoostTypes::Exp) boostExpEnd = std::max(boostExpEnd, item.Expiration);
  }
}

// --- leaving, pauses, lost connections ---

void kv_GameManager::WhenPlayerLeft(const PlayerPtr& player) {
  if (!isConnected()) return;
  PlayerDisconnected(player);
  kv_EventHandler::KillEvent(player->nickname, {}, "title_game_left", GetTeam(player), kv_EventHandler::Left);
}

void kv_GameManager::WhenPaused(bool paused) {
  if (paused) {
    HandOverMaster();
  } else {
    restoreGameTimestamp = Time::SinceLoad();
  }
}

// Makes another player the master, so that bots and clock don't stop for the others while this game is
// paused. Chooses the player who joined next. If there is none, chooses the one who joined first.
void kv_GameManager::HandOverMaster() const {
  const auto& players = Rooms::Players();
  if (!Rooms::IsConnected() || !Rooms::IsMaster() || players.size() < 2) return;
  const auto next = std::ranges::upper_bound(players, Rooms::LocalPlayer()->actorNumber, {},
                                             [](const PlayerPtr& player) { return player->actorNumber; });
  Rooms::SetMaster(next == players.end() ? players.front() : *next);
  Rooms::Flush();
}

void kv_GameManager::WhenConnectionFailed(int cause) {
  LastMatch::LastDisconnectCause = cause;
}

void kv_GameManager::WhenDisconnected() {
  const bool isByPause =
      restoreGameTimestamp != 0 && Time::SinceLoad() - restoreGameTimestamp <= kLineLostByPauseSeconds;
  if (!isByPause) {
    LastMatch::IsDisconnected = true;
    AnalyticsManager::Instance()->TrackNetworkIssue();
    AnalyticsManager::Instance()->TrackChurn();
  }
  Rooms::SetMessageQueue(false);
}
