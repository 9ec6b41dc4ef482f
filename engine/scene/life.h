// The life of scene objects and components: the one place that runs their hooks, ends them and frees them.
#pragma once

#include "engine/scene/scene_object.h"

class Life {
 public:
  using Objects = std::vector<SceneObject*>;
  static Objects& SceneRoots();
  static Objects& PersistentRoots();

  // Waking and sleeping. Each call runs the hooks that follow before it returns.
  static SceneObject& Make(std::string name, SceneObject* parent, bool asleep);
  static void WakeBuilt(SceneObject& object);  // its building function has returned
  static void Refresh(SceneObject& object);    // its own switch, its parent or its sleep has changed
  static void Refresh(Component& component);
  static void Added(Component& component);
  static void Moved(SceneObject& object);  // to another parent, or among those that stay

  // Scenes. What their building functions make sleeps until WakeScene.
  static void BuildScene(const std::function<void()>& build);
  static void WakeScene();
  static void Keep(SceneObject& root);  // across scenes
  static void EndScene();
  static void EndPersistent();

  // Hooks of all components.
  static void StartDue();
  static void EachPhysicsStep();
  static void EachFrame();
  static void AfterFrame();
  static void TellPaused(bool paused);
  static void TellQuitting();

  // Ends. Memory is kept until FreeEnded, because an ended object's own step may still be running.
  static void Destroy(SceneObject& object);
  static void Destroy(Component& component);
  static void DestroyLater(Object& object, float seconds);
  static void End(SceneObject& object);
  static void EndDue();
  static void FreeEnded();
  static bool HasEnded(SceneObject& object);  // its memory goes with this frame

 private:
  using Components = std::vector<Component*>;
  struct World;
  static World& TheWorld();

  static bool ShouldBeActive(const SceneObject& object);
  static void SetActiveBelow(SceneObject& object, bool active);
  static Components ComponentsBelow(const Objects& tops);
  static void Settle(const Objects& tops);
  static void Create(Component& component);
  static void Enable(Component& component);
  static void Disable(Component& component);
  static void EnterLists(Component& component);
  template <class Tell>
  static void TellAll(Tell tell);

  static void MarkEnding(SceneObject& object, bool parentEnds);
  static void End(Component& component);
  static bool RunEndHook(Component& component);  // false: it has run before, or never woke
  static void EndAll(Objects& roots);
  static void Bury(SceneObject& object);
  static void Bury(Component& component);
};
