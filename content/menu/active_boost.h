#pragma once

#include "engine/ui/widgets.h"
#include "services/backend/records/item_settings.h"

class MenuHUDView;

// Adds a button that shows whether a boost of this kind (Exp or Dmg) is active. It opens the page that sells
// them.
void AddActiveBoost(SceneObject& parent, const Place& place, BoostTypes kind, MenuHUDView& menu);
