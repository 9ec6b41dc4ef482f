#include "game/match/bots/monster_waves.h"

#include "engine/base/random.h"
#include "engine/base/text.h"
#include "engine/sound/audio_source.h"
#include "game/account/analytics/analytics_manager.h"
#include "game/account/own.h"
#include "game/framework/rooms/player_properties.h"
#include "game/match/bots/ai_sync.h"
#include "game/match/bots/new_bot.h"
#include "game/match/hud/combos.h"
#include "game/match/hud/hud.h"
#include "game/match/rules/game_manager.h"
#include "game/match/rules/room_menu.h"
#include "services/rooms/client.h"

namespace {

constexpr float kSpawnPause = 1;  // seconds between two monsters of a wave
constexpr int kMostLeft = 2;      // the next wave may begin when this many monsters are left

// Corrects data from another player. Keeps the number of monsters if it is allowed, because all games count
// them.
void Repair(std::vector<MorkinSpawnManager::MorkinGroupData>& group) {
  if (std::ssize(group) > MorkinSpawnManager::kMostMonsters) group.resize(MorkinSpawnManager::kMostMonsters);
  for (auto& member : group) {
    if (member.Type < MorkinType::Male || member.Type >= MorkinType::None) member.Type = MorkinType::Male;
    member.Level = std::max(member.Level, 0);
  }
}

}

void MorkinSpawnManager::ListCalls(CallList& calls) {
  calls.Add("SyncNewWave", &MorkinSpawnManager::SyncNewWave, From::Controller);
  calls.Add("SyncCountLiveMorkins", &MorkinSpawnManager::SyncCountLiveMorkins, From::Controller);
  calls.Add("SyncMorkinsGroup", &MorkinSpawnManager::SyncMorkinsGroup, From::Controller);
  calls.Add("SyncCountSpawnMorkins", &MorkinSpawnManager::SyncCountSpawnMorkins, From::Controller);
}

void MorkinSpawnManager::WhenCreated() {
  gameManager = Get<kv_GameManager>();
  if (GetGameMode() != GameMode::GV) return;
  roomMenu = Get<kv_RoomMenu>();
  PlayFabStore& store = Own::Store();
  if (const CatalogItem* waves = store.GetItemFromCatalog("MorkinsWaves"))
    morkinsWaves =
        ReadJson<std::vector<MorkinsWaveData>>(waves->CustomData, waves->ItemId).value_or(morkinsWaves);
  maxMorkinLevel = static_cast<int>(store.MorkinSettings().Morkins.size()) - 1;
}

int MorkinSpawnManager::Left() const {
  const int toCome = IsSpawning() ? static_cast<int>(morkinsGroup.size()) - spawnMorkinsCount : 0;
  return std::max(liveMorkinsCount, 0) + toCome;
}

bool MorkinSpawnManager::IsSpawning() const {
  return spawnMorkinsCount != std::ssize(morkinsGroup);
}

std::string MorkinSpawnManager::FreeName() {
  if (freeNames.empty()) return kv_AISync::MorkinName() + ToText(WavesCount) + ToText(spawnMorkinsCount);
  std::string name = std::move(freeNames.back());
  freeNames.pop_back();
  return name;
}

// --- a wave ---

// Call also runs each method in this game before it returns, so the next step uses the new counts.
void MorkinSpawnManager::Spawn() {
  if (!Rooms::IsMaster() || GetGameMode() != GameMode::GV || morkinsWaves.empty() || IsSpawning()) return;
  GenerateGroup();
  Call(&MorkinSpawnManager::SyncCountSpawnMorkins, To::All, Kept::Yes, 0);
  Call(&MorkinSpawnManager::SyncNewWave, To::All, Kept::Yes);
  StartRoutine(StartSpawning());
}

