// Tasks that decide in which order the other tasks of a behaviour tree run.
#pragma once

#include "engine/base/fields.h"
#include "engine/trees/task.h"

// A task with children. It decides which child runs next. The tree keeps track of what is running.
class ParentTask : public TreeTask {
 public:
  std::vector<std::unique_ptr<TreeTask>> children;

  struct Step {
    TreeTask* child = nullptr;                // the next child to start; null: use `result`
    TaskResult result = TaskResult::Failure;  // the task's own result; Running: continue in the next tick
  };
  virtual Step First();                                             // called when the tree reaches the task
  virtual Step After(const TreeTask& child, TaskResult) const = 0;  // called when a child has finished
  virtual bool TakesOneChild() const { return true; }
};

// Runs its children in order until one fails.
class Sequence : public ParentTask {
 public:
  Step First() override;
  Step After(const TreeTask& child, TaskResult result) const override;
  bool TakesOneChild() const override { return false; }
};

// Runs its children in order until one succeeds.
class Selector : public ParentTask {
 public:
  Step First() override;
  Step After(const TreeTask& child, TaskResult result) const override;
  bool TakesOneChild() const override { return false; }
};

// Runs its child again and again, at most once per tick.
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

// Ends its child with success if it is still running after this time.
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
