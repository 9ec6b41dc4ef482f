// What happens when a bullet hits something.
#include "engine/base/random.h"
#include "engine/physics/rigid_body.h"
#include "engine/time/time.h"
#include "game/framework/core/app_controller.h"
#include "game/framework/scene/quality_controller.h"
#include "game/match/bots/ai_sync.h"
#include "game/match/player/body_part.h"
#include "game/match/rules/game_manager.h"
#include "game/match/rules/utility_helper.h"
#include "game/match/weapons/bullet.h"
#include "game/match/weapons/destructible_object.h"
#include "game/match/weapons/pooled.h"
#include "services/rooms/client.h"

using enum PullManagers;

// One row of the table in SurfaceOf. It holds pointers to members instead of templates and sounds,
// so that all bullets can share one constant table while each uses the assets of its own template.
struct kv_Bullet::Surface {
  std::string_view tag;
  int budget;  // how much of m_MaxPenetration it uses up
  Templates kv_Bullet::* holes;
  // Both must be false if `holes` is null, because OnHit and OnBackHit follow that pointer
  // whenever the flag is set.
  bool holeInFront, holeBehind;
  // Particle effects.
  std::shared_ptr<Template> kv_Bullet::*front, kv_Bullet::*behind;
  std::shared_ptr<AudioClip> kv_Bullet::* sound;
  After after = After::FliesOn;
};

namespace {

constexpr int kMarks = 40;             // maximum number per template
constexpr float kParticleTime = 0.7f;  // seconds
constexpr float kHoleTime = 5;
constexpr float kHoleRadius = 0.035f;  // metres
constexpr float kPushStep = 0.02f;     // seconds; impact forces are defined for physics steps of this length

// Returns false near edges, where part of a bullet hole would float in the air.
bool IsWallAround(const CastHit& hit, LayerMask layers) {
  constexpr std::array kSides{Vec3{1, 0, 0}, Vec3{-1, 0, 0}, Vec3{0, 0, 1}, Vec3{0, 0, -1}};
  // Turns the four sides into the plane of the surface, whatever its slope.
  const Quat turn = FromTo(kUp, hit.normal);
  return std::ranges::all_of(kSides, [&](Vec3 side) {
    // Each ray starts 0.035 metres to the side and as far above the surface. With a length of
    // 0.07, it reaches 0.035 below, so slight unevenness still counts as wall.
    const Vec3 above = hit.point + turn * (side + kUp) * kHoleRadius;
    return Physics::Ray(above, -hit.normal, 2 * kHoleRadius, {layers, false, {}}).has_value();
  });
}

bool IsUntouched(std::string_view tag) {
  return tag == "GunPart" || tag == "Projectile" || tag == "LocalPlayer";
}

}

const kv_Bullet::Surface& kv_Bullet::SurfaceOf(std::string_view tag) {
  using B = kv_Bullet;
  // clang-format off
  static constexpr std::array kSurfaces{
      Surface{"Wood", 1, &B::wood, true, true, &B::woodParticle, &B::woodParticle, &B::WoodSound},
      Surface{"Concrete", 2, &B::concrete, true, true, &B::concreteParticle, &B::concreteParticle, &B::ConcreteSound},
      Surface{"Glass", 0, &B::glass, true, true, nullptr, nullptr, &B::MetalSound},
      Surface{"Metal", 3, &B::metal, true, true, &B::metalParticle, &B::metalParticle, &B::MetalSound},
      Surface{"oldMetal", 3, &B::oldMetal, true, true, &B::metalParticle, &B::metalParticle, &B::MetalSound},
      Surface{"Ground", 0, &B::concrete, false, true, &B::sandParticle, &B::sandParticle, &B::GenericSound, After::Stops},
      Surface{"Water", 0, nullptr, false, false, &B::waterParticle, &B::waterParticle, &B::WaterSound, After::Sinks},
      Surface{"", 1, &B::generic, true, true, &B::genericParticle, nullptr, &B::GenericSound}};  // all others
  // clang-format on
  const auto found = std::find_if(kSurfaces.begin(), kSurfaces.end() - 1,
                                  [tag](const Surface& surface) { return surface.tag == tag; });
  // The search leaves out the last row, so an unknown tag ends up exactly there. The row for all
  // others must therefore stay last.
  return *found;
}

// Called by StrikeUpTo once per collider. The result covers only the surface's own effect: after
// FliesOn, the bullet still stops if hitCount_ has reached m_MaxPenetration.
kv_Bullet::After kv_Bullet::OnHit(const CastHit& hit) {
  // Comes before the tag checks, so that even objects that show no marks are pushed.
  Push(hit);
  const std::string& tag = hit.object->tag;
  if (IsUntouched(tag)) return After::FliesOn;
  if (tag == "BodyPart") return HitBody(hit), After::FliesOn;
  DestructibleObject* const prop =
      tag.starts_with("DestructibleObject") ? hit.object->Get<DestructibleObject>() : nullptr;
  if (prop) return HitProp(hit, *prop), After::FliesOn;

  const Surface& surface = SurfaceOf(tag);
  // With an m_MaxPenetration of 3, a bullet passes through wood (1) and is stopped by the concrete
  // behind it (1 + 2 = 3). Glass uses up nothing.
  hitCount_ += surface.budget;
  DoHit(surface.front ? this->*surface.front : nullptr, hit, FromTo(kForward, hit.normal),
        surface.holeInFront ? &(this->*surface.holes) : nullptr, this->*surface.sound);
  return surface.after;
}

