// What a kind of unit is built on: its health limit, its eye, whom it attacks and which side it is on.
// Players' bots and monsters don't use it.
#pragma once

#include "engine/base/event.h"
#include "engine/scene/scene_object.h"
#include "game/ai/cover_system.h"

class Animator;
class HitMarker;
class IBehavior;
class Renderer;
class ViewAreaTrigger;

// Whatever takes harm from an attacker.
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
  bool NewVersionAI = false;  // driven through its facade
  Ref<IBehavior> MyBehavior;

  int Level = 0;
  float MaxHealth = 100;
  bool IsLocal = true, CanAttack = true;
  bool IsFallDown() const { return isFallDown_; }
  float SocialRadius() const { return _socialRadius; }
  void SetSocialRadius(float radius) { _socialRadius = std::max(radius, 0.0f); }
  void SetViewRadius(float radius);

  SceneObject* AttackTarget() const { return _attackTarget.Get(); }
  virtual void SetAttackTarget(SceneObject* target);  // the eye and the facade learn it, too
  bool RotateToTarget() const { return _rotateToTarget; }
  void SetRotateToTarget(bool value);  // not without a target

  Event<float, Attacker> OnDamageRecievedEvent;
  void OnDamage(float damage, const Attacker& attacker) override;
  Renderer* GetRenderer() const override;
  Routine EnablePathFinder(float time);  // it stands again after so many seconds

  // Its side is its layer. Whoever changes sides forgets whom he saw and attacked.
  void ToAlly();
  void ToEnemy();
  void HypnotizmEffect(UnitController& attacker, float durationTime);  // an ally for so many seconds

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
