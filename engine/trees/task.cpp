#include "engine/trees/task.h"

#include "engine/trees/tree.h"

SceneObject& TreeTask::Object() const {
  return tree_->Owner();
}
RoutineHandle TreeTask::StartRoutine(Routine routine) {
  // A task whose tree was stopped meanwhile leaves nothing behind in the pool.
  return tree_->ActiveAndEnabled() ? tree_->StartRoutine(std::move(routine)) : RoutineHandle();
}
void TreeTask::StopRoutine(RoutineHandle& routine) {
  tree_->StopRoutine(routine);
}
