// How fast one looks around, and which aids there are: a panel of its own, for the menu and for the match.
#pragma once

#include "engine/ui/place.h"

class OptionsControlsController;

OptionsControlsController& AddControlsPanel(SceneObject& page, const Place& place);
