// Destroys its object after some seconds. For templates such as debris and effects.
#pragma once

#include "engine/scene/component.h"
#include "engine/scene/find.h"

class DestroyAfter : public Component {
 public:
  float destroyAfter = 0;  // seconds after its start

 protected:
  void WhenStarted() override { Destroy(&Owner(), destroyAfter); }
};
