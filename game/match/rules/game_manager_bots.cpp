// The bots of a match: how many there are, what they look like, and when they replace players.
#include "engine/base/random.h"
#include "engine/base/text.h"
#include "game/account/own.h"
#include "game/account/playfab_manager.h"
#include "game/framework/rooms/player_properties.h"
#include "game/match/bots/ai_sync.h"
#include "game/match/bots/bot_events.h"
#include "game/match/bots/monster_waves.h"
#include "game/match/bots/new_bot.h"
#include "game/match/bots/unit_behavior_initializer.h"
#include "game/match/event_handler.h"
#include "game/match/player/player_damage_manager.h"
#include "game/match/rules/game_manager.h"
#include "game/match/rules/room_menu.h"
#include "game/widgets/player_sign.h"
#include "services/rooms/client.h"
#include "services/rooms/network_view.h"

namespace {

using Roster = std::vector<BotSettingsData::BotsData>;

constexpr float kReplacementSeconds = 2;  // until a bot replaces a player who has left
constexpr float kRespawnSeconds = 5;  // until a new master replaces the bots that were dead when it took over
constexpr const char* kBotForBeginners = "Bot_Beginner";
// Weak bots per match, for players with fewer than kWinsOfExperienced wins in the career. In team matches,
// one in each team.
constexpr int kBotsForBeginners = 2;
constexpr int kWinsOfExperienced = 3;
constexpr int kKillSigns = 16, kMorkinNumbers = 10'000'000;

// Hits and kills identify fighters by name, so each name may exist only once in a match. Dead bots keep their
// names, because they return with them.
std::set<std::string> TakenNames(const kv_GameManager::BotList& bots) {
  std::set<std::string> names;
  for (const auto& bot : bots) names.insert(bot->name);
  for (const PlayerPtr& player : Rooms::Players()) names.insert(player->nickname);
  return names;
}

// Picks a random entry, with an unused name if possible.
int DrawEntry(const Roster& roster, const std::set<std::string>& taken) {
  std::vector<int> all(roster.size()), free;
  std::iota(all.begin(), all.end(), 0);
  std::ranges::copy_if(all, std::back_inserter(free),
                       [&](int entry) { return !taken.contains(roster[entry].Name); });
  return Random::Shared().Pick(free.empty() ? all : free);
}

std::string Numbered(const std::string& name, const std::set<std::string>& taken) {
  std::string free = name;
  for (int number = 2; taken.contains(free); ++number) free = name + " " + ToText(number);
  return free;
}

// Returns the data from which every game sets up the new bot. Empty if there is no roster.
std::optional<BotData> Describe(const NewBot& bot, const std::set<std::string>& taken) {
  const BotSettingsData& settings = Own::Store().BotSettings();
  const bool isMorkin = bot.team == Team::Morkins;
  const Roster& roster = isMorkin ? settings.Morkins : settings.Bots;
  if (roster.empty()) return Log::Warning("No bot can be made without a roster."), std::nullopt;

  const int index = isMorkin ? 0 : DrawEntry(roster, taken);
  const auto& entry = roster[index];
  const std::string drawn =
      isMorkin ? "Morkin" + ToText(Random::Shared().Below(0, kMorkinNumbers)) : entry.Name;
  const bool isNamed = bot.name != NewBot().name && !taken.contains(bot.name);
  return BotData{.name = isNamed ? bot.name : Numbered(drawn, taken),
                 .settingsIndex = index,
                 .team = static_cast<int>(bot.team),
                 .deaths = bot.deaths,
                 .kills = bot.kills,
                 .assists = bot.assists,
                 .score = bot.score,
                 .killSignKey = bot.killSignKey,
                 .killSignColorKey = bot.killSignColorKey,
                 .look = bot.customizationSet.empty() ? entry.CustomizationSet : bot.customizationSet,
                 .morkinLevel = isMorkin ? std::max(bot.morkinLevel, 0) : bot.morkinLevel,
                 .morkinType = static_cast<int>(bot.morkinType)};
}

// Without weak bots, a beginner would always finish last. RespawnBot removes the old bot from the list first,
// so a weak bot is replaced by another weak one.
bool LacksBotForBeginner(const kv_GameManager::BotList& bots, Team team) {
  if (Own::IsInTournament() || PlayFabManager::Instance()->GetStatistics("NumOfWins") >= kWinsOfExperienced)
    return false;
  const auto isForBeginners = [team](const auto& bot) {
    auto& sync = *bot->template Get<kv_AISync>();
    const auto* brain = sync.BehaviorInitializer();
    return brain && brain->isForBeginners && sync.Team() == team;
  };
  const int teams = team == Team::Delta || team == Team::Recon ? 2 : 1;
  return std::ranges::count_if(bots, isForBeginners) < kBotsForBeginners / teams;
}

void DrawKillSign(kv_AISync& bot) {
  bot.killSignKey = Format("image_killsign_{0:00}", Random::Shared().Below(0, kKillSigns));
  bot.killSignColorKey = Random::Shared().Pick(KillSignColors());
  bot.SendStats();
}

void Announce(const SceneObject& bot, const char* what, Team team) {
  kv_EventHandler::KillEvent(bot.name, {}, what, std::string(EnumName(team)), kv_EventHandler::Joined);
}

}

