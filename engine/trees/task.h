// One step of a behaviour tree: the game derives its own from Action and Condition.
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
  virtual void WhenSetUp() {}    // once in the tree's life, before the first start
  virtual void WhenStarted() {}  // each time the tree comes to the task
  virtual TaskResult EachTick() { return TaskResult::Success; }  // from the tick in which it was started
  // Asked in each tick while it runs; yes ends what runs below it with success.
  virtual bool IsOver() const { return false; }
  SceneObject& Object() const;                  // the one that carries the tree
  RoutineHandle StartRoutine(Routine routine);  // on the tree's component; ends when the tree stops
  void StopRoutine(RoutineHandle& routine);     // clears the handle

 private:
  friend class Tree;
  Tree* tree_ = nullptr;  // which owns the task
};

class Action : public TreeTask {};
class Condition : public TreeTask {};
