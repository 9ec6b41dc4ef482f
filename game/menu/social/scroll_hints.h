// Two arrows beside a list that tell that it goes on above, or below, and lead there.
#pragma once

#include "engine/scene/scene_object.h"

class ScrollView;

class ScrollHints : public Component {
 public:
  Ref<ScrollView> scrollRect;
  Ref<SceneObject> upArrow, downArrow;

  void OnScrollChanged();
  void Turn(int pages);  // upwards, or down when negative

 protected:
  void WhenEnabled() override;
};
