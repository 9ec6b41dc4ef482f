#include "game/menu/equipment/tried_loadout.h"

#include "game/backend/account/own.h"
#include "game/backend/catalogue/find_item.h"
#include "game/backend/character/customization.h"
#include "game/backend/character/worn_gear.h"
#include "game/menu/loadout/loadout_hub.h"

namespace {

// The figure and its gun follow the profile's current loadout. While this lives, that is another one.
class Shown {
 public:
  explicit Shown(PlayerSettingsData::LoadoutData loadout)
      : current_(Own::Loadout()), own_(std::exchange(*current_, std::move(loadout))) {}
  ~Shown() { *current_ = own_; }
  Shown(const Shown&) = delete;

 private:
  std::shared_ptr<PlayerSettingsData::LoadoutData> current_;
  PlayerSettingsData::LoadoutData own_;
};

bool IsBuilt(int gunId) {
  const auto gun = FindItem<GunInitSettings>(gunId);
  const auto state = Own::Profile()->WeaponOf(gunId);
  return gun && state && (gun->BlueprintsNeeded == 0 || state->Assembled);
}

// His own, or the first that he has built; of those that he can carry.
int Carried(const CustomizationCharacter::Weapon& weapons, int own) {
  using Item = CustomizationCharacter::Weapon::WeaponItem;
  const auto& items = weapons.Items;
  if (items.empty() || std::ranges::find(items, own, &Item::GunID) != items.end()) return own;
  const auto built = std::ranges::find_if(items, IsBuilt, &Item::GunID);
  return (built == items.end() ? items.front() : *built).GunID;
}

}

TriedLoadout::TriedLoadout(const PlayerSettingsData::LoadoutData& loadout)
    : loadout(loadout),
      look(Customization::DeserializeSet(loadout.CustomizationSet).value_or(BaseCustomizationSet())) {}

TriedLoadout::TriedLoadout(const CustomizationCharacter& character,
                           const PlayerSettingsData::LoadoutData& own)
    : loadout(own), look(character) {
  loadout.PrimaryWeaponID = Carried(character.PrimaryWeapon, own.PrimaryWeaponID);
  loadout.Melee = Carried(character.Melee, own.Melee);
  if (loadout.PrimaryWeaponID != own.PrimaryWeaponID) loadout.PreviosPrimaryWeaponID = -1;
  if (loadout.Melee != own.Melee) loadout.PreviosMelee = -1;
  loadout.PreviosArmorSet = {};
  if (!Wears(character.Uid)) look.ActiveItems.push_back(character.Uid);
  for (const auto* part : {&character.Hair, &character.Beard, &character.Accessories}) WearFirst(*part);
  for (const char* slot : WornGear::kArmorSlots) {
    const auto& pieces = (slot == WornGear::kArmorSlots[0] ? character.BodyArmor : character.LegsArmor).Items;
    if (!pieces.empty()) WearArmor(slot, pieces.front()->Uid);
  }
}

std::shared_ptr<CustomizationCharacter> TriedLoadout::Character() const {
  const auto worn = Customization::CharacterOf(look);
  const auto catalogue = Customization::CharacterData();
  return worn || !catalogue || catalogue->Characters.empty() ? worn : catalogue->Characters.front();
}

bool TriedLoadout::Wears(const std::string& uid) const {
  return std::ranges::find(look.ActiveItems, uid) != look.ActiveItems.end();
}

void TriedLoadout::Wear(const CustomizationCharacter::BodyPart& part, const std::string& uid) {
  for (const auto& item : part.Items) std::erase(look.ActiveItems, item->Uid);
  look.ActiveItems.push_back(uid);
}

void TriedLoadout::WearFirst(const CustomizationCharacter::BodyPart& part) {
  const bool wearsOne =
      std::ranges::any_of(part.Items, [this](const auto& item) { return Wears(item->Uid); });
  if (!wearsOne && !part.Items.empty()) Wear(part, part.Items.front()->Uid);
}

void TriedLoadout::WearArmor(const std::string& slot, const std::string& uid) {
  loadout.ArmorSet.Set(slot, uid);
  WornGear::PutOn(look, slot, uid);
}

void TriedLoadout::WearSkin(const std::string& slot, const std::string& skinUid) {
  WornGear::PutOnSkin(look, slot, skinUid);
}

PlayerSettingsData::LoadoutData TriedLoadout::Packed() const {
  PlayerSettingsData::LoadoutData packed = loadout;
  packed.CustomizationSet = JsonText(look);
  return packed;
}

void TriedLoadout::ShowOn(Customization& figure) const {
  if (!Own::Loadout()) return;
  const Shown shown(Packed());
  figure.Setup(figure.CurrentLoadoutSet(), true, false, false);
  EquipmentLoadoutController::TakeWeapon(figure);
}

void TriedLoadout::Store() const {
  PlayFabManager& backend = *PlayFabManager::Instance();
  const auto profile = backend.PlayerSettings();
  *backend.CurrentLoadout() = Packed();
  bool isNew = false;
  for (const auto& [slot, uid] : loadout.ArmorSet) {
    auto& state = profile->Items[uid];
    if (state) continue;
    state = std::make_shared<ItemState>(slot);
    isNew = true;
  }
  if (isNew) backend.SetUserData("Items", JsonText(profile->Items), false);
  if (!Own::IsInTournament()) Own::Store().CheckItemsInLoadouts();
  backend.SetUserData("Loadouts", JsonText(profile->Loadouts), true);
}
