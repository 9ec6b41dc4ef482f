// The options of looking around and aiming.
#pragma once

#include "engine/scene/component.h"

class OptionsControlsController : public Component {};
