// How damage reaches an avatar or a bot, and how it changes its health.
#include "engine/sound/audio_source.h"
#include "game/account/character/armor.h"
#include "game/account/own.h"
#include "game/account/playfab_manager.h"
#include "game/framework/scene/skinned_mesh_manager.h"
#include "game/match/bots/ai_sync.h"
#include "game/match/damage_info.h"
#include "game/match/event_handler.h"
#include "game/match/player/damage_screen.h"
#include "game/match/rules/game_manager.h"
#include "game/match/rules/round_time.h"
#include "game/match/rules/utility_helper.h"
#include "game/match/weapons/grenade.h"
#include "services/rooms/client.h"
#include "services/rooms/network_view.h"

namespace {

const Vec3 kNoHitPoint{1};
constexpr float kBlastPush = 2.5f, kHitPush = 1.5f;
constexpr float kFatalFall = 10;  // damage of a fatal fall, as a multiple of the maximum health
constexpr float kSuicide = 10000;
constexpr float kHardestHit = 1000;  // maximum damage of a hit by someone else
constexpr int kFallId = 999;         // used instead of a weapon's id; not in the catalogue

// Returns true if the sender may report this hit. Players report their own hits, and the master those of
// bots.
bool IsCredible(const kv_PlayerDamageManager::Hit& hit, const PlayerPtr& sender) {
  if (!IsFinite(hit.damage) || hit.damage < 0 || !IsFinite(hit.direction) || !IsFinite(hit.hitPoint))
    return false;
  if (hit.sender != sender) return false;
  if (!sender || hit.from == sender->nickname) return true;
  return sender == Rooms::Master() && std::ranges::none_of(Rooms::Players(), [&](const PlayerPtr& one) {
           return one->nickname == hit.from;
         });
}

// Returns true between the end of the time and the result.
bool IsTimeUp() {
  const kv_GameManager* const match = kv_UtilityHelper::GetGameManager();
  const auto* const clock = match ? match->Get<kv_RoundTime>() : nullptr;
  return clock && clock->AwaitsLastPoints();
}

}

void kv_PlayerDamageManager::ListCalls(CallList& calls) {
  calls.Add("SyncDamage", &kv_PlayerDamageManager::SyncDamage);
  calls.Add("SyncHealth", &kv_PlayerDamageManager::SyncHealth, From::Controller);
  calls.Add("SyncMaxHealth", &kv_PlayerDamageManager::SyncMaxHealth, From::Controller);
  calls.Add("SyncDie", &kv_PlayerDamageManager::SyncDie, From::Controller);
  calls.Add("SyncKillingSpree", &kv_PlayerDamageManager::SyncKillingSpree, From::Controller);
}

// Finds AISync before WhenStarted: a monster may die before its first frame, and its wave must be notified.
void kv_PlayerDamageManager::WhenCreated() {
  AISync = Get<kv_AISync>();
}

void kv_PlayerDamageManager::WhenStarted() {
  if (!isConnected()) return;
  health = maxHealth;
  if (!damageEffectTransform) damageEffectTransform = &Owner();
  if (isMine()) BecomeLocalPlayer();
  UpdateMorkinMaxHealth();
}

void kv_PlayerDamageManager::BecomeLocalPlayer() {
  kv_GameManager::isAlive = true;
  Owner().name = LocalName();  // other games find the avatar by its player's name
  if (auto* source = Get<AudioSource>()) source->spatial = false;
  screen_ = &Owner().Add<DamageScreen>();
}

void kv_PlayerDamageManager::WhenEnabled() {
  if (!isMine()) return;
  kv_GameManager::m_view = View()->Id();
  kv_EventHandler::OnPickUp.Hear(this, &kv_PlayerDamageManager::OnPickUp);
  kv_EventHandler::OnRoundEnd.Hear(this, &kv_PlayerDamageManager::OnRoundEnd);
  kv_EventHandler::OnDamage.Hear(this, &kv_PlayerDamageManager::GetDamage);
  kv_EventHandler::OnKillEnemy.Hear(this, &kv_PlayerDamageManager::OnKillEnemy);
}

// --- causing damage ---

bool kv_PlayerDamageManager::GetDamage(const kv_OnDamageInfo& info) {
  const bool isByLocalPlayer = info.mFrom == LocalName();
  const bool isSpared = isByLocalPlayer && (!damageEnabled || (AISync && AISync->IsTeammate()));
  if (isSpared || dead || health <= 0 || IsTimeUp()) return false;
  const Hit hit{.damage = info.mDamage,
                .from = info.mFrom,
                .weapon = info.mWeapon,
                .weaponType = info.mWeaponType,
                .direction = info.mDirection,
                .hitPoint = info.mHitPoint,
                .headShot = info.mHeatShot,
                .weaponId = info.mWeaponID,
                .rarity = info.mWeaponRarity,
                .level = info.mWeaponLevel,
                .flash = info.mFlash,
                .sender = Rooms::LocalPlayer()};
  Call(&kv_PlayerDamageManager::SyncDamage, To::All, Kept::Yes, hit);
  return true;
}

