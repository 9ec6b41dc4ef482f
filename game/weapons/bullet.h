// A bullet in flight. It meets whatever lies on its way, hurts it and leaves its mark.
#pragma once

#include "engine/base/fields.h"
#include "engine/physics/casts.h"
#include "game/weapons/damage_info.h"

class AudioClip;
class AudioSource;
class Template;

// Full up to the effective range, the minimum at the full range, evenly less in between.
float DamageAt(float distance, float damage, float minDamage, float effectiveRange, float range);

class kv_Bullet : public Component {
 public:
  enum class HitType { CONCRETE, WOOD, METAL, OLD_METAL, GLASS, GENERIC };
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

  bool isTracer = false;  // pushes nothing

  // Whoever makes a bullet sets it up at once, marks it, and lets it fly its first step in the same frame.
  void SetUp(const kv_BulletInitSettings& settings);
  void SetTracer() { isTracer = true; }
  void Fly();  // one frame's way

 protected:
  void EachFrame() override;
};
