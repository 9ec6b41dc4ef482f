/*
 * Checks which gear the player has built and keeps a loadout's armour in step with its look, a
 * serialized set of active items. MatchLook() unpacks the look, runs each worn piece through
 * PutOn() and packs it again if the items differ. GiveBack() exchanges an item for the previous
 * one after checking IsOwn() and the character's lists, and for armour it then calls MatchLook().
 */
#include "game/account/character/worn_gear.h"

#include "game/account/catalogue/find_item.h"
#include "game/account/character/customization.h"

namespace {

using WornGear::Loadout;

template <class Item>
bool IsBuilt(const std::shared_ptr<Item>& item, const std::shared_ptr<BaseItemState>& state) {
  // A null item counts as built, as does one that needs no blueprints, even without a stored
  // state.
  return !item || item->BlueprintsNeeded <= 0 || (state && state->Assembled);
}

std::shared_ptr<CustomizationCharacter> CharacterOf(const Loadout& loadout) {
  const auto look = Customization::DeserializeSet(loadout.CustomizationSet);
  return look ? Customization::CharacterOf(*look) : nullptr;
}

bool CanHold(const CustomizationCharacter::Weapon& weapons, int gun) {
  return std::ranges::any_of(weapons.Items, [gun](const auto& item) { return item.GunID == gun; });
}
bool CanWear(const CustomizationCharacter& character, const std::string& piece) {
  const auto has = [&](const CustomizationCharacter::BodyPart& part) {
    return std::ranges::any_of(part.Items, [&](const auto& item) { return item->Uid == piece; });
  };
  return has(character.BodyArmor) || has(character.LegsArmor);
}

}

namespace WornGear {

bool IsOwn(int gun) {
  return IsBuilt(FindItem<GunInitSettings>(gun), Own::Profile()->WeaponOf(gun));
}
bool IsOwn(const std::string& piece) {
  return IsBuilt(FindItem<BodyPartItem>(piece), Own::Profile()->Items.Get(piece));
}

std::shared_ptr<ItemState> StateOf(PlayerSettingsData& profile, const std::string& piece) {
  auto& state = profile.Items[piece];
  if (!state) state = std::make_shared<ItemState>(IsOfSlot(piece, "BodyArmor") ? "BodyArmor" : "LegsArmor");
  return state;
}

void PutOn(BaseCustomizationSet& look, const std::string& slot, const std::string& piece) {
  std::erase_if(look.ActiveItems, [&](const std::string& id) { return IsOfSlot(id, slot); });
  look.ActiveItems.push_back(piece);
  const auto profile = Own::Profile();
  // Without a profile or a stored state the skin is empty, and PutOnSkin() then just removes the
  // old one.
  const auto state = profile ? profile->Items.Get(piece) : nullptr;
  PutOnSkin(look, slot, state ? state->SkinUid : "");
}

void PutOnSkin(BaseCustomizationSet& look, const std::string& slot, const std::string& skin) {
  const char* skinSlot = slot == "BodyArmor" ? "BodySkin" : "LegsSkin";
  std::erase_if(look.ActiveItems, [&](const std::string& id) { return IsOfSlot(id, skinSlot); });
  if (!skin.empty()) look.ActiveItems.push_back(skin);
}

bool MatchLook(Loadout& loadout) {
  auto look = Customization::DeserializeSet(loadout.CustomizationSet);
  if (!look) return false;
  const std::vector<std::string> before = look->ActiveItems;
  for (const char* slot : kArmorSlots) {
    const std::string piece = loadout.ArmorSet.Get(slot);
    if (!piece.empty()) PutOn(*look, slot, piece);
  }
  // PutOn() moves pieces to the end, so a new order alone isn't a change: without skins, {body,
  // legs, hat} becomes {hat, body, legs}, and the stored text stays as it is.
  if (std::ranges::is_permutation(before, look->ActiveItems)) return false;
  loadout.CustomizationSet = JsonText(*look);
  return true;
}

bool GiveBack(Loadout& loadout, int gun) {
  const auto character = CharacterOf(loadout);
  const auto exchange = [&](int& held, int previous,
                            CustomizationCharacter::Weapon CustomizationCharacter::* of) {
    if (held != gun || previous < 0 || previous == gun || !IsOwn(previous)) return false;
    // If the look can't be read, there is no character to ask, and owning the previous gun is
    // enough.
    if (character && !CanHold((*character).*of, previous)) return false;
    held = previous;
    return true;
  };
  // The || stops at the first success, so one call exchanges at most one of the two guns.
  return exchange(loadout.PrimaryWeaponID, loadout.PreviosPrimaryWeaponID,
                  &CustomizationCharacter::PrimaryWeapon) ||
         exchange(loadout.Melee, loadout.PreviosMelee, &CustomizationCharacter::Melee);
}

bool GiveBack(Loadout& loadout, const std::string& piece) {
  const auto character = CharacterOf(loadout);
  for (const char* slot : kArmorSlots) {
    const std::string previous = loadout.PreviosArmorSet.Get(slot);
    if (loadout.ArmorSet.Get(slot) != piece || previous.empty() || previous == piece || !IsOwn(previous))
      continue;
    if (character && !CanWear(*character, previous)) continue;
    loadout.ArmorSet.Set(slot, previous);
    MatchLook(loadout);
    return true;
  }
  return false;
}

}