void kv_PlayerDamageManager::GetFallDamage(float damage) {
  if (health <= 0 || IsTimeUp()) return;
  Hit hit;
  hit.damage = damage < 0 ? maxHealth * kFatalFall : damage;
  hit.from = LocalName();
  hit.weapon = damage < 0 ? FatalFallMethod : FallMethod;
  hit.weaponType = "Accident";
  hit.direction = Owner().Up();
  hit.weaponId = kFallId;
  hit.sender = Rooms::LocalPlayer();
  Call(&kv_PlayerDamageManager::SyncDamage, To::All, Kept::Yes, hit);
}

void kv_PlayerDamageManager::Suicide() {
  if (!isMine() || !kv_GameManager::isAlive) return;
  kv_OnDamageInfo info;
  info.mDamage = kSuicide;
  info.mFrom = LocalName();
  info.mDirection = Owner().Position();
  info.mWeaponType = "Suicide";
  GetDamage(info);
}

// --- receiving damage ---

void kv_PlayerDamageManager::SyncDamage(const Hit& hit, const CallInfo& info) {
  if (dead || !IsCredible(hit, info.sender)) return;
  if (hit.weaponType == "Launcher") ExplodeShownGrenade(hit.from, hit.direction);
  if (DecalScript) DecalScript->AddDamage(hit.hitPoint);
  attackDirection =
      Normalize(Owner().Position() - hit.direction) * (hit.hitPoint == kNoHitPoint ? kBlastPush : kHitPush);
  const bool isOwn = isMine();
  if (screen_) screen_->ShowHit(hit);
  m_LastShot = hit.from;
  CountHit(hit);
  const float damage = HarmOf(hit);
  if (isLocalBot()) SetHealthAfter(hit, std::max(health - damage, 0.0f));
  if (!isOwn) return;
  if (SetHealthAfter(hit, HealthAfter(damage))) {
    if (screen_) screen_->ShowAttacker(hit);
  } else {
    kv_GameManager::isAlive = false;
    kv_EventHandler::PlayerLocalDeathEvent();
  }
}

// Limits damage by others to a value above that of any weapon. Damage to oneself isn't limited.
float kv_PlayerDamageManager::HarmOf(const Hit& hit) const {
  if (hit.flash) return 0;
  return hit.from == Owner().name ? hit.damage : std::min(hit.damage, kHardestHit);
}

void kv_PlayerDamageManager::CountHit(const Hit& hit) {
  const GameMode mode = GetGameMode();
  if ((mode == GameMode::TDM || mode == GameMode::GV) && hit.from != Owner().name)
    damages[hit.from] += HarmOf(hit);
  // Explosions count their hits themselves, because each may hurt several players.
  if (isMine() || hit.from != LocalName() || hit.hitPoint == kNoHitPoint) return;
  if (const auto weapon = GetPlayerWeaponState(hit.weaponId)) ++weapon->GoodShotsNumber;
}

std::shared_ptr<WeaponState> kv_PlayerDamageManager::GetPlayerWeaponState(int weaponId) {
  const auto profile = PlayFabManager::IsAlive() ? Own::Profile() : nullptr;
  return profile && !kv_UtilityHelper::IsTournament() ? profile->WeaponOf(weaponId) : nullptr;
}

float kv_PlayerDamageManager::HealthAfter(float damage) {
  if (armor && armor->CurrentValue > 0) {
    const float taken = std::min(armor->CurrentValue, damage);
    armor->CurrentValue -= taken;
    damage -= taken;
  }
  return std::max(health - damage, 0.0f);
}

// Sends the new health to all games; this one applies it first. Returns false if the hit was fatal.
bool kv_PlayerDamageManager::SetHealthAfter(const Hit& hit, float left) {
  const bool survives = left > 0;
  if (survives && !Rooms::MayAnswer("health")) {
    SyncHealth(left);  // too many messages: the others receive the value with the next hit
  } else {
    Call(&kv_PlayerDamageManager::SyncHealth, To::All, Kept::Yes, left);
  }
  if (survives) return true;
  const Death death{hit.from, hit.weapon, hit.weaponType, hit.headShot, hit.weaponId, hit.rarity, hit.level};
  Call(&kv_PlayerDamageManager::SyncDie, To::All, Kept::Yes, death);
  return false;
}

void kv_PlayerDamageManager::SyncHealth(float value) {
  health = std::min(value, maxHealth);
}

// --- increasing health ---

void kv_PlayerDamageManager::OnPickUp(float amount) {
  if (!isMine()) return;
  const float sum = health + amount;
  health = std::min(sum, maxHealth);
  Call(&kv_PlayerDamageManager::SyncHealth, To::Others, Kept::Yes, sum);  // each game applies its own maximum
}

void kv_PlayerDamageManager::UpdateMorkinMaxHealth() {
  if (!isLocalBot() || !AISync || !AISync->IsMorkin()) return;
  const auto& levels = Own::Store().MorkinSettings().Morkins;
  const int level = AISync->MorkinLevel;
  if (level < 0 || level >= std::ssize(levels)) return;
  Call(&kv_PlayerDamageManager::SyncMaxHealth, To::All, Kept::Yes, static_cast<float>(levels[level].Health));
}

// Keeps the current share of the maximum health.
void kv_PlayerDamageManager::SyncMaxHealth(float value) {
  if (!(value > 0)) return;
  health = health / maxHealth * value;
  maxHealth = value;
}
