// The match's on-screen controls as the player's settings want them.
#pragma once

#include "engine/scene/component.h"

class PlayerControlsController : public Component {};
