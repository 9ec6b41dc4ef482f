// The places where monsters may climb the walls of a level.
#pragma once

#include "engine/scene/scene_object.h"

class WallPoint : public Component {
 public:
  std::vector<Ref<SceneObject>> _points;  // set in the level

  const std::vector<Ref<SceneObject>>& Points() const { return _points; }
  SceneObject* GetNearestPoint(Vec3 from) const;  // null without any
};
