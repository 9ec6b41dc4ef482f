// Chooses a destination from the tree's own variables. For units without a blackboard.
#pragma once

#include "engine/base/fields.h"
#include "engine/trees/task.h"
#include "game/match/ai/tree_variables.h"

class SelectPointToMove : public Condition {
 public:
  using SelectMoveTargetType = ::SelectMoveTargetType;

  SelectMoveTargetType selectType = SelectMoveTargetType::None;
  std::shared_ptr<UnitControllerVar> unitController;
  std::shared_ptr<PathHolderVar> pathHolder;
  std::shared_ptr<CoverNodesVar> coverNodes;  // not used, but trees may contain it
  std::shared_ptr<SharedTransform> point;     // used if selectType is Point
  std::shared_ptr<SharedVector3> position;    // used if selectType is Position
  std::shared_ptr<SharedTransform> attackTarget, attackTargetRoot;
  std::shared_ptr<SharedBool> advancedMovement;  // read once: whether shooting places move with the target
  // Results: the marker, the distance in metres at which it counts as reached, and the kind of place.
  std::shared_ptr<SharedTransform> PointToMove;
  std::shared_ptr<SharedFloat> targetReachedDistance;
  std::shared_ptr<MoveTargetTypeSharedVariable> moveTargetType;
  FIELDS(SelectPointToMove, selectType, unitController, pathHolder, coverNodes, point, position, attackTarget,
         attackTargetRoot, advancedMovement, PointToMove, targetReachedDistance, moveTargetType)

 protected:
  void WhenSetUp() override;
  void WhenStarted() override;
  TaskResult EachTick() override { return pointPositionChanged; }

 private:
  std::optional<Vec3> Place() const;
  SceneObject* Carrier() const;  // the object that the marker moves with, or null
  Vec3 PatrolPoint() const;
  Vec3 StepBackPoint() const;
  Vec3 RangeAttackPoint() const;

  std::optional<bool> shootingPlaceFollows_;
  TaskResult pointPositionChanged = TaskResult::Failure;
};
