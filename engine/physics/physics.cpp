#include "engine/physics/physics.h"

void StartPhysics() {}

Vec3 Physics::Gravity() {
  return {0, -9.81f, 0};
}
