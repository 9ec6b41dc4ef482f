// Moves an object along a path at an even pace.
#pragma once

#include "engine/scene/scene_object.h"

class PathFollower : public Component {
 public:
  Ref<SceneObject> path;     // its children are the points
  Ref<SceneObject> carried;  // what is moved; none: the follower's own object
  float speed = 0;           // shares of the path per second
  float progress = 0;        // 0 to 1; without loop it ends at exactly 1
  bool loop = false;

 protected:
  void EachFrame() override;

 private:
  Vec3 At(float share) const;
};
