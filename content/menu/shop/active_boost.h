#pragma once

#include "engine/ui/widgets.h"
#include "services/backend/records/item_settings.h"

class MenuHUDView;

// A button that tells whether a boost of this kind (Exp or Dmg) runs, and leads to where they are sold.
void AddActiveBoost(SceneObject& parent, const Place& place, BoostTypes kind, MenuHUDView& menu);
