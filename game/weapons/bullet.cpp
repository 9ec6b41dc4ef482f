#include "game/weapons/bullet.h"

float DamageAt(float, float damage, float, float, float) {
  return damage;
}
void kv_Bullet::SetUp(const kv_BulletInitSettings&) {}
void kv_Bullet::Fly() {}
void kv_Bullet::EachFrame() {
  Fly();
}
