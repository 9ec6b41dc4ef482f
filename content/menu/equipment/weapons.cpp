// The weapon pages, for guns and for blades. They show the weapon turning above a faint disc.
#include "content/menu/equipment/list.h"
#include "content/menu/equipment/pages.h"
#include "game/menu/equipment/gun_preview.h"
#include "game/menu/equipment/weapon_page.h"
#include "game/menu/loadout/loadout_hub.h"
#include "game/menu/shell/menu_hud.h"

using namespace MenuLook;

namespace {

// Both discs are centred 180 below the middle. The outer one spans 132 to 228 below it, within the
// weapon area, which reaches down to 260.
void AddDisc(SceneObject& middle) {
  Picture(middle, "Disc", {Anchor::Center, {0, -180}, {520, 96}}, "Sprites/circle",
          {0.45f, 0.62f, 0.85f, 0.14f});
  Picture(middle, "InnerDisc", {Anchor::Center, {0, -180}, {360, 60}}, "Sprites/circle",
          {0.55f, 0.75f, 1, 0.14f});
}

// Guns and blades share one controller class. The type set here tells them apart, and isMelee
// picks the title, the value rows and the statistics.
void Fill(const Menu& menu, EquipmentWeaponController& page, EquipmentWeaponController::Type type) {
  const bool isMelee = type == EquipmentWeaponController::Type::Melee;
  page.type = type;
  // Looks the page up among those already made, which is why filling can't happen while pages are
  // still being created.
  page.View()._loadOutController = menu.pages.Find<EquipmentLoadoutController>();
  const auto panel = AddWeaponPanel(page.Owner(), isMelee);
  SceneObject& middle = AddList(page, panel, isMelee ? "equipment_blades" : "equipment_weapons");
  AddDisc(middle);
  auto& area = Child<DragWeaponPreview>(middle, "Weapon");
  area.place = {{0, 0.5f}, {1, 0.5f}, {0.5f, 0.5f}, {0, 40}, {0, 600}};
  // The page and the info panel share one preview, so both act on the same turning weapon.
  page.dragWeaponPreview = panel.info.preview = &area;
  AddDeeds(middle, panel.info, isMelee);
}

}

// Stores both pages in the hub. FillWeapons dereferences these fields, so it has to run
// afterwards.
void MakeWeapons(const Menu& menu, EquipmentLoadoutView& hub) {
  hub._weaponController =
      &NewPage<EquipmentWeaponController>(menu, "Weapons", &BackgroundView::OnEquipmentShowClick);
  hub._meleeController =
      &NewPage<EquipmentWeaponController>(menu, "Blades", &BackgroundView::OnEquipmentShowClick);
}

void FillWeapons(const Menu& menu, EquipmentLoadoutView& hub) {
  Fill(menu, *hub._weaponController, EquipmentWeaponController::Type::PrimaryWeapon);
  Fill(menu, *hub._meleeController, EquipmentWeaponController::Type::Melee);
}
