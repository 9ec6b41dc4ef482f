// A bullet in flight. Damages what it hits, and leaves marks there.
#pragma once

#include "engine/base/fields.h"
#include "engine/physics/casts.h"
#include "game/match/damage_info.h"

class AudioClip;
class DestructibleObject;
class Template;

// Returns `damage` up to the effective range and `minDamage` beyond the full range. Decreases linearly in
// between.
float DamageAt(float distance, float damage, float minDamage, float effectiveRange, float range);

class kv_Bullet : public Component {
 public:
  using Templates = std::vector<std::shared_ptr<Template>>;

  // Set by the template.
  bool isKnifeBullet = false;  // for melee weapons: hits everything within half a metre of its path
  LayerMask layerMask = 4;     // the layers that it can hit
  std::shared_ptr<AudioClip> ConcreteSound, MetalSound, GenericSound, WoodSound, WaterSound;
  Templates concrete, wood, metal, oldMetal, glass, generic;  // bullet holes; chosen at random
  std::shared_ptr<Template> woodParticle, metalParticle, concreteParticle, sandParticle, waterParticle,
      genericParticle, bloodParticle;
  FIELDS(kv_Bullet, isKnifeBullet, layerMask, ConcreteSound, MetalSound, GenericSound, WoodSound, WaterSound,
         concrete, wood, metal, oldMetal, glass, generic, woodParticle, metalParticle, concreteParticle,
         sandParticle, waterParticle, genericParticle, bloodParticle)

  bool isTracer = false;         // doesn't push objects
  std::optional<Vec3> seenFrom;  // where its first visible streak starts; empty: at the bullet itself

  // Call SetUp immediately after creating a bullet, then set the other values, then call Fly in the same
  // frame. That way, it flies to where the crosshair points.
  void SetUp(const kv_BulletInitSettings& settings);
  void SetTracer() { isTracer = true; }
  void Fly();  // moves it for one frame

 protected:
  void EachFrame() override { Fly(); }

 private:
  struct Surface;  // describes the effects of a hit; see bullet_hits.cpp
  static const Surface& SurfaceOf(std::string_view tag);
  enum class After { FliesOn, Sinks, Stops };  // Sinks: stops, but still hits what is in the water

  void BoostAndCount();
  float Reach() const;  // how far it can fly, in metres
  void Cast(Vec3 from, Vec3 to, bool thick);
  Vec3 StrikeUpTo(Vec3 end);
  bool PassesOver(const CastHit& hit) const;
  void LeaveBehind(Vec3 end);
  void ShowStreak(Vec3 start, Vec3 end);
  void End();

  After OnHit(const CastHit& hit);
  void OnBackHit(const CastHit& hit);
  void Push(const CastHit& hit) const;
  void HitBody(const CastHit& hit);
  void HitProp(const CastHit& hit, DestructibleObject& prop);
  bool IsOwnMate(const CastHit& hit) const;
  float DamageAtPoint(Vec3 point) const;
  void DoHit(const std::shared_ptr<Template>& particle, const CastHit& hit, Quat rotation,
             const Templates* holes, const std::shared_ptr<AudioClip>& sound) const;
  void Bleed(const CastHit& hit) const;
  void MakeBulletHole(const CastHit& hit, const Templates& holes) const;

  kv_BulletInitSettings shot_;               // the values of the shot, including a damage boost
  Vec3 velocity_{0};                         // includes the spread
  Vec3 initPos_{0}, oldPos_{0}, newPos_{0};  // start of the flight, and the ends of the last two steps
  int hitCount_ = 0;
  bool hasHit_ = false, ending_ = false;
  std::vector<CastHit> hits_;  // results of the latest cast
  // The colliders that the bullet has entered and left. Each is handled only once, although the casts
  // overlap.
  std::vector<Ref<Collider>> struck_, left_;
};
