// Armour for the chest, and for the legs.
#pragma once

#include "game/menu/shell/menu_page.h"

class EquipmentArmorView : public MenuPageView {};

class EquipmentArmorController : public UIController<EquipmentArmorView> {};
