// The base class of units with a maximum health, a view area, a target and a side. The bots and monsters of
// matches don't use it.
#pragma once

#include "engine/base/event.h"
#include "engine/scene/scene_object.h"
#include "game/match/ai/cover_system.h"

class Animator;
class HitMarker;
class IBehavior;
class Renderer;
class ViewAreaTrigger;

// Anything that an attacker can damage.
class IDestructible {
 public:
  virtual ~IDestructible() = default;
  virtual void OnDamage(float damage, const Attacker& attacker) = 0;
  virtual Renderer* GetRenderer() const = 0;
};

class UnitController : public Component, public IDestructible {
 public:
  // Set by the template.
  bool _useDefaultConfig = false, _useAdaptiveConfig = false;
  Ref<::Animator> _animator;
  Ref<ViewAreaTrigger> _viewArea;  // every unit has one
  Ref<Renderer> _Renderer;
  bool NewVersionAI = false;  // controlled through MyBehavior
  Ref<IBehavior> MyBehavior;

  int Level = 0;
  float MaxHealth = 100;
  bool IsLocal = true, CanAttack = true;
  bool IsFallDown() const { return isFallDown_; }
  float SocialRadius() const { return _socialRadius; }
  void SetSocialRadius(float radius) { _socialRadius = std::max(radius, 0.0f); }
  void SetViewRadius(float radius);

  SceneObject* AttackTarget() const { return _attackTarget.Get(); }
  virtual void SetAttackTarget(SceneObject* target);  // also tells the view area and MyBehavior
  bool RotateToTarget() const { return _rotateToTarget; }
  void SetRotateToTarget(bool value);  // ignored without a target

  Event<float, Attacker> OnDamageRecievedEvent;
  void OnDamage(float damage, const Attacker& attacker) override;
  Renderer* GetRenderer() const override;
  Routine EnablePathFinder(float time);  // makes it stand up after this time

  // A unit's side is its layer. When it changes sides, it forgets its target and everyone it has seen.
  void ToAlly();
  void ToEnemy();
  void HypnotizmEffect(UnitController& attacker, float durationTime);  // makes it an ally for this time

 protected:
  void WhenCreated() override;
  virtual void RotateToAttackTarget() {}
  virtual void OnAttackTargetChanged() { RotateToAttackTarget(); }
  virtual void OnStandUpComplited() {}
  bool isFallDown_ = false;

 private:
  void ChangeSide(const char* own, const char* enemies);

  float _socialRadius = 0;
  Ref<SceneObject> _attackTarget;
  bool _rotateToTarget = false;
};
