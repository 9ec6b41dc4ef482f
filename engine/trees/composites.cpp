/*
 * Decides what follows when a child task ends, but leaves the running to the tree. First names the
 * child to start with. After turns a child's result into either the next child or the parent's own
 * result, which the tree passes on to the parent above.
 */
#include "engine/trees/composites.h"

#include "engine/time/time.h"

namespace {

// Returns the next child, or null.
TreeTask* Next(const std::vector<std::unique_ptr<TreeTask>>& children, const TreeTask& child) {
  const auto place = std::find_if(children.begin(), children.end(),
                                  [&](const std::unique_ptr<TreeTask>& one) { return one.get() == &child; });
  return place == children.end() || place + 1 == children.end() ? nullptr : (place + 1)->get();
}

}

ParentTask::Step ParentTask::First() {
  // Needs at least one child, so Sequence and Selector handle an empty list themselves.
  return {children.front().get()};
}

ParentTask::Step Sequence::First() {
  return children.empty() ? Step{nullptr, TaskResult::Success} : ParentTask::First();
}
ParentTask::Step Sequence::After(const TreeTask& child, TaskResult result) const {
  // After the last child, Next gives null, so its Success becomes the result of the whole
  // sequence.
  return {result == TaskResult::Success ? Next(children, child) : nullptr, result};
}

ParentTask::Step Selector::First() {
  return children.empty() ? Step{nullptr, TaskResult::Failure} : ParentTask::First();
}
ParentTask::Step Selector::After(const TreeTask& child, TaskResult result) const {
  return {result == TaskResult::Failure ? Next(children, child) : nullptr, result};
}

ParentTask::Step Repeat::After(const TreeTask&, TaskResult) const {
  // Running leaves this task last in the tree's list, so the next tick calls First again.
  return {nullptr, TaskResult::Running};
}

ParentTask::Step Invert::After(const TreeTask&, TaskResult result) const {
  return {nullptr, result == TaskResult::Success ? TaskResult::Failure : TaskResult::Success};
}

ParentTask::Step ForceSuccess::After(const TreeTask&, TaskResult) const {
  return {nullptr, TaskResult::Success};
}

ParentTask::Step AtMost::First() {
  // Set at each start, so a task that is reached again gets its full time.
  end_ = Time::Now() + seconds;
  return ParentTask::First();
}
ParentTask::Step AtMost::After(const TreeTask&, TaskResult result) const {
  return {nullptr, result};
}
bool AtMost::IsOver() const {
  return Time::Reached(end_);
}