void MorkinSpawnManager::GenerateGroup() {
  if (morkinsWaves.empty()) return;
  morkinsGroup.clear();
  for (const auto& kind : morkinsWaves.front().Morkins) {
    for (int i = 0; i < kind.Count; ++i)
      morkinsGroup.push_back({kind.Type, Random::Shared().Between(kind.MinLevel, kind.MaxLevel)});
  }
  Call(&MorkinSpawnManager::SyncMorkinsGroup, To::All, Kept::Yes, JsonText(morkinsGroup));
}

// Stops if this game is no longer the master. The new master continues, because all games know the counts.
Routine MorkinSpawnManager::StartSpawning() {
  while (IsSpawning() && Rooms::IsMaster()) {
    if (spawnMorkinsCount >= std::ssize(morkinsGroup)) {
      Call(&MorkinSpawnManager::SyncCountSpawnMorkins, To::All, Kept::Yes, 0);
      co_await NextFrame();
      continue;
    }
    const MorkinGroupData member = morkinsGroup[spawnMorkinsCount];
    gameManager->SpawnBot({.team = Team::Morkins,
                           .name = FreeName(),
                           .morkinLevel = std::min(member.Level, maxMorkinLevel),
                           .morkinType = member.Type});
    Call(&MorkinSpawnManager::SyncCountSpawnMorkins, To::All, Kept::Yes, spawnMorkinsCount + 1);
    Call(&MorkinSpawnManager::SyncCountLiveMorkins, To::All, Kept::Yes, liveMorkinsCount + 1);
    co_await Seconds(kSpawnPause);
  }
}

void MorkinSpawnManager::MorkinDied(kv_AISync& morkin) {
  freeNames.push_back(morkin.aiName);
  if (!Rooms::IsMaster()) return;
  Call(&MorkinSpawnManager::SyncCountLiveMorkins, To::All, Kept::Yes, liveMorkinsCount - 1);
  gameManager->DestroyBot(&morkin.Owner(), true);
  if (!IsSpawning() && Random::Shared().Between(1, kMostLeft) >= liveMorkinsCount) Spawn();
}

void MorkinSpawnManager::WhenMasterSwitched(const PlayerPtr&) {
  if (!Rooms::IsMaster() || !IsSpawning()) return;
  if (morkinsGroup.empty()) GenerateGroup();
  StartRoutine(StartSpawning());
}
void MorkinSpawnManager::WhenRoomLeft() {
  StopRoutines();
}

// --- known to all games ---

// Players who join late receive all earlier waves at once, and answer each of them.
void MorkinSpawnManager::SyncNewWave() {
  if (spawnSound) spawnSound->Play();
  if (Rooms::MayAnswer("wave")) PlayerProperties::PostWave(Rooms::LocalPlayer(), WavesCount);
  ++WavesCount;
  const auto hud = roomMenu ? roomMenu->GamePlayHUD : nullptr;
  if (hud && hud->View().CombosController) hud->View().CombosController->AddComboNewWaveItem(WavesCount);
  if (Rooms::IsMaster()) AnalyticsManager::Instance()->TrackMorkinsWave(WavesCount);
}

void MorkinSpawnManager::SyncMorkinsGroup(std::string json) {
  AdvanceWaves();
  if (Rooms::IsMaster()) return;
  morkinsGroup = ReadJson<std::vector<MorkinGroupData>>(json, "A wave of monsters").value_or(morkinsGroup);
  Repair(morkinsGroup);
  freeNames.clear();
}

// The last entry applies to all further waves.
void MorkinSpawnManager::AdvanceWaves() {
  if (morkinsWaves.size() > 1 && --morkinsWaves.front().RepeatCount == 0)
    morkinsWaves.erase(morkinsWaves.begin());
}

// Limits the counts, because the next master must continue with whatever the last one has sent.
void MorkinSpawnManager::SyncCountLiveMorkins(int newValue) {
  liveMorkinsCount = std::clamp(newValue, 0, kMostMonsters);
}
void MorkinSpawnManager::SyncCountSpawnMorkins(int value) {
  spawnMorkinsCount = std::clamp(value, 0, kMostMonsters);
}