// LeaveBehind casts backwards along the path, so the normal points out of the far side, where the
// bullet emerges. The penetration was already counted on entry, and there is no second sound.
void kv_Bullet::OnBackHit(const CastHit& hit) {
  const std::string& tag = hit.object->tag;
  if (IsUntouched(tag) || tag == "DestructibleObject" || tag == "BodyPart") return;
  const Surface& surface = SurfaceOf(tag);
  DoHit(surface.behind ? this->*surface.behind : nullptr, hit, FromTo(kUp, hit.normal),
        surface.holeBehind ? &(this->*surface.holes) : nullptr, nullptr);
}

void kv_Bullet::Push(const CastHit& hit) const {
  if (isTracer || !hit.body || hit.body->kinematic) return;
  // A force acts for one physics step, so a shorter step needs a larger force for the same push.
  // With steps of 0.01 seconds, the factor is 2.
  hit.body->AddForceAt(Owner().Forward() * shot_.m_ImpactForce * (kPushStep / Time::StepLength()), hit.point);
}

void kv_Bullet::HitBody(const CastHit& hit) {
  ++hitCount_;
  kv_BodyPart* const part = hit.object->Get<kv_BodyPart>();
  // A shot with isNetwork set causes no damage here, but the blood below is still shown.
  if (part && !shot_.isNetwork) part->GetDamage(shot_, DamageAtPoint(hit.point), hit.point);
  if (!IsOwnMate(hit)) Bleed(hit);
  // This only schedules the removal and blocks later calls of Fly. The current step goes on, and
  // can hit what is behind the body while hitCount_ is below m_MaxPenetration.
  End();
}

// The local player's shots don't hurt bots in their own team, so these don't bleed either.
bool kv_Bullet::IsOwnMate(const CastHit& hit) const {
  // The collider belongs to a body part, so the bot's component is looked up on the root.
  const kv_AISync* const bot = hit.object->Root().Get<kv_AISync>();
  return bot && Rooms::LocalPlayer()->nickname == shot_.m_ownername && bot->IsTeammate();
}

void kv_Bullet::HitProp(const CastHit& hit, DestructibleObject& prop) {
  ++hitCount_;
  // Read before the damage is dealt, so that the effects below don't depend on what GetDamage does
  // to the prop.
  const auto look = prop.HitType;
  prop.GetDamage(DamageAtPoint(hit.point), hit.point, shot_.m_ownername);
  if (look == DestructibleObject::HitsType::Generic)
    DoHit(genericParticle, hit, FromTo(kForward, hit.normal), nullptr, GenericSound);
  if (look == DestructibleObject::HitsType::BodyPart) Bleed(hit);
  End();
}

float kv_Bullet::DamageAtPoint(Vec3 point) const {
  // Measures from the start of the flight, not from the last step. With damage 40, minimum 20,
  // effective range 50 and range 100, a hit at 75 metres is halfway between and deals 30.
  return DamageAt(Distance(initPos_, point), shot_.m_damage, shot_.m_minDamage, shot_.m_effectiveRange,
                  shot_.m_range);
}

// Plays the sound at the point of impact, because the bullet itself may still be at the muzzle.
void kv_Bullet::DoHit(const std::shared_ptr<Template>& particle, const CastHit& hit, Quat rotation,
                      const Templates* holes, const std::shared_ptr<AudioClip>& sound) const {
  TakePooled(BulletOnHitParticles, particle, hit.point, rotation, kMarks, kParticleTime);
  if (holes) MakeBulletHole(hit, *holes);
  PlayAt(sound, hit.point);
}

void kv_Bullet::Bleed(const CastHit& hit) const {
  if (!QualityController::Instance()->UseGlobalBlood()) return;
  DoHit(bloodParticle, hit, FromTo(kForward, hit.normal), nullptr, nullptr);
}

void kv_Bullet::MakeBulletHole(const CastHit& hit, const Templates& holes) const {
  // The list must not be empty when Pick is called below. The wall check comes last because it
  // costs up to four raycasts.
  if (holes.empty() || !QualityController::Instance()->UseDecal() || !IsWallAround(hit, layerMask)) return;
  const auto& hole = Random::Shared().Pick(holes);
  TakePooled(BulletHoles, hole, hit.point, FromTo(kUp, hit.normal), kMarks, kHoleTime);
}
