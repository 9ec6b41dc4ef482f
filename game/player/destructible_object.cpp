#include "game/player/destructible_object.h"

#include "engine/scene/scene_object.h"

void DestructibleObject::WhenStarted() {
  _transformObj = &Owner();
  OnStart();
}

void DestructibleObject::GetDamage(float damage, Vec3 point) {
  OnDamage(damage, point);
  hitPoint = point;
  health = std::max(health - damage, 0.0f);
  if (health > 0 || std::exchange(_isDead, true)) return;
  Die();
}

void DestructibleBanner::OnDamage(float, Vec3) {}
void DestructibleProps::Die() {}
void DestructibleTargetFire::Die() {}
