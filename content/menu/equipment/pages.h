// The pages opened from the loadout page. The Make functions create them empty; the Fill functions need all
// of the menu's pages to exist.
#pragma once

#include "content/menu/menu.h"

class EquipmentLoadoutView;

void MakeWeapons(const Menu& menu, EquipmentLoadoutView& hub);
void FillWeapons(const Menu& menu, EquipmentLoadoutView& hub);
void MakeArmor(const Menu& menu, EquipmentLoadoutView& hub);
void FillArmor(const Menu& menu, EquipmentLoadoutView& hub);
void MakeLooks(const Menu& menu, EquipmentLoadoutView& hub);
void FillLooks(const Menu& menu, EquipmentLoadoutView& hub);
