// Runs all routines, in the order they were started.
#pragma once

#include "engine/time/routine.h"

class Component;
class SceneObject;

class RoutineRunner {
 public:
  static RoutineHandle Start(Component& owner, Routine routine);  // runs it up to its first wait
  static void Stop(const RoutineHandle& handle);
  static void StopAllOf(const Component& owner);
  static void StopHiddenBelow(const SceneObject& top);
  static void StopOrphans();  // call it before freeing the memory of destroyed objects
  static bool Runs(const RoutineHandle& handle);
  static std::size_t Count() { return All().size(); }

  static void RunFrame();
  static void RunFrameEnd();  // for routines that wait for FrameEnd

 private:
  struct Running;
  static std::vector<std::unique_ptr<Running>>& All();
  static Running* Find(const RoutineHandle& handle);
  static void Step(Running& running);
  static bool IsReady(const Running& running, bool atFrameEnd);
  static void StepIfReady(Running& running, bool atFrameEnd);
  static void EndFinished(Running& running);
  static void StopWhereObjectEnded(Running& running);
  static void End(Running& running);
};
