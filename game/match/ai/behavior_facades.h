// Passes orders and effects from other code to a unit, by writing them to the blackboard of its behaviour
// tree.
#pragma once

#include "engine/scene/scene_object.h"

class BehaviorDataHolder;
class Tree;
struct Attacker;

class IBehavior : public Component {
 public:
  Ref<Tree> MyBehaviorTree;  // set by the template

  virtual void Stun() = 0;
  virtual void UnStun() = 0;
  virtual void Blind() = 0;  // also makes it lose its target
  virtual void UnBlind() = 0;
  virtual void AttackTarget(SceneObject* target) = 0;  // ignored while afraid, or if the target has no health
  virtual void ConvertToAlly() = 0;
  virtual void ConvertToEnemy() = 0;
  virtual void OnAnnounce(Vec3 enemyPos);  // throws, because no kind of unit supports it
  virtual void OnDamage(float damage, const Attacker& attacker) = 0;
  virtual void OnFallDown() = 0;
  virtual Routine OnStandUp(float delayTime) = 0;  // the caller must start the routine
  virtual void UseCustomWalkSpeed(float customSpeed) = 0;
  virtual void UseCustomPatrolSpeed(float customSpeed) = 0;
  virtual void MoveTo(Vec3 movePoint) = 0;

  virtual bool CutSceneUnlock() const = 0;
  virtual void SetCutSceneUnlock(bool value) = 0;
  virtual bool Fear() const = 0;
  virtual void SetFear(bool value) = 0;
  virtual bool CanPatrol() const = 0;
  virtual void SetCanPatrol(bool value) = 0;
  virtual bool CanMove() const = 0;
  virtual void SetCanMove(bool value) = 0;
};

class UnitBehavior : public IBehavior {
 public:
  void Stun() override;
  void UnStun() override;
  void Blind() override;
  void UnBlind() override;
  void AttackTarget(SceneObject* target) override;
  void ConvertToAlly() override {}
  void ConvertToEnemy() override {}
  void OnDamage(float damage, const Attacker& attacker) override;
  void OnFallDown() override;
  Routine OnStandUp(float delayTime) override;
  void UseCustomWalkSpeed(float customSpeed) override;
  void UseCustomPatrolSpeed(float customSpeed) override;
  void MoveTo(Vec3 movePoint) override;

  bool CutSceneUnlock() const override;
  void SetCutSceneUnlock(bool value) override;
  bool Fear() const override;
  void SetFear(bool value) override;
  bool CanPatrol() const override;
  void SetCanPatrol(bool value) override;
  bool CanMove() const override;
  void SetCanMove(bool value) override;

 protected:
  void WhenEnabled() override;

 private:
  BehaviorDataHolder& Data() const;  // throws if the tree has none yet

  mutable std::shared_ptr<BehaviorDataHolder> dataHolder;
};

class AIBehavior : public UnitBehavior {};
