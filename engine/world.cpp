#include "engine/world.h"

#include "engine/physics/physics.h"

void StartWorld() {
  StartPhysics();
}
