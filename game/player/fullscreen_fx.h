// Holds the objects of the full-screen effects of a match.
#pragma once

#include "engine/scene/component.h"

class FullscreenFX : public Component {};
