// A bot's identity, look and death.
#include "game/match/bots/ai_sync.h"

#include "engine/animation/animator.h"
#include "engine/base/random.h"
#include "game/account/character/customization.h"
#include "game/framework/rooms/player_properties.h"
#include "game/match/bots/ai_looks.h"
#include "game/match/bots/bot_events.h"
#include "game/match/bots/monster_waves.h"
#include "game/match/bots/unit_behavior_initializer.h"
#include "game/match/rules/game_manager.h"
#include "game/match/rules/utility_helper.h"
#include "services/rooms/client.h"

namespace {

constexpr int kLevelSpread = 2, kHighestLevel = 100;

// Depends only on the name, so that it is the same in all games and after each respawn.
int LevelOf(const std::string& name) {
  // Outside a room, the level is drawn around 1, which gives 0 to 3 after clamping.
  const RoomInfo* room = Rooms::Room();
  const int near =
      room ? std::clamp(Property<int>(room->properties, PropiertiesKeys::MasterLevel), 0, kHighestLevel) : 1;
  // The seed is the sum of the characters, so names made of the same letters get the same offset.
  // Near a master level of 99, an offset of 2 gives 101, which is cut to 100.
  Random dice(std::accumulate(name.begin(), name.end(), std::uint64_t{0}));
  return std::clamp(near + dice.Between(-kLevelSpread, kLevelSpread), 0, kHighestLevel);
}

// Lists call this very often, so it only sets values that have changed.
template <class T>
void Show(Player& player, const char* key, const T& value) {
  const Value* shown = player.Table().Find(std::string_view(key));
  // Null if the key is missing or holds another type; both count as changed.
  const T* held = shown ? std::get_if<T>(shown) : nullptr;
  if (!held || *held != value) player.SetProperties({{key, value}});
}

}

void kv_AISync::WhenCreated() {
  kv_PlayerSync::WhenCreated();
  BotEvents::Listen();
  m_PositionControl.enabled = m_RotationControl.enabled = true;
  // Pistol is the field's initial value and is replaced here. SetWeaponType also chooses the
  // matching CurNetGun, which setting the field alone wouldn't do.
  if (weaponType == kv_Gun::weaponType::Pistol) SetWeaponType(kv_Gun::weaponType::Machinegun);
  // Not redundant: it derives RemoteTeam, the name used in lists and in the stream, from the team
  // that was set directly.
  SetTeam(team);
}

void kv_AISync::WhenEnabled() {
  kv_PlayerSync::WhenEnabled();
  if (customization) customization->OnCharacterChanged.Hear(this, &kv_AISync::ShowCharacter);
}

void kv_AISync::SetTeam(::Team value) {
  // Both forms of the team must change together, as IsTeammate reads one and UpdatePhotonPlayer
  // the other.
  team = value;
  RemoteTeam = EnumName(value);
}
bool kv_AISync::IsTeammate() const {
  return IsOwnSide(EnumName(team));
}

const PlayerPtr& kv_AISync::UpdatePhotonPlayer() {
  // A changed name produces a new Player object, so callers shouldn't hold on to the old one. A
  // level that has already been chosen is kept, which means that aiName should be set before the
  // first call.
  if (!photonPlayer || photonPlayer->nickname != aiName) {
    photonPlayer = std::make_shared<Player>();
    photonPlayer->nickname = aiName;
    photonPlayer->SetProperties({{"Name", std::string("AI")}});
    if (level == -1) level = LevelOf(aiName);
  }
  Show(*photonPlayer, PropiertiesKeys::TeamKey, RemoteTeam);
  Show(*photonPlayer, PropiertiesKeys::KillsKey, kills);
  Show(*photonPlayer, PropiertiesKeys::DeathsKey, deaths);
  Show(*photonPlayer, PropiertiesKeys::ScoreKey, score);
  Show(*photonPlayer, PropiertiesKeys::AssistScoreKey, assists);
  Show(*photonPlayer, PropiertiesKeys::LevelKey, level);
  Show(*photonPlayer, PropiertiesKeys::KillSignKey, killSignKey);
  Show(*photonPlayer, PropiertiesKeys::KillSignColorKey, killSignColorKey);
  return photonPlayer;
}

void kv_AISync::SendStats() {
  BotEvents::SendStats(*this);
}

// --- its look ---

void kv_AISync::SetCustomizationSet(const std::string& value) {
  // An empty text must not set isCustomize, because SetRandomCustomization would then no longer
  // choose a look.
  if (value.empty()) return;
  customizationSet = value;
  isCustomize = true;
  if (customization) customization->Setup(value, false, true, true);
}

void kv_AISync::SetRandomCustomization() {
  if (!isCustomize) SetCustomizationSet(IsMorkin() ? AILooks::Monster(MorkinType) : AILooks::Kestrun());
}

// The previous character still exists, but will be destroyed together with the guns in its hands.
void kv_AISync::ShowCharacter(std::string name) {
  // Stored for HeatAnimator, which uses it to pass over the old body while both exist. With the
  // references below emptied, the animator and the guns are looked up or built again at their next
  // use.
  curCharacterName = std::move(name);
  _heatAnimator = {};
  Guns.clear();
  gun = {};
}

Animator* kv_AISync::HeatAnimator() {
  if (_heatAnimator || !customization) return _heatAnimator.Get();
  for (const SceneObject* child : customization->Owner().Children()) {
    // The name only has to occur somewhere in the child's name. While no character name is known,
    // the first child with an animator is taken.
    if (!curCharacterName.empty() && child->name.find(curCharacterName) == std::string::npos) continue;
    _heatAnimator = child->GetBelow<Animator>(true);
    if (_heatAnimator) break;
  }
  return _heatAnimator.Get();
}

// --- its behaviour ---

UnitBehaviorInitializer* kv_AISync::BehaviorInitializer() {
  if (!_behaviorInitializer) _behaviorInitializer = Owner().GetBelow<UnitBehaviorInitializer>(true);
  return _behaviorInitializer.Get();
}

// Only the master's game may control it. Otherwise, it would be moved and shoot twice.
void kv_AISync::WhenMasterSwitched(const PlayerPtr& master) {
  kv_PlayerSync::WhenMasterSwitched(master);
  if (!BehaviorInitializer()) return;
  if (Rooms::IsMaster()) {
    BehaviorInitializer()->SetDataHolder();
  } else {
    BehaviorInitializer()->ReleaseTree();
  }
}

void kv_AISync::Respawn(float t_time) {
  // Further calls for the same death end here, so it is counted once and starts one timer or one
  // report.
  if (std::exchange(respawming, true)) return;
  ++deaths;
  kv_GameManager* match = kv_UtilityHelper::GetGameManager();
  // A bot's flag is cleared again in ReplaceByNewOne. For a monster it stays set, so the wave
  // hears of its death once.
  if (!IsMorkin()) {
    StartTimer("Respawn", t_time, 0, &kv_AISync::ReplaceByNewOne);
  } else if (match && match->MorkinSpawnManager) {
    match->MorkinSpawnManager->MorkinDied(*this);
  }
}

void kv_AISync::ReplaceByNewOne() {
  // The flag is cleared after this call, so this component must still exist when RespawnBot
  // returns. Until then, Respawn is ignored.
  if (kv_GameManager* match = kv_UtilityHelper::GetGameManager()) match->RespawnBot(&Owner());
  respawming = false;
}
