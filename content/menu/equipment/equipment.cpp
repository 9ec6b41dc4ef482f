/*
 * Creates the equipment hub with its weapon, armour and looks pages, then fills them. Making comes
 * first for all of them, because filling follows references between pages: the armour pages look
 * up the hub's controller in menu.pages.
 */
#include "content/menu/equipment/hub.h"
#include "content/menu/equipment/pages.h"
#include "game/menu/loadout/loadout_hub.h"
#include "game/menu/shell/menu_hud.h"

void MakeEquipment(const Menu& menu) {
  EquipmentLoadoutView& hub =
      NewPage<EquipmentLoadoutController>(menu, "Equipment", &BackgroundView::OnEquipmentShowClick).View();
  MakeWeapons(menu, hub);
  MakeArmor(menu, hub);
  MakeLooks(menu, hub);
}

void FillEquipment(const Menu& menu) {
  EquipmentLoadoutController& controller = *menu.pages.Find<EquipmentLoadoutController>();
  FillLoadoutHub(menu, controller);
  FillWeapons(menu, controller.View());
  FillArmor(menu, controller.View());
  FillLooks(menu, controller.View());
}
