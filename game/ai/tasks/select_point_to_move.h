// Chooses a place to go to by the tree's own variables, without a blackboard: for trees of other figures.
#pragma once

#include "engine/base/fields.h"
#include "engine/trees/task.h"
#include "game/ai/tree_variables.h"

class SelectPointToMove : public Condition {
 public:
  using SelectMoveTargetType = ::SelectMoveTargetType;

  SelectMoveTargetType selectType = SelectMoveTargetType::None;
  std::shared_ptr<UnitControllerVar> unitController;
  std::shared_ptr<PathHolderVar> pathHolder;
  std::shared_ptr<CoverNodesVar> coverNodes;  // trees may name it; no kind of place needs it
  std::shared_ptr<SharedTransform> point;     // for Point
  std::shared_ptr<SharedVector3> position;    // for Position
  std::shared_ptr<SharedTransform> attackTarget, attackTargetRoot;
  std::shared_ptr<SharedBool> advancedMovement;  // at first: whether places to shoot from follow the target
  // What it gives: the marker, when it counts as reached (metres), and the kind.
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
  SceneObject* Carrier() const;  // with which the marker moves
  Vec3 PatrolPoint() const;
  Vec3 StepBackPoint() const;
  Vec3 RangeAttackPoint() const;

  std::optional<bool> shootingPlaceFollows_;
  TaskResult pointPositionChanged = TaskResult::Failure;
};
