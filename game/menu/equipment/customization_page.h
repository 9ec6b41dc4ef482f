// The player's character: his face, hair, beard and accessories.
#pragma once

#include "game/menu/shell/menu_page.h"

class EquipmentCustomizationView : public MenuPageView {};

class EquipmentCustomizationController : public UIController<EquipmentCustomizationView> {};
