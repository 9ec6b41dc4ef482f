/*
 * Keeps a blacklist of placements whose products the player already owns, and maps weapons to the
 * placements that sell their skins. Loading the player's data fills promoDurableInApps and
 * blacklists what is owned by then; later purchases extend the blacklist. That table has to be
 * filled first, because it is what leads from an item to its placements.
 */
#include "game/menu/paying/placements_manager.h"

#include "engine/base/shuffle.h"
#include "game/account/character/customization.h"
#include "game/account/own.h"
#include "game/account/purchases/in_apps.h"
#include "game/account/purchases/purchase_context.h"

namespace {

constexpr const char* kLuxurySkins = "corranLuxuryWeaponSkins";
constexpr int kLuxuryGun = 5;  // index of the only "QUORL" weapon with luxury skins

std::string GetCharacterName(const std::string& characterId) {
  static const std::map<std::string, std::string> names{
      {"Character_01", "RF"}, {"Character_03", "Snx"}, {"Character_13", "Corran"}, {"Character_15", "QUORL"}};
  const auto found = names.find(characterId);
  return found == names.end() ? "" : found->second;
}

std::optional<int> IndexOfGun(const CustomizationCharacter::Weapon& weapons, int gunId) {
  const auto found = std::find_if(weapons.Items.begin(), weapons.Items.end(),
                                  [gunId](const auto& weapon) { return weapon.GunID == gunId; });
  if (found == weapons.Items.end()) return {};
  return static_cast<int>(found - weapons.Items.begin());
}

// Placements count from 1 and indexes from 0: "RF" with index 0 gives "bannerInappSkinRF1".
std::string SkinPlacement(const std::string& character, int index) {
  return Format("bannerInappSkin{0}{1}", character, index + 1);
}

// Returns an empty text if the loadout is locked, or if nothing sells skins for its weapon.
std::string SkinPlacementOf(const PlayerSettingsData::LoadoutData& loadout) {
  const auto characters = Customization::CharacterData();
  if (!loadout.Unlocked || !characters) return "";
  for (const auto& character : characters->Characters) {
    const std::string name = GetCharacterName(character->Uid);
    const auto index = IndexOfGun(character->PrimaryWeapon, loadout.PrimaryWeaponID);
    if (index && !name.empty() && name != "Corran") return SkinPlacement(name, *index);
  }
  return "";
}

// True if the item is neither used up nor expires.
bool ItemIsDurable(const std::string& itemId) {
  const CatalogItem* item = Own::Store().GetItemFromCatalog(itemId);
  // Covers two cases: an item that the catalogue doesn't have isn't durable, and one without
  // consumption rules is.
  if (!item || !item->Consumption) return item;
  const auto& [uses, period, group] = *item->Consumption;
  return !uses && !period && group.empty();
}

// Leaves out what runs out or gets used up. Otherwise, owning such an item for a while would
// blacklist offers that the player could still want.
std::vector<std::string> DurableItemsOf(const std::string& productId) {
  std::vector<std::string> items = GetAllItemsInContainer(productId);
  std::erase_if(items, [](const std::string& item) { return !ItemIsDurable(item); });
  return items;
}

}

std::vector<std::string> GetAllItemsInContainer(const std::string& id) {
  const CatalogItem* item = Own::Store().GetItemFromCatalog(id);
  if (!item) return {};
  // Goes one level deep: a bundle inside a bundle stays in the list as an id.
  if (item->Bundle) return *item->Bundle->items;
  if (item->Container) return *item->Container->items;
  return {id};
}

void PlacementsManager::WhenCreated() {
  OrvantaPurchaseContext::Instance()->OnSuccessPurchase.Add(this, &PlacementsManager::OnSuccessPurchase);
}

void PlacementsManager::OnUpdatePlayFabData() {
  // The data can load more than once. Searching again would add each product a second time, so
  // this stops once something was found.
  if (promoDurableInApps.empty()) FindDurableProducts();
}

void PlacementsManager::FindDurableProducts() {
  for (const auto& product : InApps::ALL_INAPPS()) {
    if (!product->IsPromo || product->InAppType != ProductType::NonConsumable) continue;
    PromoInAppData data{DurableItemsOf(product->ProductID), product->PromoPlacements};
    const bool isOwned = std::any_of(data.ItemsId.begin(), data.ItemsId.end(), [](const std::string& item) {
      return Own::Store().HasItemInInventoty(item);
    });
    // One owned item is enough: if a product holds two and the player has one of them, all its
    // placements are blacklisted. This must come before the next line, which moves the data away.
    if (isOwned) blackListPlacements.insert(data.PlacementsId.begin(), data.PlacementsId.end());
    if (!data.ItemsId.empty()) promoDurableInApps.push_back(std::move(data));
  }
}

void PlacementsManager::AddItemPlacementToBlackList(const std::string& itemId) {
  for (const auto& [items, placements] : promoDurableInApps) {
    if (std::find(items.begin(), items.end(), itemId) != items.end())
      blackListPlacements.insert(placements.begin(), placements.end());
  }
}

void PlacementsManager::OnSuccessPurchase(const std::string& productId) {
  const auto product = InApps::Find(productId);
  if (!product || product->InAppType != ProductType::NonConsumable) return;
  if (product->IsPromo) {
    for (const std::string& placement : product->PromoPlacements) AddPlacementToBlackList(placement);
  } else {
    // A product that isn't promotional has no placements of its own to block here, so its items
    // are used to find the promotional products that contain them too.
    for (const std::string& item : DurableItemsOf(productId)) AddItemPlacementToBlackList(item);
  }
}

// Always reads the current loadouts, because the player may have just equipped another weapon.
std::vector<std::string> PlacementsManager::PlacementsSkinsCurrentEquippedWeapons() const {
  const auto profile = Own::Profile();
  if (!profile) return {};
  const auto current = Own::Loadout();
  std::vector<std::string> placements;
  for (const auto& loadout : profile->Loadouts) {
    if (loadout != current && !Own::IsInTournament()) placements.push_back(SkinPlacementOf(*loadout));
  }
  // Shuffling comes before the current loadout is inserted, which keeps that one in front while
  // the others take turns.
  Shuffle(placements);
  if (current) placements.insert(placements.begin(), SkinPlacementOf(*current));
  // Removes the empty texts that SkinPlacementOf returns for loadouts without an offer, along with
  // blacklisted placements.
  std::erase_if(placements, [this](const std::string& placement) {
    return placement.empty() || PlacementIsBlackList(placement);
  });
  return placements;
}

std::string PlacementsManager::GunIdToPlacementId(int gunId) {
  const auto characters = Customization::CharacterData();
  if (!characters) return "";
  for (const auto& character : characters->Characters) {
    const std::string name = GetCharacterName(character->Uid);
    if (name.empty()) continue;
    if (const auto index = IndexOfGun(character->PrimaryWeapon, gunId))
      return name == "QUORL" && *index == kLuxuryGun ? kLuxurySkins : SkinPlacement(name, *index);
    // A weapon that isn't found and the first melee weapon both give 0 and are rejected; the
    // second one, with index 1, passes.
    if (name == "Corran" && IndexOfGun(character->Melee, gunId).value_or(0) > 0) return kLuxurySkins;
  }
  return "";
}
