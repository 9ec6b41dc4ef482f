// Starts the physics. Its steps run in Phase::Physics: first, bodies move, then components are notified of
// triggers and touches.
#pragma once

#include "engine/physics/colliders.h"

void StartPhysics();  // called by StartWorld()

namespace Physics {

Vec3 Gravity();  // (0, -9.81, 0)

}
