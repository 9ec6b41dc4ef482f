// A camera that flies freely: A, D, W and S along the view, E and Q up and down, twice as fast with shift.
#pragma once

#include "engine/scene/component.h"

class kv_SpectatorCamera : public Component {
 public:
  int speed = 20;  // metres a second

 protected:
  void EachFrame() override;
};
