// The scene's own part of the picture's quality.
#pragma once

#include "engine/scene/component.h"

class SceneController : public Component {
 public:
  float GlobalFarClip = 0;  // metres, for the pictures of layers 0, 1, 9 and 23; 0: each camera's own
  void CameraUpdate() {}    // tells the particle culling of another camera; the scenes have none yet

 protected:
  void WhenCreated() override;
};
