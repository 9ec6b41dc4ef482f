// Things that bullets and blasts wear down.
#pragma once

#include "engine/base/fields.h"
#include "engine/base/math.h"
#include "engine/scene/component.h"

class CapsuleCollider;
class SkinnedMeshManager;
class Template;

class DestructibleObject : public Component {
 public:
  enum class HitsType { None, Concrete, Wood, Metal, Old_metal, Glass, Generic, BodyPart, Size = 100 };

  float health = 100;
  HitsType HitType = HitsType::None;  // what a hit looks like

  void GetDamage(float damage, Vec3 point, const std::string& from = {});  // none: the local player
  bool IsDead() const { return _isDead; }
  SceneObject* transformObj() const { return _transformObj.Get(); }

 protected:
  void WhenCreated() override;
  void WhenStarted() override { OnStart(); }
  virtual void OnStart() {}
  virtual void OnDamage(float damage, Vec3 point) { (void)damage, (void)point; }
  virtual void Die() {}  // once

  Ref<SceneObject> _transformObj;
  Vec3 hitPoint{0};     // of the last hit
  std::string hitFrom;  // likewise: whose it was

 private:
  bool _isDead = false;
};

// Shows where it was hit.
class DestructibleBanner : public DestructibleObject {
 public:
  Ref<SkinnedMeshManager> Target;

 private:
  void OnDamage(float damage, Vec3 point) override;
};

// Breaks, and leaves something behind.
class DestructibleProps : public DestructibleObject {
 public:
  bool IsDestructible = true;  // its object goes
  Ref<SceneObject> _pointSpawnFx;
  std::shared_ptr<Template> DestroyFx, DestroyPrefab;
  FIELDS(DestructibleProps, health, HitType, IsDestructible, DestroyFx, DestroyPrefab)

 private:
  void Die() override;
};

class DestructibleTargetFire : public DestructibleObject {
 public:
  Ref<CapsuleCollider> Target;

 private:
  void Die() override;
};
