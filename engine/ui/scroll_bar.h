// A bar whose handle covers a share of it; the game uses it to show progress.
#pragma once

#include "engine/ui/image.h"

class ScrollBar : public Widget {
 public:
  ScrollBar();

  bool interactable = true;
  Ref<SceneObject> handle;  // with an image; may be replaced or taken away

  float Size() const { return size_; }
  void SetSize(float share);  // 0 to 1, shown whether the bar is enabled or not

 private:
  float size_ = 1;
};