// --- the number of bots ---

kv_GameManager::BotList& kv_GameManager::Bots() {
  std::erase(bots, nullptr);
  return bots;
}

int kv_GameManager::botCount() const {
  return static_cast<int>(bots.size());
}

int kv_GameManager::AvailableBotCount() const {
  const RoomInfo* room = Rooms::Room();
  const int seats = room ? room->maximum - static_cast<int>(Rooms::Players().size()) : 0;
  return std::max(0, std::min(maxBotCount, seats));
}

void kv_GameManager::SetMaxBotCount(int count) {
  maxBotCount = count;
  if (AvailableBotCount() > 0) EnableBot();
}

void kv_GameManager::SetBotCanSpawn(bool can) {
  botCanSpawn = can;
  EnableBot();
}

void kv_GameManager::EnableBot() {
  botCanSpawn ? SpawnBots() : DestroyBots();
}

void kv_GameManager::SpawnBots() {
  if (!botCanSpawn || !Rooms::IsMaster()) return;
  DestroyBots();
  const GameMode mode = GetGameMode();
  if (mode == GameMode::GV) {
    if (MorkinSpawnManager) MorkinSpawnManager->Spawn();
    return;
  }
  const int seats = AvailableBotCount();
  const int count = mode == GameMode::TDM ? seats - seats % 2 : seats;
  for (int i = 0; i < count; ++i) {
    const Team side = i % 2 == 0 ? Team::Delta : Team::Recon;
    SpawnNewBot(mode == GameMode::TDM ? side : mode == GameMode::FFA ? Team::All : Team::None);
  }
}

// Fills the remaining places once the local player has a team.
void kv_GameManager::SpawnAdditionalBotsForTDM() {
  if (!botCanSpawn || GetGameMode() != GameMode::TDM) return;
  for (int i = AvailableBotCount(); i > 0; --i) StartRoutine(SpawnBotAfterTime(0, Team::None));
}

// Team::None chooses the team that has fewer members.
Routine kv_GameManager::SpawnBotAfterTime(float delay, Team team) {
  co_await Seconds(delay);
  if (std::ssize(Bots()) >= AvailableBotCount()) co_return;
  if (team == Team::None && GetGameMode() == GameMode::TDM) {
    const kv_RoomMenu& lists = *Get<kv_RoomMenu>();
    team = SmallerSide(lists.GetPlayerInDeltaCount(), lists.GetPlayerInReconCount());
  }
  SpawnNewBot(team == Team::None ? Team::All : team);
}

// --- creating and destroying ---

void kv_GameManager::SpawnNewBot(Team team) {
  if (const auto bot = SpawnBot({.team = team})) Announce(*bot, "gp_title_joined", team);
}

