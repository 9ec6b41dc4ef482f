// The armour pages: one for the chest and one for the legs. They show the armour on the player's own figure.
#include "content/menu/equipment/figure.h"
#include "content/menu/equipment/list.h"
#include "content/menu/equipment/pages.h"
#include "game/menu/equipment/armor_page.h"
#include "game/menu/loadout/loadout_hub.h"
#include "game/menu/shell/menu_hud.h"
#include "game/widgets/character_view.h"

namespace {

// Fills one of the two pages. The figure is shown from the chest down, or from the knees up.
void Fill(const Menu& menu, EquipmentArmorController& page, EquipmentArmorController::Type type) {
  const bool isChest = type == EquipmentArmorController::Type::BodyArmor;
  page.type = type;
  page.previewContainerName = isChest ? "CharacterBodyArmor" : "CharacterLegsArmor";
  page.Customization = menu.hud.customization;
  page.notices = menu.hud.notices;
  page.View()._loadOutController = menu.pages.Find<EquipmentLoadoutController>();
  const auto panel = AddArmorPanel(page.Owner());
  SceneObject& middle = AddList(page, panel, isChest ? "armor_chest" : "armor_legs");
  const Place upper{{0, 1}, {1, 1}, {0.5f, 1}, {0, 60}, {0, 1700}},
      lower{{0, 0}, {1, 0}, {0.5f, 0}, {0, -40}, {0, 1600}};
  page.characterSwipeForRotation =
      &AddCloseUp(menu, middle, page.previewContainerName, isChest ? upper : lower);
}

}

void MakeArmor(const Menu& menu, EquipmentLoadoutView& hub) {
  hub._armorController =
      &NewPage<EquipmentArmorController>(menu, "Chest", &BackgroundView::OnEquipmentShowClick);
  hub._shoesController =
      &NewPage<EquipmentArmorController>(menu, "Legs", &BackgroundView::OnEquipmentShowClick);
}

void FillArmor(const Menu& menu, EquipmentLoadoutView& hub) {
  Fill(menu, *hub._armorController, EquipmentArmorController::Type::BodyArmor);
  Fill(menu, *hub._shoesController, EquipmentArmorController::Type::LegsArmor);
}
