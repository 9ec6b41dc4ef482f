// The rows of a list of tiles, the upper one first. They scroll sideways together.
#pragma once

#include "game/framework/core/ui_controller.h"

class ContentRows : public UIView {
 public:
  std::vector<Ref<SceneObject>> Rows;
};
