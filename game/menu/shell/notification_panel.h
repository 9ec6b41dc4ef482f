// A notice below the bar that goes by itself.
#pragma once

#include "engine/scene/scene_object.h"

class NotificationPanel : public Component {
 public:
  void ShowWarning(const std::string& key) { (void)key; }
};
