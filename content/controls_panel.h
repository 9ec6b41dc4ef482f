// Look speed and aiming aids: the same panel for the menu's options and for the settings over a match.
#pragma once

#include "engine/ui/place.h"

class OptionsControlsController;

OptionsControlsController& AddControlsPanel(SceneObject& page, const Place& place);
