// A box for bodies and spheres, while rays hit the triangles that are drawn. If castsOnly is set, only rays
// hit it.
#pragma once

#include "engine/physics/colliders.h"
#include "engine/physics/surface.h"

class SurfaceCollider : public BoxCollider {
 public:
  std::shared_ptr<const Surface> surface;  // in the object's space. Set it before the collider is enabled

 private:
  WorldShape Shape() const override;
};
