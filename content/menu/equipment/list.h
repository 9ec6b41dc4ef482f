// The common parts of the weapons and armour pages: the list, the page's own buttons, and the hints above the
// preview.
#pragma once

#include "content/menu/equipment/panels.h"
#include "game/menu/equipment/equipment_list.h"

// Builds a row for the equipment lists.
void BuildRow(SceneObject& tile, EquipmentItem& item);

// Adds the page's header, list and buttons. Returns the area between list and panel, for the preview.
template <class Gear, class Info>
SceneObject& AddList(EquipmentListController<Gear>& page, const ItemPanel<Info>& panel,
                     const std::string& partKey);
