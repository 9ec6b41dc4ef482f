// What the pages of weapons and of armour have alike: the list, the page's own buttons, and the hints above
// the thing itself.
#pragma once

#include "content/menu/equipment/panels.h"
#include "game/menu/equipment/equipment_list.h"

// A row of any equipment list.
void BuildRow(SceneObject& tile, EquipmentItem& item);

// The page's bar, list and buttons. Returns the middle, between list and panel, for the thing itself.
template <class Gear, class Info>
SceneObject& AddList(EquipmentListController<Gear>& page, const ItemPanel<Info>& panel,
                     const std::string& partKey);
