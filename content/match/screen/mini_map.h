// The mini map in the top left corner.
#pragma once

#include "engine/ui/place.h"

class kv_MiniMap;

kv_MiniMap& AddMiniMap(SceneObject& panel, const Place& place);
