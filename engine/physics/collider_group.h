// For colliders that move a lot but are rarely hit, such as a character's many hit boxes. Those below this
// object are only updated when something comes near it. Add this component before the colliders. None of them
// may be a trigger.
#pragma once

#include "engine/scene/component.h"

class ColliderGroup : public Component {
 public:
  float reach = 4;  // metres at scale 1; none of the colliders may ever be farther away from the object
};
