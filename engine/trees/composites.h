// The tasks that lead through a behaviour tree.
#pragma once

#include "engine/base/fields.h"
#include "engine/trees/task.h"

// A task with children. The tree asks it where to go on; the tree itself keeps what is running.
class ParentTask : public TreeTask {
 public:
  std::vector<std::unique_ptr<TreeTask>> children;

  struct Step {
    TreeTask* child = nullptr;                // to be started next, or
    TaskResult result = TaskResult::Failure;  // the task's own result; Running: it goes on in the next tick
  };
  virtual Step First();                                             // when the tree comes to it
  virtual Step After(const TreeTask& child, TaskResult) const = 0;  // when a child has finished
  virtual bool TakesOneChild() const { return true; }
};

// The children in order until one fails.
class Sequence : public ParentTask {
 public:
  Step First() override;
  Step After(const TreeTask& child, TaskResult result) const override;
  bool TakesOneChild() const override { return false; }
};

// The children in order until one succeeds.
class Selector : public ParentTask {
 public:
  Step First() override;
  Step After(const TreeTask& child, TaskResult result) const override;
  bool TakesOneChild() const override { return false; }
};

// The child for ever, once a tick at most.
class Repeat : public ParentTask {
 public:
  Step After(const TreeTask& child, TaskResult result) const override;
};

class Invert : public ParentTask {
 public:
  Step After(const TreeTask& child, TaskResult result) const override;
};

class ForceSuccess : public ParentTask {
 public:
  Step After(const TreeTask& child, TaskResult result) const override;
};

// Ends its child with success when that has run for this long.
class AtMost : public ParentTask {
 public:
  FIELDS(AtMost, seconds)
  float seconds = 0;

  Step First() override;
  Step After(const TreeTask& child, TaskResult result) const override;

 protected:
  bool IsOver() const override;

 private:
  double end_ = 0;
};
