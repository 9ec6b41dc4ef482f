/*
 * Decides whom a bot's shot can hurt, where and how hard, then applies it. DamageFactorOfPlayer
 * derives its factor from the player's statistics, while PlaceOnBody and IsHeadShot draw random
 * hits. VictimOf may return null, so its result needs a check before it goes to HitDirectly, which
 * deals the damage first and then shows the shot through FireForShow.
 */
#include "game/match/bots/bot_damage.h"

#include "engine/base/random.h"
#include "game/account/playfab_manager.h"
#include "game/match/bots/ai_sync.h"
#include "game/match/player/player_damage_manager.h"
#include "services/backend/records/player_settings_data.h"
#include "services/device/remote_settings.h"

namespace {

constexpr float kLowest = -0.6f, kHighest = 0.75f, kAside = 0.2f;  // metres from the middle of the body

float FactorOf(const char* key) {
  return RemoteSettings::GetFloat(key, 1);
}

float FactorOfWinner(int level) {
  if (level <= 2) return FactorOf("HighDamage");
  return FactorOf(level == 4 ? "HigherDamage" : "MaxDamage");
}

// If two thresholds are equal, the later stage applies.
float FactorOfNewcomer(int battles) {
  // Compares for equality, so each stage lasts for a single number of battles. With the default
  // thresholds, 0 battles give MidDamage, 1 gives LowDamage and 2 give LowestDamage; from 3 on,
  // the factor is 1.
  if (battles == RemoteSettings::GetInt("LossesBeforeLastDamageReduction", 2))
    return FactorOf("LowestDamage");
  if (battles == RemoteSettings::GetInt("LossesBeforeSecondDamageReduction", 1)) return FactorOf("LowDamage");
  if (battles == RemoteSettings::GetInt("LossesBeforeFirstDamageReduction", 0)) return FactorOf("MidDamage");
  return 1;
}

}

float DamageFactorOfPlayer() {
  const PlayFabManager& backend = *PlayFabManager::Instance();
  const auto player = backend.PlayerSettings();
  if (!player) return 1;
  return backend.GetStatistics("NumOfWins") != 0 ? FactorOfWinner(player->Progress.CurrentLevel)
                                                 : FactorOfNewcomer(backend.GetStatistics("NumOfBattles"));
}

Vec3 PlaceOnBody() {
  Random& dice = Random::Shared();
  const float y = dice.Between(kLowest, kHighest), x = dice.Between(-kAside, kAside);
  return {x, y, dice.Between(-kAside, kAside)};
}
bool IsHeadShot(int percent) {
  return Random::Shared().Below(0, 100) < percent;
}

kv_PlayerDamageManager* VictimOf(const kv_AISync& bot, const SceneObject& target) {
  const auto* other = target.Get<kv_AISync>();
  // A target without kv_AISync never counts as a mate, whatever its team. In FFA, bots with equal
  // teams can hurt each other too.
  const bool isMate = other && bot.GetGameMode() != GameMode::FFA && other->Team() == bot.Team();
  return isMate ? nullptr : target.Get<kv_PlayerDamageManager>();
}

void HitDirectly(kv_PlayerDamageManager& victim, const kv_AISync& bot, Ref<kv_Gun> gun, kv_OnDamageInfo hit) {
  hit.mDirection = bot.Owner().Position();
  hit.mFrom = bot.aiName;
  // Without a gun, the damage still applies, and the hit keeps the weapon ID and type it came
  // with.
  if (gun) {
    hit.mWeaponID = gun->GunID;
    hit.mWeaponType = EnumName(gun->typeOfGun);
  }
  victim.GetDamage(hit);
  if (gun) FireForShow(*gun);
}

void FireForShow(kv_Gun& gun) {
  gun.CanFire = gun.canAIM = false;
  gun.isAIGun = true;
  // Without a muzzle point, the crosshair stays at its last position.
  if (gun.muzzlePoint) gun.crosshairPosition = gun.muzzlePoint->Position();
  gun.AIInputUpdate();
}
