/*
 * Creates the equipment page and fills it in a second step. FillEquipment uses the controller that
 * MakeEquipment stores in the HUD, so it must run later.
 */
#include "content/menu/equipment_hub.h"
#include "content/menu/menu.h"
#include "game/menu/equipment/loadout_hub.h"
#include "game/menu/shell/menu_hud.h"

void MakeEquipment(const Menu& menu) {
  menu.hud._loadoutController = &NewPage<EquipmentLoadoutController>(menu, "Equipment");
}

void FillEquipment(const Menu& menu) {
  FillLoadoutHub(menu, *menu.hud._loadoutController);
}
