// Keeps chosen objects of a scene alive, once in the process: when the scene is loaded again its copies stay
// as they are.
#pragma once

#include "engine/scene/scene_object.h"

class DontDestroyController : public Component {
 public:
  std::vector<Ref<SceneObject>> dontDestroyOnLoadObjects;   // become active roots
  std::vector<Ref<SceneObject>> dontDestroyOnLoadObjects2;  // are kept across scenes

 protected:
  void WhenCreated() override;

 private:
  inline static bool initialized = false;
};
