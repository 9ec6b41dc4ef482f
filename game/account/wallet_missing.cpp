// Blueprints and skins that the player still needs for unlocked items.
#include "engine/base/shuffle.h"
#include "game/account/own.h"
#include "game/account/wallet.h"

namespace {

using Ids = Wallet::Ids;

// Guns that lack only one skin don't appear in crates. Armour does.
constexpr std::size_t kFewestGunSkins = 2, kFewestArmorSkins = 1;

// Until the profile has loaded, everything counts as locked. An item for level 5 is unlocked at
// level 5 itself.
bool IsUnlocked(const Wallet& wallet, int levelToUnlock) {
  const auto* progress = wallet.Progress();
  return progress && progress->CurrentLevel >= levelToUnlock;
}

// Items that need 0 blueprints are ruled out here, so they are never reported as lacking any.
// Works for guns and body parts, because both have these two fields.
template <class Item>
bool HasBlueprints(const Wallet& wallet, const Item& item) {
  return IsUnlocked(wallet, item.LevelToUnlock) && item.BlueprintsNeeded >= 1;
}

Ids Shuffled(Ids ids) {
  Shuffle(ids);
  return ids;
}

// Unlocked items that have a state in the player's profile, but not all blueprints yet.
template <class Items, class States>
Ids LackingBlueprints(const Wallet& wallet, const Items& items, const States& states) {
  Ids ids;
  for (const auto& [id, item] : items) {
    // An item with 3 of 5 blueprints is listed, one with 5 of 5 isn't. One without a state is
    // skipped, whereas GetActualBlueprintId counts a gun without a state as having 0.
    const auto state = states.Get(id);
    if (HasBlueprints(wallet, *item) && state && state->Blueprints < item->BlueprintsNeeded)
      ids.push_back(id);
  }
  return Shuffled(std::move(ids));
}

// Only reads, unlike MakeState: an item without a state gives null and the profile stays
// unchanged.
std::shared_ptr<ItemState> StateOf(const Wallet& wallet, const std::string& itemId) {
  const auto* items = wallet.Items();
  return items ? items->Get(itemId) : nullptr;
}

// Armour without a state gets an empty one, which is added to the profile.
ItemState& MakeState(const Wallet& wallet, const std::string& itemId) {
  // Items() isn't checked, so the profile must have loaded. Both callers make sure of that by
  // testing first whether the part is unlocked, which is false without a profile.
  auto& state = (*wallet.Items())[itemId];
  if (!state) state = std::make_shared<ItemState>();
  return *state;
}

// Keeps the order of `skins`. An inventory item only counts as the skin if its class is "Skin",
// too, so another kind of item with the same ID doesn't hide a missing skin.
Ids MissingSkins(const Ids& skins) {
  Ids missing;
  const auto& inventory = Own::Store().UserInventory();
  for (const std::string& skin : skins) {
    const bool isOwned = std::any_of(inventory.begin(), inventory.end(), [&](const InventoryItem& item) {
      return item.ItemClass == "Skin" && item.ItemId == skin;
    });
    // The service refuses crates with skins that aren't in the catalogue.
    if (!isOwned && Own::Store().HasItemInCatalog(skin)) missing.push_back(skin);
  }
  return missing;
}

}

// Guns come before armour, so armour is only returned when no unlocked gun lacks blueprints. On
// the way, unlocked armour that needs blueprints may get a state in the profile, so this isn't a
// pure query.
std::string Wallet::GetActualBlueprintId() {
  const auto weapons = Weapons();
  for (const auto& [itemId, gun] : GunData()) {
    const auto state = weapons.Get(itemId);
    // A gun without a state has 0 blueprints, so it is returned if it is unlocked and needs at
    // least one.
    if (HasBlueprints(*this, *gun) && (state ? state->Blueprints : 0) < gun->BlueprintsNeeded) return itemId;
  }
  for (const auto& [uid, part] : BodyPartItems()) {
    if (HasBlueprints(*this, *part) && MakeState(*this, uid).Blueprints < part->BlueprintsNeeded) return uid;
  }
  return "";
}

Ids Wallet::GetActualWeaponBlueprintIds() {
  return LackingBlueprints(*this, GunData(), Weapons());
}

Ids Wallet::GetActualBodyPartBlueprintIds() {
  const auto* states = Items();
  // Armour is only listed once it has a state. GetActualBlueprintId and GetActualBodyPartSkinIds
  // add missing ones.
  return states ? LackingBlueprints(*this, BodyPartItems(), *states) : Ids();
}

Ids Wallet::GetActualBlueprintIds() {
  Ids ids = GetActualWeaponBlueprintIds();
  const Ids armour = GetActualBodyPartBlueprintIds();
  ids.insert(ids.end(), armour.begin(), armour.end());
  // Both lists are already in random order, but without this all guns would come before all
  // armour.
  return Shuffled(std::move(ids));
}

