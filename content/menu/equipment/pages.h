// The pages behind the loadout's: made first, bare, and filled when all pages of the menu are there.
#pragma once

#include "content/menu/menu.h"

class EquipmentLoadoutView;

void MakeWeapons(const Menu& menu, EquipmentLoadoutView& hub);
void FillWeapons(const Menu& menu, EquipmentLoadoutView& hub);
void MakeArmor(const Menu& menu, EquipmentLoadoutView& hub);
void FillArmor(const Menu& menu, EquipmentLoadoutView& hub);
void MakeLooks(const Menu& menu, EquipmentLoadoutView& hub);
void FillLooks(const Menu& menu, EquipmentLoadoutView& hub);
