/*
 * Derives a monster's speed limit from the wave number, and its damage from the settings for its
 * level. TakePace must run before SetSpeed in a new wave, because SetSpeed cuts to the limit that
 * it sets.
 */
#include "game/match/ai/tasks/morkin_attack.h"

#include "engine/animation/animator.h"
#include "engine/base/random.h"
#include "game/account/own.h"
#include "game/match/bots/ai_sync.h"
#include "game/match/bots/monster_waves.h"
#include "game/match/player/player_animator.h"
#include "game/match/rules/game_manager.h"

namespace {

constexpr float kSlowest = 1, kFastest = 8;  // metres per second
constexpr int kBlows = 4;
constexpr const char* kClawsImage = "image_melee_quorl_hand_03";

}

const MorkinSettingsData& MorkinAttack::Settings() {
  return Own::Store().MorkinSettings();
}

void MorkinAttack::TakePace() {
  const auto match = Me().GameManager;
  curWave = match && match->MorkinSpawnManager ? match->MorkinSpawnManager->WavesCount : 0;
  const int fullSpeedFrom = Settings().MaxSpeedAfterWave;
  if (curWave >= fullSpeedFrom) {
    _maxSpeed = kFastest;  // keeps the current walking speed
    return;
  }
  // If full speed starts at wave 10, wave 5 gives 4 * 5 / 10 = 2, and wave 2 gives 0.8, which is
  // raised to 1. SetSpeed then cuts the walking speed to that limit.
  _maxSpeed = std::max(kWalk * static_cast<float>(curWave) / static_cast<float>(fullSpeedFrom), kSlowest);
  SetSpeed(kWalk);
}

void MorkinAttack::SetSpeed(float speed) {
  _speed = std::min(speed, _maxSpeed);
}

void MorkinAttack::ShowLeap(int type) {
  if (Me().Animator) Me().Animator->JumpType = type;
}

void MorkinAttack::Atack() {
  Random& dice = Random::Shared();
  if (Me().Animator && Me().Animator->Anim())
    Me().Animator->Anim()->SetInt("MeleeType", dice.Below(0, kBlows));
  // Comes before the level check, so a level without an entry still strikes but does no damage.
  Strike(true);
  const auto& levels = Settings().Morkins;
  const int level = Me().AISync->MorkinLevel;
  if (level < 0 || level >= std::ssize(levels)) return;
  const auto& strength = levels[level];
  kv_OnDamageInfo hit;
  hit.mDamage = static_cast<float>(dice.Below(strength.MinDamage, strength.MaxDamage));
  // The caller must have made sure that there is an enemy.
  hit.mHitPoint = Enemy().AttackTarget()->Position();
  hit.mWeapon = kClawsImage;
  Hit(hit);
}