// Needs both the catalogue's entry and the player's state, and tries guns first. With 3 of 10
// blueprints the result is {3, 10}. The level isn't checked, so locked items give a result, too.
std::optional<std::array<int, 2>> Wallet::GetBlueprintCountById(const std::string& BlueprintID) {
  const auto gun = GunData().Get(BlueprintID);
  const auto weapon = Weapons().Get(BlueprintID);
  if (gun && weapon) return std::array{weapon->Blueprints, gun->BlueprintsNeeded};
  const auto part = BodyPartItems().Get(BlueprintID);
  const auto state = StateOf(*this, BlueprintID);
  if (part && state) return std::array{state->Blueprints, part->BlueprintsNeeded};
  return {};
}

// Looks only at weapons. One that has no state in the profile gives false.
bool Wallet::EnoughBlueprints(const std::string& itemID) {
  const auto gun = GunData().Get(itemID);
  const auto weapon = Weapons().Get(itemID);
  return gun && weapon && weapon->Blueprints >= gun->BlueprintsNeeded;
}

// Like the method it calls, this can add states for armour to the profile.
bool Wallet::EnoughBlueprints() {
  return GetActualBlueprintId().empty();
}

// With 7 of 10 blueprints owned, a count of 5 becomes 3, and a count of 2 stays 2. If the numbers
// aren't known, the count isn't limited.
int Wallet::CapBlueprintsCount(int curCount, const std::string& itemID) {
  const auto count = GetBlueprintCountById(itemID);
  if (!count) return curCount;
  const auto [owned, needed] = *count;
  return std::min(curCount, needed - owned);
}

OrderedMap<std::string, Ids> Wallet::GetActualWeaponSkinIds() {
  OrderedMap<std::string, Ids> missing;
  for (const auto& [itemId, gun] : GunData()) {
    // Only the level matters here. The player needn't have the gun in the profile.
    if (!IsUnlocked(*this, gun->LevelToUnlock)) continue;
    const Ids skins = MissingSkins(gun->Skins);
    if (skins.size() >= kFewestGunSkins) missing.Set(itemId, skins);
  }
  return missing;
}

OrderedMap<std::string, Ids> Wallet::GetActualBodyPartSkinIds() {
  OrderedMap<std::string, Ids> missing;
  for (const auto& [uid, part] : BodyPartItems()) {
    // Parts without skins are skipped before MakeState, so they don't get a state here.
    if (!IsUnlocked(*this, part->LevelToUnlock) || part->Skins.empty()) continue;
    // Called only to add a missing state. The result isn't needed.
    MakeState(*this, uid);
    const Ids skins = MissingSkins(part->Skins);
    if (skins.size() >= kFewestArmorSkins) missing.Set(uid, skins);
  }
  return missing;
}

// Each half keeps its own minimum of missing skins, and armour may get new states, as in the
// method above.
OrderedMap<std::string, Ids> Wallet::GetActualSkinIds() {
  auto missing = GetActualWeaponSkinIds();
  for (const auto& [itemId, skins] : GetActualBodyPartSkinIds()) missing.Set(itemId, skins);
  return missing;
}

// Has no minimum, unlike GetActualWeaponSkinIds, so a single missing skin is returned as well.
Ids Wallet::GetActualSkinIdsByWeaponId(const std::string& weaponId) {
  const auto gun = GunData().Get(weaponId);
  return gun && IsUnlocked(*this, gun->LevelToUnlock) ? MissingSkins(gun->Skins) : Ids();
}

// Searches the whole catalogue, guns first, whatever the player's level or belongings. An unknown
// skin gives "".
std::string Wallet::GetItemIdBySkinId(const std::string& SkinId) {
  const auto has = [&SkinId](const Ids& skins) {
    return std::find(skins.begin(), skins.end(), SkinId) != skins.end();
  };
  for (const auto& [itemId, gun] : GunData()) {
    if (has(gun->Skins)) return itemId;
  }
  for (const auto& [uid, part] : BodyPartItems()) {
    if (has(part->Skins)) return uid;
  }
  return "";
}

// Looks in the profile, by the number of the gun instead of the item's ID. A weapon that is there
// but not assembled gives false, and so does a missing profile.
bool Wallet::HaveWeaponById(int GunID) {
  const auto settings = PlayerSettings();
  const auto state = settings ? settings->WeaponOf(GunID) : nullptr;
  return state && state->Assembled;
}

// Asks the store instead of the profile, so the answer can differ from that of HaveWeaponById.
bool Wallet::HaveWeaponByItemId(const std::string& ItemID) {
  return Own::Store().HasItemInInventoty(ItemID);
}
