#include "engine/physics/surface_collider.h"

#include "engine/physics/shape.h"

WorldShape SurfaceCollider::Shape() const {
  const SceneObject& object = Owner();
  const Vec3 scale = glm::abs(object.WorldScale());
  return {.centre = object.ToWorld(centre),
          .axes = glm::mat3_cast(object.Rotation()),
          .half = glm::abs(*size) * 0.5f * scale,
          .surface = surface.get(),
          .surfaceAt = object.Position(),
          .surfaceScale = scale};
}
