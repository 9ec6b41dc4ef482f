// A step of a behaviour tree. The game derives its own from Action and Condition.
#pragma once

#include "engine/scene/scene_object.h"

class Tree;

enum class TaskResult { Failure, Success, Running };

class TreeTask {
 public:
  TreeTask() = default;
  TreeTask(const TreeTask&) = delete;
  TreeTask& operator=(const TreeTask&) = delete;
  virtual ~TreeTask() = default;

 protected:
  virtual void WhenSetUp() {}    // once, before the tree starts for the first time
  virtual void WhenStarted() {}  // each time the tree reaches the task
  // Called in each tick while the task runs, including the first.
  virtual TaskResult EachTick() { return TaskResult::Success; }
  // Called in each tick while the task runs. If it returns true, everything below the task ends with success.
  virtual bool IsOver() const { return false; }
  SceneObject& Object() const;                  // the object with the tree
  RoutineHandle StartRoutine(Routine routine);  // stops when the tree does
  void StopRoutine(RoutineHandle& routine);     // clears the handle

 private:
  friend class Tree;
  Tree* tree_ = nullptr;  // the tree that owns the task
};

class Action : public TreeTask {};
class Condition : public TreeTask {};
