#include "game/weapons/bullet.h"

#include "engine/picture/effects.h"
#include "engine/scene/find.h"
#include "engine/time/time.h"
#include "game/backend/account/own.h"
#include "game/framework/core/app_controller.h"
#include "game/match/game_manager.h"
#include "game/player/destructible_object.h"
#include "game/weapons/scatter.h"

namespace {

constexpr float kKnifeRadius = 0.5f;  // metres
constexpr float kStreakSeen = 0.04f;  // seconds that the last streak of a bullet stays

bool Holds(const std::vector<Ref<Collider>>& list, const Ref<Collider>& collider) {
  return std::find(list.begin(), list.end(), collider) != list.end();
}

}

float DamageAt(float distance, float damage, float minDamage, float effectiveRange, float range) {
  if (distance <= effectiveRange) return damage;
  if (distance >= range) return minDamage;
  return Lerp(damage, minDamage, (distance - effectiveRange) / (range - effectiveRange));
}

void kv_Bullet::SetUp(const kv_BulletInitSettings& settings) {
  shot_ = settings;
  if (!shot_.isNetwork) BoostAndCount();
  velocity_ = StartVelocity(Owner(), shot_);
  initPos_ = oldPos_ = newPos_ = Owner().Position();
  Destroy(&Owner(), shot_.lifeTime);
}

// Tournaments know neither boosts nor statistics.
void kv_Bullet::BoostAndCount() {
  const auto profile = Own::Profile();
  if (profile && profile->Tournament.TournamentMode()) return;
  kv_GameManager* const manager = AppController::Instance()->GameManager();
  if (shot_.m_damage > 0 && manager && manager->BoostDamageActivated()) {
    shot_.m_damage *= manager->BoostDamageCoef;
    shot_.m_minDamage *= manager->BoostDamageCoef;
  }
  const auto weapon = profile ? profile->WeaponOf(shot_.m_weapinID) : nullptr;
  if (weapon) ++weapon->ShotsNumber;
}

// Somebody may run into the way that was flown in the last frame, so each step looks at that once more.
void kv_Bullet::Fly() {
  if (hasHit_ || ending_) return;
  const Vec3 start = newPos_, way = velocity_ * Time::FrameTime();
  const float left = Reach() - Distance(initPos_, start);
  const bool isLast = Length(way) >= left;
  const Vec3 end = isLast ? start + Normalize(way) * left : start + way;
  newPos_ = StrikeUpTo(end);
  const bool isSpent = isLast && newPos_ == end;
  LeaveBehind(newPos_);
  ShowStreak(start, newPos_);
  oldPos_ = start;
  Owner().SetPosition(newPos_);
  if (hasHit_ || isSpent) End();
}

// Shots without a range only show: they fly until they meet something.
float kv_Bullet::Reach() const {
  return shot_.m_range > 0 ? shot_.m_range : kInfinity;
}

void kv_Bullet::Cast(Vec3 from, Vec3 to, bool thick) {
  CastFilter filter;
  filter.layers = layerMask;
  const Vec3 way = to - from;
  thick ? Physics::AllOnSphere(from, kKnifeRadius, way, Length(way), hits_, filter)
        : Physics::AllOnRay(from, way, Length(way), hits_, filter);
}

// Meets what lies between the last step's start and this one's end. Tells how far it came.
Vec3 kv_Bullet::StrikeUpTo(Vec3 end) {
  Cast(oldPos_, end, isKnifeBullet);
  for (const CastHit& hit : hits_) {
    if (PassesOver(hit)) continue;
    struck_.push_back(hit.collider);
    end = hit.point;
    const After after = OnHit(hit);
    hasHit_ = hasHit_ || after != After::FliesOn || static_cast<float>(hitCount_) >= shot_.m_MaxPenetration;
    if (hasHit_ && after != After::Sinks) break;
  }
  return end;
}

bool kv_Bullet::PassesOver(const CastHit& hit) const {
  if (!hit.object || hit.object->tag == "LocalPlayer" || Holds(struck_, hit.collider)) return true;
  // A blade is as thick as a blow is wide: the wall beside the fighter doesn't stop it.
  const bool isLevel = hit.object->tag != "BodyPart" && !hit.object->Get<DestructibleObject>();
  return isKnifeBullet && hit.distance <= 0 && isLevel;
}

// Marks where it came out of what it has struck. One step may pass several walls.
void kv_Bullet::LeaveBehind(Vec3 end) {
  if (left_.size() == struck_.size()) return;
  Cast(end, oldPos_, false);
  for (const CastHit& hit : hits_) {
    if (!Holds(struck_, hit.collider) || Holds(left_, hit.collider)) continue;
    left_.push_back(hit.collider);
    OnBackHit(hit);
  }
}

// At its speed nobody would see the bullet itself.
void kv_Bullet::ShowStreak(Vec3 start, Vec3 end) {
  Line* const streak = Get<Line>();
  if (!streak) return;
  streak->SetPointCount(2);
  streak->SetPoint(0, seenFrom.value_or(start));
  streak->SetPoint(1, end);
  seenFrom.reset();
}

void kv_Bullet::End() {
  if (std::exchange(ending_, true)) return;
  const Line* const streak = Get<Line>();
  Destroy(&Owner(), streak && streak->Enabled() ? kStreakSeen : 0);
}
