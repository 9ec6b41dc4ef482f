#include "game/match/weapons/bullet.h"

#include "engine/picture/effects.h"
#include "engine/scene/find.h"
#include "engine/time/time.h"
#include "game/account/own.h"
#include "game/match/rules/game_manager.h"
#include "game/match/rules/utility_helper.h"
#include "game/match/weapons/destructible_object.h"
#include "game/match/weapons/scatter.h"

namespace {

constexpr float kKnifeRadius = 0.5f;  // metres
constexpr float kStreakSeen = 0.04f;  // seconds for which the last streak remains visible

bool Holds(const std::vector<Ref<Collider>>& list, const Ref<Collider>& collider) {
  return std::find(list.begin(), list.end(), collider) != list.end();
}

bool IsLevel(const CastHit& hit) {
  return hit.object->tag != "BodyPart" && !hit.object->Get<DestructibleObject>();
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

// Tournaments have no boosts, and don't count towards a weapon's statistics.
void kv_Bullet::BoostAndCount() {
  const auto profile = Own::Profile();
  if (profile && profile->Tournament.TournamentMode()) return;
  kv_GameManager* const manager = kv_UtilityHelper::GetGameManager();
  if (shot_.m_damage > 0 && manager && manager->BoostDamageActivated()) {
    shot_.m_damage *= manager->BoostDamageCoef;
    shot_.m_minDamage *= manager->BoostDamageCoef;
  }
  const auto weapon = profile ? profile->WeaponOf(shot_.m_weapinID) : nullptr;
  if (weapon) ++weapon->ShotsNumber;
}

// Each step also checks the path of the previous one again, because someone may have moved into it.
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

// Bullets without a range are only for display. They fly until they hit something.
float kv_Bullet::Reach() const {
  return shot_.m_range > 0 ? shot_.m_range : kInfinity;
}

void kv_Bullet::Cast(Vec3 from, Vec3 to, bool thick) {
  CastFilter filter;
  filter.layers = layerMask;
  const Vec3 way = to - from;
  if (!thick) return Physics::AllOnRay(from, way, Length(way), hits_, filter);
  Physics::AllOnSphere(from, kKnifeRadius, way, Length(way), hits_, filter);
  // Around props, this also finds the empty corners of the boxes that stop players.
  std::vector<CastHit> drawn;
  std::erase_if(hits_, [&](const CastHit& hit) {
    if (hit.distance <= 0 || !IsLevel(hit)) return false;
    const Vec3 centre = from + Normalize(way) * hit.distance;
    Physics::AllOnRay(centre, hit.point - centre, 2 * kKnifeRadius, drawn, filter);
    return std::ranges::find(drawn, hit.collider, &CastHit::collider) == drawn.end();
  });
}

// Handles everything between the start of the last step and the end of this one. Returns the point that the
// bullet has reached.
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
  // The path of a melee attack is so wide that it may start inside a wall next to the attacker. That wall
  // doesn't stop it.
  return isKnifeBullet && hit.distance <= 0 && IsLevel(hit);
}

// Leaves marks where the bullet has come out of objects. One step may pass through several.
void kv_Bullet::LeaveBehind(Vec3 end) {
  if (left_.size() == struck_.size()) return;
  Cast(end, oldPos_, false);
  for (const CastHit& hit : hits_) {
    if (!Holds(struck_, hit.collider) || Holds(left_, hit.collider)) continue;
    left_.push_back(hit.collider);
    OnBackHit(hit);
  }
}

// The bullet itself is too fast to be seen.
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
