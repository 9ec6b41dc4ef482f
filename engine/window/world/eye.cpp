/*
 * Turns a camera, or a bare position and rotation, into the axes, extent and matrix that project
 * the world onto the screen.
 */
#include "engine/window/world/eye.h"

Eye Eye::Of(const Camera& camera) {
  const SceneObject& owner = camera.Owner();
  return At(owner.Position(), owner.Rotation(), camera.fieldOfView, camera.Aspect(), camera.nearDistance,
            camera.farDistance);
}

Eye Eye::At(Vec3 place, Quat turn, float fieldOfView, float aspect, float nearest, float farthest) {
  Eye eye;
  eye.place = place;
  eye.forward = turn * kForward, eye.right = turn * kRight, eye.up = turn * kUp;
  // Half the angle in radians, hence 360: 90 degrees give a height of 1. The clamp keeps reach
  // above zero and finite.
  const float height = std::tan(std::clamp(fieldOfView, 0.1f, 179.0f) * kPi / 360);
  eye.reach = {height * aspect, height};

  // z increases away from the eye, as everywhere in the engine.
  const float depth = std::max(farthest - nearest, 1e-3f);
  glm::mat4 lens(0);
  lens[0][0] = 1 / eye.reach.x;
  lens[1][1] = 1 / eye.reach.y;
  // After the division by w, which is the distance z, nearest lands at -1 and farthest at 1.
  lens[2][2] = (farthest + nearest) / depth;
  lens[2][3] = 1;
  lens[3][2] = -2 * farthest * nearest / depth;
  const glm::mat4 view = glm::mat4(glm::transpose(glm::mat3(eye.right, eye.up, eye.forward)));
  eye.toScreen = lens * view * glm::translate(glm::mat4(1), -place);
  return eye;
}
