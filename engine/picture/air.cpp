/*
 * Returns one shared Air, set back to its defaults when the active scene's load number changes.
 */
#include "engine/picture/air.h"

#include "engine/scene/scenes.h"

Air& Air::Current() {
  static Air air;
  static int load = -1;
  if (const int now = Scenes::Active().load; now != load) air = {}, load = now;
  return air;
}
