// A bar with a handle that covers a share of it. The game uses it to show progress.
#pragma once

#include "engine/ui/image.h"

class ScrollBar : public Widget {
 public:
  ScrollBar();

  bool interactable = true;
  Ref<SceneObject> handle;  // has an image; can be replaced or removed

  float Size() const { return size_; }
  void SetSize(float share);  // 0 to 1; also visible while the bar is disabled

 private:
  float size_ = 1;
};
