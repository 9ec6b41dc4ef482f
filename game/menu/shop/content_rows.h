// The rows of a list of tiles, from top to bottom. They scroll sideways together.
#pragma once

#include "game/framework/core/ui_controller.h"

class ContentRows : public UIView {
 public:
  std::vector<Ref<SceneObject>> Rows;
};
