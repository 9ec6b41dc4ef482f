// A box that stops players and other bodies, with a surface that stops shots: rays hit the triangles that are
// drawn. With castsOnly, nothing but rays hits it.
#pragma once

#include "engine/physics/colliders.h"
#include "engine/physics/surface.h"

class SurfaceCollider : public BoxCollider {
 public:
  std::shared_ptr<const Surface> surface;  // in the object's space. Set it before the collider is enabled

 private:
  WorldShape Shape() const override;
};
