// Keeps chosen objects of a scene alive when the scene changes. Works once per process: if the scene is
// loaded again, its new copies of these objects are left as they are.
#pragma once

#include "engine/scene/scene_object.h"

class DontDestroyController : public Component {
 public:
  std::vector<Ref<SceneObject>> dontDestroyOnLoadObjects;   // made roots of the scene and activated
  std::vector<Ref<SceneObject>> dontDestroyOnLoadObjects2;  // kept across scenes

 protected:
  void WhenCreated() override;

 private:
  inline static bool initialized = false;
};
