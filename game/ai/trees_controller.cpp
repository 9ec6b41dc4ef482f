/*
 * Hands out nothing: the getters for trees, patrol path and wall point return null, and the other
 * methods here do nothing, so callers must cope with null.
 */
#include "game/ai/trees_controller.h"

#include "engine/trees/tree.h"

Tree* TreesController::GetBehaviorTree() {
  return nullptr;
}
Tree* TreesController::GetMorkinBehaviorTree() {
  return nullptr;
}
Tree* TreesController::GetBossBehaviorTree(MorkinType) {
  return nullptr;
}
void TreesController::ReleaseBehaviorTree(Tree*) {}
void TreesController::DisableAllTrees() {}
::PatrolPath* TreesController::PatrolPath() {
  return nullptr;
}
::WallPoint* TreesController::WallPoint() {
  return nullptr;
}
void TreesController::WhenStarted() {}
