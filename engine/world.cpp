#include "engine/world.h"

#include "engine/animation/animation.h"
#include "engine/navigation/nav_agent.h"
#include "engine/physics/physics.h"
#include "engine/picture/picture.h"
#include "engine/sound/sound.h"

void StartWorld() {
  StartPhysics();
  StartNavigation();
  StartAnimation();
  StartPicture();
  StartSound();
}
