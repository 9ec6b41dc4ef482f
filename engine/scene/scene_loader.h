// Changes the scene at the end of a frame, if requested.
#pragma once

#include "engine/scene/scenes.h"

class SceneLoader {
 public:
  struct Scene;
  static std::vector<Scene>& All();
  static int IndexOf(std::string_view name);  // -1 if unknown
  static HeldLoad Ask(int index, bool allowed);
  static const SceneInfo& Active() { return active_; }
  static void ChangeIfDue();

 private:
  inline static std::shared_ptr<HeldLoad::State> due_;  // the latest request
  inline static SceneInfo active_;
};
