// A panel with look speed and aim assists. Shared by the menu's options and the settings during a match.
#pragma once

#include "engine/ui/place.h"

class OptionsControlsController;

OptionsControlsController& AddControlsPanel(SceneObject& page, const Place& place);