// Every game sets up the bot from its description and adds it to its list of bots. In this game, that happens
// before InstantiateForRoom returns.
Ref<SceneObject> kv_GameManager::SpawnBot(const NewBot& bot) {
  if (!botCanSpawn || !Rooms::IsMaster() || !Rooms::InRoom()) return {};
  const auto description = Describe(bot, TakenNames(Bots()));
  if (!description) return {};
  const std::string& look = bot.team == Team::Morkins               ? Bot_Morkin
                            : LacksBotForBeginner(Bots(), bot.team) ? kBotForBeginners
                            : HasSecondLook(bot.team)               ? Bot_Easy_Team_2
                                                                    : Bot_Easy_Team_1;
  const Points& points = PointsOf(bot.team);  // empty for monsters outside their own mode
  const SpawnPlace place = GetSpawn(points.empty() ? AllSpawnPoints : points);
  StreamWriter data;
  data.Write(*description);
  const auto made =
      Rooms::InstantiateForRoom("Prefabs/AI/" + look, place.position, place.rotation, data.Written());
  if (!made) return {};
  auto& sync = *made->Get<kv_AISync>();
  if (bot.killSignKey.empty() && bot.killSignColorKey.empty()) DrawKillSign(sync);
  if (bot.weaponType != kv_Gun::weaponType::Count) sync.SetWeaponType(bot.weaponType);
  return made;
}

Ref<SceneObject> kv_GameManager::SpawnMorkin() {
  return SpawnBot({.team = Team::Morkins});
}

Ref<SceneObject> kv_GameManager::RespawnBot(Ref<SceneObject> bot) {
  const auto& sync = *bot->Get<kv_AISync>();
  const NewBot same{.team = sync.Team(),
                    .customizationSet = sync.CustomizationSet(),
                    .name = sync.aiName,
                    .deaths = sync.deaths,
                    .kills = sync.kills,
                    .assists = sync.assists,
                    .score = sync.score,
                    .weaponType = sync.WeaponType(),
                    .killSignKey = sync.killSignKey,
                    .killSignColorKey = sync.killSignColorKey,
                    .morkinLevel = sync.MorkinLevel,
                    .morkinType = sync.MorkinType};
  DestroyBot(bot, true);
  return SpawnBot(same);
}

void kv_GameManager::DestroyBot(Ref<SceneObject> bot, bool removeFromList) {
  const auto* view = bot ? bot->Get<NetworkView>() : nullptr;
  if (!view || !view->IsControlled()) return;
  if (removeFromList) std::erase(bots, bot);
  Rooms::Destroy(bot);
}

void kv_GameManager::DestroyBots() {
  for (const auto& bot : Bots()) DestroyBot(bot, false);
  bots.clear();
}

void kv_GameManager::DestroyBotAsTeam(Team team) {
  StartRoutine(DestroyBotAsTeamC(team));
}

Routine kv_GameManager::DestroyBotAsTeamC(Team team) {
  if (Bots().empty()) co_return;
  while (Rooms::IsMaster()) {
    const auto bot = std::ranges::find_if(Bots(), [team](const auto& one) {
      return team == Team::All || one->template Get<kv_AISync>()->Team() == team;
    });
    if (bot != bots.end()) {
      Announce(**bot, "title_game_left", team);
      DestroyBot(*bot, true);
      co_return;
    }
    co_await NextFrame();
  }
}

// --- players who leave ---

void kv_GameManager::PlayerDisconnected(const PlayerPtr& player) {
  if (GetGameMode() == GameMode::GV) {
    PlayersLeft.push_back(std::make_shared<Player>(*player));
  } else if (Rooms::IsMaster() && !Bots().empty()) {
    StartRoutine(SpawnBotAfterTime(kReplacementSeconds, PlayerProperties::GetPlayerTeam(player)));
  }
}

// Dead bots are respawned by their master. The previous one can't do that any more, so the new one replaces
// them.
void kv_GameManager::WhenMasterSwitched(const PlayerPtr&) {
  if (!Rooms::IsMaster()) return;
  BotList dead;
  std::ranges::copy_if(Bots(), std::back_inserter(dead),
                       [](const auto& bot) { return bot->template Get<kv_PlayerDamageManager>()->dead; });
  StartRoutine(ReplaceDeadBots(std::move(dead)));
}

Routine kv_GameManager::ReplaceDeadBots(BotList dead) {
  co_await Seconds(kRespawnSeconds);
  for (const auto& bot : dead) {
    if (!bot || !Rooms::IsMaster()) continue;
    auto& sync = *bot->Get<kv_AISync>();
    if (!sync.IsMorkin()) {
      RespawnBot(bot);
    } else if (MorkinSpawnManager) {
      MorkinSpawnManager->MorkinDied(sync);
    }
  }
}
