#include "engine/trees/task.h"

#include "engine/trees/tree.h"

SceneObject& TreeTask::Object() const {
  return tree_->Owner();
}
RoutineHandle TreeTask::StartRoutine(Routine routine) {
  // The task may have stopped its tree, for example by returning its object to a pool. Don't leave a routine
  // behind.
  return tree_->ActiveAndEnabled() ? tree_->StartRoutine(std::move(routine)) : RoutineHandle();
}
void TreeTask::StopRoutine(RoutineHandle& routine) {
  tree_->StopRoutine(routine);
}
