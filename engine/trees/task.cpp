#include "engine/trees/task.h"

#include "engine/trees/tree.h"

SceneObject& TreeTask::Object() const {
  return tree_->Owner();
}
RoutineHandle TreeTask::StartRoutine(Routine routine) {
  return tree_->StartRoutine(std::move(routine));
}
void TreeTask::StopRoutine(RoutineHandle& routine) {
  tree_->StopRoutine(routine);
}
