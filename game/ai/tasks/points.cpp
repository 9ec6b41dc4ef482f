/*
 * Picks a unit's next destination once, as a task starts, and hands it on as the movement
 * settings' Target. Mostly that is the unit's marker object, moved by SendTo; only a patrol along
 * a route uses the route's own point instead.
 */
#include "game/ai/tasks/points.h"

#include "engine/base/random.h"
#include "engine/navigation/nav_mesh.h"
#include "engine/scene/find.h"
#include "game/ai/ai_sync.h"
#include "game/ai/patrol_path.h"

namespace {

constexpr float kFleeDistance = 30;    // metres
constexpr float kFleeReached = 0.26f;  // metres

}

SceneObject& PointTask::Marker() {
  const std::string& unit = Me().Root->name;
  // A kept marker holds only while the tree serves the same unit. For another, the lookup by name
  // comes before creating, so a unit that had a marker gets it back.
  if (tmpGO && markedUnit_ == unit) return *tmpGO;
  markedUnit_ = unit;
  tmpGO = FindByName(unit + "_Target");
  if (!tmpGO) tmpGO = &Create(unit + "_Target");
  return *tmpGO;
}

void PointTask::SendTo(Vec3 place) {
  Marker().SetPosition(place);
  Me().MovementSettings.Target = &Marker();
}

void PointTask::SendToRandomPlace(Vec3 around) {
  const float radius = Me().MovementSettings.RandomPatrolRadius;
  const auto place = NearestOnMesh(around + Random::Shared().InUnitSphere() * radius, radius, kWalkedOn);
  // Target is set even when no ground is found, so the walk still has a goal.
  SendTo(place ? place->position : Marker().Position());
}

void PointTask::TakePatrolPace() const {
  auto& movement = Me().MovementSettings;
  if (movement.UseCustomPatrolSpeed) movement.WalkSpeed = movement.CustomPatrolSpeed;
}

void GetNearPoint::WhenStarted() {
  if (Me().IsDead()) return;
  SendToRandomPlace(Object().Position());
  TakePatrolPace();
}

void GetPatrolPoint::WhenStarted() {
  auto& movement = Me().MovementSettings;
  // A Target still set means the last walk isn't over; weapon state and pace stay as they are,
  // too.
  if (movement.Target) return;
  if (movement.RandomPatrol || !movement.PatrolPath) {
    SendToRandomPlace(Me().Root->Position());
  } else {
    movement.Target = movement.PatrolPath->GetNextPoint();
  }
  Me().AISync->target = movement.Target;
  Me().AISync->WeaponState = "Reloading";
  TakePatrolPace();
}

// Flees straight away from the enemy; without one, backwards.
void FearPoint::WhenStarted() {
  const SceneObject& unit = *Me().Root;
  const bool flees = Enemy().Exist() && Enemy().Root;
  // Unit minus enemy points away from him: with the enemy at x = 0 and the unit at x = 4, the goal
  // is x = 34.
  const Vec3 away = flees ? Normalize(unit.Position() - Enemy().Root->Position()) : -unit.Forward();
  SendTo(unit.Position() + away * kFleeDistance);
  Me().MovementSettings.TargetReachedDistance = kFleeReached;
}

void RetreatPoint::WhenStarted() {
  auto& movement = Me().MovementSettings;
  SceneObject* next =
      movement.CanPatrol && movement.PatrolPath ? movement.PatrolPath->GetNextPoint() : nullptr;
  // Without a route the marker lands on the unit itself, so it stays where it is.
  SendTo(next ? next->Position() : Me().Root->Position());
  movement.TargetReachedDistance = kFleeReached;
}
