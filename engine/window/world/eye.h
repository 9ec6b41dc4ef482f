// The point of view from which a picture is drawn.
#pragma once

#include <glm/gtc/matrix_transform.hpp>

#include "engine/picture/camera.h"

struct Eye {
  Vec3 place{0}, forward{kForward}, right{kRight}, up{kUp};
  Vec2 reach{1};  // half the width and height of the picture, at a distance of one metre
  glm::mat4 toScreen{1};

  static Eye Of(const Camera& camera);
  static Eye At(Vec3 place, Quat turn, float fieldOfView, float aspect, float nearest, float farthest);
};
