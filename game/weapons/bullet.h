// A bullet in flight. It meets whatever lies on its way, hurts it and leaves its mark.
#pragma once

#include "engine/base/fields.h"
#include "engine/physics/casts.h"
#include "game/weapons/damage_info.h"

class AudioClip;
class DestructibleObject;
class Template;

// Full up to the effective range, the minimum at the full range, evenly less in between.
float DamageAt(float distance, float damage, float minDamage, float effectiveRange, float range);

class kv_Bullet : public Component {
 public:
  using Templates = std::vector<std::shared_ptr<Template>>;

  // Set by the template.
  bool isKnifeBullet = false;  // half a metre thick
  LayerMask layerMask = 4;     // what it meets
  std::shared_ptr<AudioClip> ConcreteSound, MetalSound, GenericSound, WoodSound, WaterSound;
  Templates concrete, wood, metal, oldMetal, glass, generic;  // holes; any of them
  std::shared_ptr<Template> woodParticle, metalParticle, concreteParticle, sandParticle, waterParticle,
      genericParticle, bloodParticle;
  FIELDS(kv_Bullet, isKnifeBullet, layerMask, ConcreteSound, MetalSound, GenericSound, WoodSound, WaterSound,
         concrete, wood, metal, oldMetal, glass, generic, woodParticle, metalParticle, concreteParticle,
         sandParticle, waterParticle, genericParticle, bloodParticle)

  bool isTracer = false;         // pushes nothing
  std::optional<Vec3> seenFrom;  // where its first streak begins; none: where it is itself

  // Whoever makes a bullet sets it up at once, marks it, and lets it fly its first step in the same frame: so
  // it goes where the crosshair points.
  void SetUp(const kv_BulletInitSettings& settings);
  void SetTracer() { isTracer = true; }
  void Fly();  // one frame's way

 protected:
  void EachFrame() override { Fly(); }

 private:
  struct Surface;  // what a bullet does to it; see bullet_hits.cpp
  static const Surface& SurfaceOf(std::string_view tag);
  enum class After { FliesOn, Sinks, Stops };  // sinking, it still meets what stands in the water

  void BoostAndCount();
  float Reach() const;  // metres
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

  kv_BulletInitSettings shot_;               // with the boost in it
  Vec3 velocity_{0};                         // with the spread in it
  Vec3 initPos_{0}, oldPos_{0}, newPos_{0};  // where it began, and where the last two steps ended
  int hitCount_ = 0;
  bool hasHit_ = false, ending_ = false;
  std::vector<CastHit> hits_;  // of one cast
  // Each once, though every way is looked at twice.
  std::vector<Ref<Collider>> struck_, left_;
};
