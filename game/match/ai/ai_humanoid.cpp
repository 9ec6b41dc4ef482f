#include "game/match/ai/ai_humanoid.h"

#include "engine/base/random.h"

namespace {

constexpr float kPause = 3, kLongest = 0.4f;  // factor of the gun's fire rate, and maximum extra seconds

}

void kv_AIHumanoid::Attack() {
  if (Shoot()) AttackRate = Gun()->fireRate * kPause + Random::Shared().Between(0.0f, kLongest);
}
