// The physics of the world. Its step runs in Phase::Physics: bodies move, then triggers and touches are told.
#pragma once

#include "engine/physics/colliders.h"

void StartPhysics();  // called by StartWorld()

namespace Physics {

Vec3 Gravity();  // (0, -9.81, 0)

}
