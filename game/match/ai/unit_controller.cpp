/*
 * Keeps a unit's target, side and view area in step. SetAttackTarget() stores the target, hands it
 * to the view area, and then tells either MyBehavior or the subclass, depending on NewVersionAI. A
 * change of side also goes through it to drop the old target. The view area is used without a
 * check, so it must be set first.
 */
#include "game/match/ai/unit_controller.h"

#include "engine/picture/renderers.h"
#include "game/match/ai/behavior_facades.h"
#include "game/match/ai/view_area_trigger.h"

namespace {

constexpr const char *kAllies = "AllyLayer", *kEnemies = "EnemyLayer";

}

void UnitController::WhenCreated() {
  if (!Get<HitMarker>()) Owner().Add<HitMarker>();
}

void UnitController::SetViewRadius(float radius) {
  _viewArea->SetRadius(radius);
}

void UnitController::SetAttackTarget(SceneObject* target) {
  _attackTarget = target;
  _viewArea->SetCurrentItem(target);
  if (!NewVersionAI) return OnAttackTargetChanged();
  if (MyBehavior) MyBehavior->AttackTarget(target);
}
void UnitController::SetRotateToTarget(bool value) {
  // Only switching on needs a target; switching off works without one.
  if (value && !_attackTarget) return;
  _rotateToTarget = value;
  RotateToAttackTarget();
}

Renderer* UnitController::GetRenderer() const {
  return _Renderer.Get();
}
void UnitController::OnDamage(float damage, const Attacker& attacker) {
  // Only raises the event, and not for damage without an attacking object.
  if (attacker.transform) OnDamageRecievedEvent.Raise(damage, attacker);
}

Routine UnitController::EnablePathFinder(float time) {
  co_await Seconds(time);
  CanAttack = true;
  isFallDown_ = false;
  OnStandUpComplited();
}

void UnitController::ToAlly() {
  if (NewVersionAI && MyBehavior) MyBehavior->ConvertToAlly();
  ChangeSide(kAllies, kEnemies);
}
void UnitController::ToEnemy() {
  if (NewVersionAI && MyBehavior) MyBehavior->ConvertToEnemy();
  ChangeSide(kEnemies, kAllies);
}
void UnitController::ChangeSide(const char* own, const char* enemies) {
  _viewArea->RemoveLayer(own);
  _viewArea->AddLayer(enemies);
  Owner().layer = Physics::Layer(own);
  _viewArea->SetBaseLayer(Owner().layer);
  // What was seen with the old layers must go before UpdateTargets() looks again with the new
  // ones.
  _viewArea->ForgetItems();
  if (_attackTarget) SetAttackTarget(nullptr);
  _viewArea->UpdateTargets();
}

void UnitController::HypnotizmEffect(UnitController& attacker, float durationTime) {
  ToAlly();
  // ToAlly() has cleared only this unit's target; the attacker may still be aiming at its new
  // ally.
  if (attacker.AttackTarget() == &Owner()) attacker.SetAttackTarget(nullptr);
  StartTimer("ToEnemy", durationTime, 0, &UnitController::ToEnemy);
}
