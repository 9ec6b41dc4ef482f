/*
 * Turns selectType and the tree's variables into a position and moves a marker there.
 * WhenStarted() makes the whole choice once per start and keeps the outcome in
 * pointPositionChanged, which EachTick() then reports. After a failure, the marker and the result
 * variables stay as they were. Several kinds of place fall back to PatrolPoint() when their
 * variables are empty.
 */
#include "game/match/ai/tasks/select_point_to_move.h"

#include "engine/base/log.h"
#include "engine/base/random.h"
#include "engine/physics/casts.h"
#include "engine/physics/character_mover.h"
#include "engine/scene/find.h"
#include "game/match/ai/cover_system.h"
#include "game/match/bots/patrol_path.h"

namespace {

constexpr float kReached = 0.26f;  // metres
constexpr float kStepBack = 2;     // metres, like the other lengths here
constexpr float kFromTarget = 1;
constexpr float kAside = 30;  // degrees, to either side
// The ray starts 20 metres above a place and is 40 long, so it finds ground up to 20 metres above
// or below.
constexpr float kDropFrom = 20, kDrop = 40;
constexpr LayerMask kGround = 1 << 11, kRefused = 1 << 12;  // the layers ChasePoints and NoChasePoints

}

void SelectPointToMove::WhenSetUp() {
  // A marker supplied by the tree is kept.
  if (PointToMove->IsEmpty()) PointToMove->Value() = &Create("~pointToMove");
}

void SelectPointToMove::WhenStarted() {
  // Tests whether a value is stored, not whether it is true. A stored false also stays, whatever
  // advancedMovement becomes later.
  if (!shootingPlaceFollows_) shootingPlaceFollows_ = advancedMovement->Value();
  const std::optional<Vec3> place = Place();
  pointPositionChanged = place && PointToMove->Value() ? TaskResult::Success : TaskResult::Failure;
  if (pointPositionChanged == TaskResult::Failure) return;
  // For places that don't move, the carrier is null, which also frees the marker from a target it
  // followed earlier.
  PointToMove->Value()->SetParent(Carrier());
  PointToMove->Value()->SetPosition(*place);
  targetReachedDistance->Value() = kReached;
  moveTargetType->Value() = selectType;
}

// Empty if the necessary variables aren't set.
std::optional<Vec3> SelectPointToMove::Place() const {
  // Keeps a missing object apart from one that stands at the origin.
  const auto of = [](const SharedTransform& variable) {
    return variable.IsEmpty() ? std::nullopt : std::optional(variable.Value()->Position());
  };
  switch (selectType) {
    case SelectMoveTargetType::Point:
      return of(*point);
    case SelectMoveTargetType::Position:
      return position->Value();
    case SelectMoveTargetType::PatrolPoint:
      // Fails without a path, whereas RetreatPoint then stays at the marker.
      return pathHolder->IsEmpty() ? std::nullopt : std::optional(PatrolPoint());
    case SelectMoveTargetType::RetreatPoint:
      return PatrolPoint();
    case SelectMoveTargetType::MeleeAttackPoint:
      return of(*attackTargetRoot);
    case SelectMoveTargetType::RangeAttackPoint:
      return RangeAttackPoint();
    case SelectMoveTargetType::StepBackPoint:
      return StepBackPoint();
    case SelectMoveTargetType::ObstacleAvoid:
      return Vec3(0);
    case SelectMoveTargetType::FearPoint:
    case SelectMoveTargetType::None:
      return {};
  }
  return {};
}

SceneObject* SelectPointToMove::Carrier() const {
  // WhenStarted() has filled shootingPlaceFollows_ before it calls this.
  const bool follows = selectType == SelectMoveTargetType::MeleeAttackPoint ||
                       (selectType == SelectMoveTargetType::RangeAttackPoint && *shootingPlaceFollows_);
  return follows ? attackTargetRoot->Value().Get() : nullptr;
}

// Without a route, keeps the marker's position.
Vec3 SelectPointToMove::PatrolPoint() const {
  const SceneObject* next = pathHolder->IsEmpty() ? nullptr : pathHolder->Value()->GetNextPathPoint();
  return next ? next->Position() : PointToMove->Value()->Position();
}

Vec3 SelectPointToMove::StepBackPoint() const {
  if (attackTarget->IsEmpty() || unitController->IsEmpty()) return PatrolPoint();
  const SceneObject& unit = unitController->Value()->Owner();
  // A unit at (0, 0, 5) that looks along (0, 0, 1) gets (0, 0, 3).
  return unit.Position() - unit.Forward() * kStepBack;
}

// A place next to the target, on the side of the unit.
Vec3 SelectPointToMove::RangeAttackPoint() const {
  if (attackTargetRoot->IsEmpty() || unitController->IsEmpty()) return PatrolPoint();
  const Vec3 unit = unitController->Value()->Owner().Position();
  const Vec3 target = attackTargetRoot->Value()->Position();
  const float side = Random::Shared().Below(0, 2) == 0 ? -kAside : kAside;
  // The direction from the target to the unit, without their difference in height, turned to one
  // side. If the unit is at 90 degrees, the place is 1 metre from the target at 60 or 120.
  const float heading = SignedAngle(kForward, ProjectOnPlane(unit - target, kUp), kUp) + side;
  const Vec3 place = target + AngleAxis(heading, kUp) * kForward * kFromTarget;

  const auto drop = [&](LayerMask layers) {
    CastFilter only;
    only.layers = layers;
    return Physics::Ray(place + kUp * kDropFrom, -kUp, kDrop, only);
  };
  if (drop(kRefused)) {
    Log::Write("war system failed, point is null");
    return place;
  }
  const auto ground = drop(kGround);
  // The hit supplies the height of the ground. Without any ground there, the unit's own position
  // is the destination.
  return ground ? ground->point : unit;
}
