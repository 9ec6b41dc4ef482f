#include "content/menu/equipment/hub.h"
#include "content/menu/equipment/pages.h"
#include "game/menu/loadout/loadout_hub.h"
#include "game/menu/shell/menu_hud.h"

void MakeEquipment(const Menu& menu) {
  menu.hud._loadoutController = &NewPage<EquipmentLoadoutController>(menu, "Equipment");
  EquipmentLoadoutView& hub = menu.hud._loadoutController->View();
  MakeWeapons(menu, hub);
  MakeArmor(menu, hub);
  MakeLooks(menu, hub);
}

void FillEquipment(const Menu& menu) {
  EquipmentLoadoutController& controller = *menu.hud._loadoutController;
  FillLoadoutHub(menu, controller);
  FillWeapons(menu, controller.View());
  FillArmor(menu, controller.View());
  FillLooks(menu, controller.View());
}
