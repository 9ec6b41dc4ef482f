// The physics of the world. Its step runs in Phase::Physics: bodies move, then triggers and touches are told.
#pragma once

#include "engine/physics/colliders.h"

void StartPhysics();  // called by StartWorld()

namespace Physics {

void Ignore(Collider& one, Collider& other);  // these two never block each other again
Vec3 Gravity();                               // (0, -9.81, 0)

}
