// Objects that bullets and explosions can destroy.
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
  HitsType HitType = HitsType::None;  // determines the effect shown for a hit

  // `from`: the attacker's name; empty: the local player.
  void GetDamage(float damage, Vec3 point, const std::string& from = {});
  bool IsDead() const { return _isDead; }
  SceneObject* transformObj() const { return _transformObj.Get(); }

 protected:
  void WhenCreated() override;
  void WhenStarted() override { OnStart(); }
  virtual void OnStart() {}
  virtual void OnDamage(float damage, Vec3 point) { (void)damage, (void)point; }
  virtual void Die() {}  // called once

  Ref<SceneObject> _transformObj;
  Vec3 hitPoint{0};     // position of the last hit
  std::string hitFrom;  // the name of its attacker

 private:
  bool _isDead = false;
};

// Shows a mark at each hit.
class DestructibleBanner : public DestructibleObject {
 public:
  Ref<SkinnedMeshManager> Target;

 private:
  void OnDamage(float damage, Vec3 point) override;
};

// Breaks in all games, and can leave an effect and another object behind.
class DestructibleProps : public DestructibleObject {
 public:
  bool IsDestructible = true;  // whether its object is destroyed
  Ref<SceneObject> _pointSpawnFx;
  std::shared_ptr<Template> DestroyFx, DestroyPrefab;
  FIELDS(DestructibleProps, health, HitType, IsDestructible, DestroyFx, DestroyPrefab)

  // Call this if it has broken in another game. That game causes the damage of its explosion. `visibly`:
  // leaves the effect and the other object behind.
  void BreakAsElsewhere(bool visibly);

 private:
  void Die() override;
  void Report(Vec3 place) const;
  void LeaveBehind(Vec3 place) const;
  bool brokeElsewhere_ = false, isVisible_ = true;
};

class DestructibleTargetFire : public DestructibleObject {
 public:
  Ref<CapsuleCollider> Target;

 private:
  void Die() override;
};
