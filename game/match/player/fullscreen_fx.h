// Holds the objects of the full-screen effects of a match.
#pragma once

#include "engine/scene/component.h"

class FullscreenFX : public Component {
 public:
  Ref<SceneObject> WhiteFlash, Damage, Toxic, Healing, Kill;
};
