// The mini map in the upper left corner.
#pragma once

#include "engine/ui/place.h"

class kv_MiniMap;

kv_MiniMap& AddMiniMap(SceneObject& panel, const Place& place);
