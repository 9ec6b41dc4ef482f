// Two signs beside a list that tell that it goes on above, or below.
#pragma once

#include "engine/scene/scene_object.h"

class ScrollView;

class ScrollHints : public Component {
 public:
  Ref<ScrollView> scrollRect;
  Ref<SceneObject> upArrow, downArrow;

  void OnScrollChanged();

 protected:
  void WhenEnabled() override;
};
