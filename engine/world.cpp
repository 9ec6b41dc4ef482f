#include "engine/world.h"

#include "engine/animation/animation.h"
#include "engine/navigation/nav_agent.h"
#include "engine/physics/physics.h"
#include "engine/picture/picture.h"
#include "engine/pools/pool.h"
#include "engine/sound/sound.h"
#include "engine/trees/tree.h"

void StartWorld() {
  StartPhysics();
  StartPools();
  StartNavigation();
  StartTrees();  // after navigation, so that trees see where the agents have moved
  StartAnimation();
  StartPicture();
  StartSound();
}
