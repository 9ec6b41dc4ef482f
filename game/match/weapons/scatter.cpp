/*
 * Turns a spread value into random sideways and upward deviations, and adds these to a shot's
 * forward speed.
 */
#include "game/match/weapons/scatter.h"

#include "engine/base/random.h"
#include "engine/scene/scene_object.h"
#include "game/match/damage_info.h"

static constexpr float kWidest = 10;  // maximum deviation, as a multiple of the spread

Vec3 Scattered(float spread) {
  const float widest = spread * kWidest;
  Random& dice = Random::Shared();
  const float aside = dice.Between(-widest, widest), upwards = dice.Between(-widest, widest);
  return {aside, upwards, 1};
}

// At speed 200 and spread 1, forward speed is 201, with up to 10 sideways and upwards.
Vec3 StartVelocity(const SceneObject& flying, const kv_BulletInitSettings& shot) {
  return flying.Forward() * shot.m_speed + flying.DirectionToWorld(Scattered(shot.m_spread));
}
