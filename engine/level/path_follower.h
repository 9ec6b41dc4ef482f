// Moves an object along a path at constant speed.
#pragma once

#include "engine/scene/scene_object.h"

class PathFollower : public Component {
 public:
  Ref<SceneObject> path;     // its children are the points
  Ref<SceneObject> carried;  // the object to move; null: the follower's own
  float speed = 0;           // share of the path per second
  float progress = 0;        // 0 to 1; stays at exactly 1 at the end unless `loop` is set
  bool loop = false;

 protected:
  void EachFrame() override;

 private:
  Vec3 At(float share) const;
};
