// A camera that flies freely: A, D, W and S move along the view, E and Q up and down. Shift doubles the
// speed.
#pragma once

#include "engine/scene/component.h"

class kv_SpectatorCamera : public Component {
 public:
  int speed = 20;  // metres per second

 protected:
  void EachFrame() override;
};
