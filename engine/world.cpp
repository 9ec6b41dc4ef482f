#include "engine/world.h"

#include "engine/navigation/nav_agent.h"
#include "engine/physics/physics.h"

void StartWorld() {
  StartPhysics();
  StartNavigation();
}
