// Colliders that move much and are seldom met, as a figure's many hit boxes. Those below this object are
// looked at only when something comes near it. It must be there before them, and none may be a trigger.
#pragma once

#include "engine/scene/component.h"

class ColliderGroup : public Component {
 public:
  float reach = 4;  // metres at the object's own size: none that code moves ever lies further from it
};
