// Manages the life of scene objects and components. Only this class runs their hooks, destroys them and frees
// their memory.
#pragma once

#include "engine/scene/scene_object.h"

class Life {
 public:
  using Objects = std::vector<SceneObject*>;
  static Objects& SceneRoots();
  static Objects& PersistentRoots();

  // Activating and deactivating. Each function runs the resulting hooks before it returns.
  static SceneObject& Make(std::string name, SceneObject* parent, bool building);
  static void ActivateBuilt(SceneObject& object);  // after its building function has returned
  static void Refresh(SceneObject& object);        // after a change to its parent or its own activity flags
  static void Refresh(Component& component);
  static void Added(Component& component);
  static void Moved(SceneObject& object);  // after it got a new parent or became persistent

  // Scenes. Objects created by a scene's building function stay inactive until ActivateScene.
  static void BuildScene(const std::function<void()>& build);
  static void ActivateScene();
  static void Keep(SceneObject& root);  // keeps it across scenes
  static void EndScene();
  static void EndPersistent();

  // Run the hooks of all components.
  static void StartDue();
  static void EachPhysicsStep();
  static void EachFrame();
  static void AfterFrame();
  static void TellPaused(bool paused);
  static void TellQuitting();

  // Destroying. The memory is kept until FreeEnded, because a destroyed object's own code may still be
  // running.
  static void Destroy(SceneObject& object);
  static void Destroy(Component& component);
  static void DestroyLater(Object& object, float seconds);
  static void End(SceneObject& object);
  static void EndDue();
  static void FreeEnded();
  static bool HasEnded(SceneObject& object);  // destroyed; its memory is freed at the end of this frame

 private:
  using Components = std::vector<Component*>;
  struct World;
  static World& TheWorld();

  static bool ShouldBeActive(const SceneObject& object);
  static void SetActiveBelow(SceneObject& object, bool active);
  static Components ComponentsBelow(const Objects& tops);
  static void RunHooksBelow(const Objects& tops);
  static void Create(Component& component);
  static void Enable(Component& component);
  static void Disable(Component& component);
  static void EnterLists(Component& component);
  template <class Tell>
  static void TellAll(Tell tell);

  static void MarkEnding(SceneObject& object, bool parentEnds);
  static void End(Component& component);
  static bool RunEndHook(Component& component);  // false if it has already run or must not run
  static void EndAll(Objects& roots);
  static void FreeLater(SceneObject& object);
  static void FreeLater(Component& component);
};
