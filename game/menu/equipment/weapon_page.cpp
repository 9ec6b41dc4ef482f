/*
 * Fills the equipment list with a character's melee or primary weapons, as `type` says, and
 * handles choosing and previewing them. PutOn writes the chosen gun into the current loadout and
 * saves it, OnChosen may offer skins for it, and Preview replaces the model on show.
 */
#include "game/menu/equipment/weapon_page.h"

#include "engine/scene/template.h"
#include "game/account/analytics/analytics_manager.h"
#include "game/account/own.h"
#include "game/match/weapons/weapon_factory.h"
#include "game/menu/equipment/gun_preview.h"
#include "game/menu/paying/promo_iap_manager.h"
#include "game/menu/upgrades/blueprints_panel.h"

void EquipmentWeaponController::_OnEnable() {
  AnalyticsManager::Instance()->TrackWeaponItemMenu();
  EquipmentListController::_OnEnable();
}

std::vector<std::shared_ptr<GunInitSettings>> EquipmentWeaponController::ItemsOf(
    const CustomizationCharacter& character) const {
  std::vector<ItemPtr> guns;
  for (const auto& entry : (type == Type::Melee ? character.Melee : character.PrimaryWeapon).Items) {
    const auto gun = FindItem<GunInitSettings>(entry.GunID);
    // Guns that the catalogue doesn't know or marks as not visible are left out; the rest keep the
    // character's order.
    if (gun && gun->Visible) guns.push_back(gun);
  }
  return guns;
}

std::shared_ptr<GunInitSettings> EquipmentWeaponController::InUse() const {
  const auto loadout = Own::Loadout();
  if (!loadout) return nullptr;
  return FindItem<GunInitSettings>(type == Type::Melee ? loadout->Melee : loadout->PrimaryWeaponID);
}

void EquipmentWeaponController::PutOn(const Item& gun, bool isRemembered) {
  auto& backend = *PlayFabManager::Instance();
  auto& loadout = *backend.CurrentLoadout();
  // References into the profile's loadout, so the assignments below already change what is saved
  // as Loadouts.
  int& held = type == Type::Melee ? loadout.Melee : loadout.PrimaryWeaponID;
  int& previous = type == Type::Melee ? loadout.PreviosMelee : loadout.PreviosPrimaryWeaponID;
  // Has to precede the next assignment: with 4 held and 9 chosen, `previous` becomes 4 and `held`
  // 9. The other way round, both would be 9.
  if (isRemembered) previous = held;
  held = gun.GunID;
  backend.SetUserData("Loadouts", JsonText(backend.PlayerSettings()->Loadouts), true);
}

// Offers skins for a weapon. If the weapon had to be built, this happens only once: here, or for the third
// universe right after building it.
void EquipmentWeaponController::OnChosen(const Item& gun) {
  constexpr int kOfferedWhenBuilt = 2;
  // A gun that needs blueprints is offered skins here only if it was the last one assembled and
  // CurrentLoadout isn't 2. A gun that needs none gets the offer in any universe.
  const bool isJustBuilt = infoPanel->infoBlueprints->LastAssembled == gun.GunID &&
                           Own::Profile()->CurrentLoadout != kOfferedWhenBuilt;
  if (gun.BlueprintsNeeded == 0 || isJustBuilt) PromoIapManager::Instance()->ShowBannerSkinWeapon(gun.GunID);
}

// --- the weapon itself ---

void EquipmentWeaponController::Preview(const Tile& tile) {
  // Comes before the model is looked up, so a gun without a model leaves the preview empty instead
  // of showing the one before.
  RemovePreview();
  const int id = tile.DataItem()->GunID;
  const auto model = WeaponFactory::GetPreviewGun(id);
  if (!model) return;
  SceneObject& gun = Instantiate(*model, &dragWeaponPreview->Owner());
  dragWeaponPreview->SetPreview(&gun);
  if (auto* preview = gun.Get<GunPreview>()) preview->UpdateView(id);
}

void EquipmentWeaponController::RemovePreview() {
  // The preview lets go of its model before that is destroyed. Hiding the old guns keeps them from
  // showing together with the new one for the rest of the frame.
  dragWeaponPreview->SetPreview(nullptr);
  for (SceneObject* gun : dragWeaponPreview->Owner().Children()) {
    gun->SetActive(false);  // Destroy only takes effect at the end of the frame
    Destroy(gun);
  }
}
