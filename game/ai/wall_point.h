// The places of a level from which monsters may climb its walls.
#pragma once

#include "engine/scene/scene_object.h"

class WallPoint : public Component {
 public:
  std::vector<Ref<SceneObject>> _points;  // set in the level

  const std::vector<Ref<SceneObject>>& Points() const { return _points; }
  SceneObject* GetNearestPoint(Vec3 from) const;  // or none
};
