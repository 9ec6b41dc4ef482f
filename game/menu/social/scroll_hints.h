// Two arrows beside a list, which show that it continues above or below. Pressing them scrolls there.
#pragma once

#include "engine/scene/scene_object.h"

class ScrollView;

class ScrollHints : public Component {
 public:
  Ref<ScrollView> scrollRect;
  Ref<SceneObject> upArrow, downArrow;

  void OnScrollChanged();
  void Turn(int pages);  // scrolls up, or down if negative

 protected:
  void WhenEnabled() override;
};
