/*
 * Turns calls into fields of the unit's blackboard; nothing here moves the unit or fires a shot
 * itself. Access goes through Data(), which finds the blackboard in the tree's "DataHolder"
 * variable, keeps it and throws as long as there is none. Orders must therefore wait until that
 * variable has been filled. Fear and an existing enemy decide whether some of the orders are
 * accepted.
 */
#include "game/match/ai/behavior_facades.h"

#include "engine/trees/tree.h"
#include "game/match/ai/tree_variables.h"
#include "game/match/ai/unit_controller.h"
#include "game/match/bots/blackboard.h"

void IBehavior::OnAnnounce(Vec3) {
  throw std::logic_error("OnAnnounce isn't supported");
}

void UnitBehavior::WhenEnabled() {
  // Only reports the problem: the component stays enabled, and Data() throws at the first order if
  // the blackboard is still missing then.
  if (!MyBehaviorTree) return Log::Write("<color=red>Behavior tree link on UnitBehavior is null</color>");
  if (!MyBehaviorTree->GetVariable("DataHolder")) Log::Write("<color=red>sharedVariable is null</color>");
}

// Searches until it is found, because the unit's initializer may set it later.
BehaviorDataHolder& UnitBehavior::Data() const {
  // Once found, the blackboard is kept for good, so a later change of the tree's variable isn't
  // noticed. A failed search stores nothing, and the next call tries again.
  if (dataHolder) return *dataHolder;
  const auto variable = MyBehaviorTree ? std::dynamic_pointer_cast<BehaviorDataHolderSharedVariable>(
                                             MyBehaviorTree->GetVariable("DataHolder"))
                                       : nullptr;
  if (variable) dataHolder = variable->Value();
  if (!dataHolder) throw std::logic_error("The unit has no blackboard yet");
  return *dataHolder;
}

// --- effects ---

void UnitBehavior::Stun() {
  Data().Me.Effects.InStun = true;
}
void UnitBehavior::UnStun() {
  Data().Me.Effects.InStun = false;
}
void UnitBehavior::Blind() {
  Data().Me.AttackSettings.CanShoot = false;
  // UnBlind gives back the shooting but not the target, which has to be set anew.
  Data().Enemy.Reset();
}
void UnitBehavior::UnBlind() {
  Data().Me.AttackSettings.CanShoot = true;
}
void UnitBehavior::OnFallDown() {
  Data().Me.AttackSettings.CanShoot = false;
}
Routine UnitBehavior::OnStandUp(float delayTime) {
  // The blackboard is looked up only after the wait, so a missing one throws then and not at the
  // call.
  co_await Seconds(delayTime);
  Data().Me.AttackSettings.CanShoot = true;
}
void UnitBehavior::OnDamage(float, const Attacker& attacker) {
  // A hit sends an unoccupied unit to where the attacker is at that moment, without making him its
  // enemy. A unit that is afraid or already has an enemy ignores the hit.
  const bool isBusy = Data().Enemy.Exist() || Fear();
  if (!isBusy && attacker.transform && attacker.transform->Get<IDestructible>())
    MoveTo(attacker.transform->Position());
}

// --- orders ---

void UnitBehavior::AttackTarget(SceneObject* target) {
  // Comes before the check for fear, so that null clears the target even of a frightened unit.
  if (!target) return Data().Enemy.Reset();
  if (Fear() || !target->Get<IDestructible>()) return;
  Data().Enemy.Root = target;
  Data().Me.UnitSettings.DelayAfterLoseTarget = false;
}
void UnitBehavior::MoveTo(Vec3 movePoint) {
  auto& movement = Data().Me.MovementSettings;
  // The order travels as the position of this marker object; without one there is nowhere to write
  // the destination, and the order is dropped.
  if (!movement.Target) return;
  movement.Target->SetPosition(movePoint);
  movement.IsMoveOrderRecieved = true;
}
void UnitBehavior::UseCustomWalkSpeed(float customSpeed) {
  auto& movement = Data().Me.MovementSettings;
  // Nothing in this class turns the switch off again; later calls only change the speed.
  movement.UseCustomWalkSpeed = true;
  movement.CustomWalkSpeed = customSpeed;
}
void UnitBehavior::UseCustomPatrolSpeed(float customSpeed) {
  auto& movement = Data().Me.MovementSettings;
  movement.UseCustomPatrolSpeed = true;
  movement.CustomPatrolSpeed = customSpeed;
}

bool UnitBehavior::CutSceneUnlock() const {
  // This property and those below keep no copy here, so a getter returns whatever was last written
  // to the blackboard, by this class or by other code.
  return Data().Me.UnitSettings.CutSceneUnlock;
}
void UnitBehavior::SetCutSceneUnlock(bool value) {
  Data().Me.UnitSettings.CutSceneUnlock = value;
}
bool UnitBehavior::Fear() const {
  return Data().Me.Effects.InFear;
}
void UnitBehavior::SetFear(bool value) {
  Data().Me.Effects.InFear = value;
}
bool UnitBehavior::CanPatrol() const {
  return Data().Me.MovementSettings.CanPatrol;
}
void UnitBehavior::SetCanPatrol(bool value) {
  Data().Me.MovementSettings.CanPatrol = value;
}
bool UnitBehavior::CanMove() const {
  return Data().Me.MovementSettings.CanMove;
}
void UnitBehavior::SetCanMove(bool value) {
  Data().Me.MovementSettings.CanMove = value;
}
