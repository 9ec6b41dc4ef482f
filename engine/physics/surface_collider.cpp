/*
 * Adds a non-owning surface pointer, position and positive scale to the shape of the box.
 */
#include "engine/physics/surface_collider.h"

#include "engine/physics/shape.h"

WorldShape SurfaceCollider::Shape() const {
  WorldShape shape = BoxCollider::Shape();
  shape.surface = surface.get();
  shape.surfaceAt = Owner().Position();
  shape.surfaceScale = glm::abs(Owner().WorldScale());
  return shape;
}
