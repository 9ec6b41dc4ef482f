// The player's rifles, and his blades: what each can do, and what he takes along.
#pragma once

#include "game/menu/shell/menu_page.h"

class EquipmentWeaponView : public MenuPageView {};

class EquipmentWeaponController : public UIController<EquipmentWeaponView> {};
