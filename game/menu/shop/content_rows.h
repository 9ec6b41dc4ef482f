// The rows of a list of tiles, from top to bottom. They scroll sideways together.
#pragma once

#include "engine/ui/scroll_view.h"
#include "game/framework/core/ui_controller.h"

class ContentRows : public UIView {
 public:
  std::vector<Ref<SceneObject>> Rows;

 protected:
  // Each visit begins at the start of the list.
  void WhenEnabled() override { Get<ScrollView>()->SetHorizontalPosition(0); }
};
