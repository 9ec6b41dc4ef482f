// Changes the scenes at the end of a frame.
#pragma once

#include "engine/scene/scenes.h"

class SceneLoader {
 public:
  struct Scene;
  static std::vector<Scene>& All();
  static int IndexOf(std::string_view name);  // -1 for an unknown one
  static HeldLoad Ask(int index, bool allowed);
  static const SceneInfo& Active() { return active_; }
  static void ChangeIfDue();

 private:
  inline static std::shared_ptr<HeldLoad::State> due_;  // the last one asked for
  inline static SceneInfo active_;
};
