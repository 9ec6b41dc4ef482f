/*
 * Reads and changes the player's belongings in the loaded profile, asks the store for new items
 * and sends the data to the backend. The wallet has no copy of the profile: each getter fetches it
 * anew, and the setters replace a whole part of it, then call CommitAndNotify. They don't call the
 * push methods, so callers do that separately. The data of weapons and body parts comes from
 * PlayFabManager and is partly cached here. Only the ID and the stars go into the local file.
 */
#include "game/account/wallet.h"

#include "engine/storage/files.h"
#include "game/account/own.h"
#include "game/account/playfab_manager.h"
#include "game/framework/platform/io_system.h"

std::shared_ptr<PlayerSettingsData> Wallet::PlayerSettings() const {
  return Own::Profile();
}

// The pointer leads into the profile but doesn't keep it alive, so use it at once instead of
// storing it.
OrderedMap<std::string, std::shared_ptr<ItemState>>* Wallet::Items() const {
  const auto settings = PlayerSettings();
  return settings ? &settings->Items : nullptr;
}

// Without a profile the items are dropped, but CommitAndNotify runs all the same.
void Wallet::SetItems(OrderedMap<std::string, std::shared_ptr<ItemState>> items) {
  if (const auto settings = PlayerSettings()) settings->Items = std::move(items);
  CommitAndNotify();
}

std::vector<std::shared_ptr<WeaponState>>* Wallet::WeaponStates() const {
  const auto settings = PlayerSettings();
  return settings ? &settings->Weapons : nullptr;
}

void Wallet::SetWeaponStates(std::vector<std::shared_ptr<WeaponState>> states) {
  if (const auto settings = PlayerSettings()) settings->Weapons = std::move(states);
  CommitAndNotify();
}

// The map is new, but its states are those of the profile. Changing a state changes the profile,
// while adding one to the map doesn't.
OrderedMap<std::string, std::shared_ptr<WeaponState>> Wallet::Weapons() const {
  OrderedMap<std::string, std::shared_ptr<WeaponState>> weapons;
  const auto* states = WeaponStates();
  if (!states) return weapons;
  for (const auto& state : *states) {
    // If two states have the same item ID, the first one wins.
    if (!weapons.Contains(state->ItemID)) weapons.Set(state->ItemID, state);
  }
  return weapons;
}

// Replaces the whole list, in the order of the map. The keys aren't stored, because each state has
// its own ItemID. Passing the result of Weapons() back in therefore removes duplicates from the
// profile.
void Wallet::SetWeapons(const OrderedMap<std::string, std::shared_ptr<WeaponState>>& weapons) {
  std::vector<std::shared_ptr<WeaponState>> states;
  for (const auto& [itemId, state] : weapons) states.push_back(state);
  SetWeaponStates(std::move(states));
}

const std::vector<std::shared_ptr<GunInitSettings>>& Wallet::WeaponInitSettings() {
  // The optional tells "not read yet" from "read, but empty", so even an empty result is kept and
  // not requested again.
  if (!_weaponInit) {
    PlayFabManager::Instance()->TryGetItemInitSettings("Weapon", _weaponInit.emplace());
    // AllWeaponInits uses each entry without a check, so null must not remain in the list.
    std::erase(*_weaponInit, nullptr);
  }
  return *_weaponInit;
}

const OrderedMap<std::string, std::shared_ptr<GunInitSettings>>& Wallet::AllWeaponInits() {
  if (_allWeaponInits.Empty()) {
    for (const auto& gun : WeaponInitSettings()) _allWeaponInits.Set(gun->ItemID, gun);
  }
  return _allWeaponInits;
}

PlayerSettingsData::PlayerProgress* Wallet::Progress() const {
  const auto settings = PlayerSettings();
  return settings ? &settings->Progress : nullptr;
}

void Wallet::SetProgress(const PlayerSettingsData::PlayerProgress& progress) {
  if (const auto settings = PlayerSettings()) settings->Progress = progress;
  CommitAndNotify();
}

// Read only once.
const OrderedMap<std::string, std::shared_ptr<BodyPartItem>>& Wallet::BodyPartItems() {
  // An empty map counts as not read. After a failure, the next call therefore tries again, and may
  // log the warning again.
  if (!_bodyPartItems.Empty()) return _bodyPartItems;
  std::vector<std::shared_ptr<BodyPartItem>> items;
  if (!PlayFabManager::Instance()->TryGetItemInitSettings("BodyPartItem", items)) {
    Log::Warning("LootboxController.Reward() can't load BodyPartItems data");
  }
  for (const auto& item : items) _bodyPartItems.Set(item->Uid, item);
  return _bodyPartItems;
}

// Read again in every call.
OrderedMap<std::string, std::shared_ptr<GunInitSettings>> Wallet::GunData() const {
  // A failure is only logged, so callers must be able to handle an empty map.
  OrderedMap<std::string, std::shared_ptr<GunInitSettings>> byItem;
  std::vector<std::shared_ptr<GunInitSettings>> guns;
  if (!PlayFabManager::Instance()->TryGetItemInitSettings("Weapon", guns)) {
    Log::Warning("LootboxController.Reward() can't load gunData");
  }
  for (const auto& gun : guns) byItem.Set(gun->ItemID, gun);
  return byItem;
}

// The stars belong to the wallet itself, so this works without a profile, unlike the other
// setters.
void Wallet::SetStars(float stars) {
  _stars = stars;
  CommitAndNotify();
}

void Wallet::AddItem(const std::string& type, const std::string& itemID, int count, const std::string& tag,
                     Callback OnSuccess, Else OnFail) {
  Log::Write("-------------------AddItem itemID = " + itemID);
  // Neither callback is called in this case, so a caller must not wait for one.
  if (count == 0) return;
  // Only a blueprint for a weapon in the profile is sent with a GunID. Everything else, such as a
  // blueprint for armour, gets -1.
  const auto weapon = type == "Blueprint" ? Weapons().Get(itemID) : nullptr;
  Own::Store().AddItem(type, itemID, weapon ? weapon->GunID : -1, count, tag, std::move(OnSuccess),
                       std::move(OnFail));
}

// The push doesn't wait for the store's answer: it takes the profile as it is when AddItem
// returns. With a count of 0, only the push remains.
void Wallet::AddAndPushItem(const std::string& type, const std::string& itemID, int count) {
  AddItem(type, itemID, count, "", {}, {});
  PushAll();
}

namespace {

bool IsSkin(CratesSlotTypes type) {
  return type == CratesSlotTypes::Skin || type == CratesSlotTypes::ArmorSkin ||
         type == CratesSlotTypes::WeaponSkin;
}

// Builds three parallel lists, in which the same index means the same item. A weapon skin with
// SkinID "s1", ItemID "g1" and count 1 adds "s1", the name of its type, and 1. Items with a count
// of 0 are left out of all three, so the lists stay aligned.
PlayFabStore::CrateGoods GoodsOf(const std::vector<CrateOptionItem>& items) {
  PlayFabStore::CrateGoods goods;
  for (const CrateOptionItem& item : items) {
    if (item.ItemCount == 0) continue;
    goods.itemIDs.push_back(IsSkin(item.ItemType) ? item.SkinID : item.ItemID);
    goods.types.emplace_back(EnumName(item.ItemType));
    goods.counts.push_back(item.ItemCount);
  }
  return goods;
}

}

// Unlike AddItem, this calls the store even if nothing is left to grant. The lists are then empty.
void Wallet::AddCrateItems(const std::string& CrateID, const std::vector<CrateOptionItem>& DropedItems,
                           bool isFree, Callback OnSuccess, Else OnFail) {
  Log::Write("-------------------AddItemsList");
  const auto goods = GoodsOf(DropedItems);
  PlayFabStore& store = Own::Store();
  if (isFree) {
    store.AddFreeCrateItems(CrateID, goods, std::move(OnSuccess), std::move(OnFail));
  } else {
    store.AddCrateItems(CrateID, goods, std::move(OnSuccess), std::move(OnFail));
  }
}

void Wallet::AddLeagueCrateItems(const std::string& CrateID, const std::vector<CrateOptionItem>& DropedItems,
                                 Callback OnSuccess, Else OnFail) {
  Own::Store().AddLeagueCrateItems(CrateID, GoodsOf(DropedItems), std::move(OnSuccess), std::move(OnFail));
}

void Wallet::PushItems() {
  // The text is made now, not after the delay, so a later change needs a push of its own.
  if (const auto* items = Items())
    PlayFabManager::Instance()->SetUserDataWDelay("Items", JsonText(*items), _pushDelaySec);
}
void Wallet::PushWeapons() {
  if (const auto* states = WeaponStates())
    PlayFabManager::Instance()->SetUserDataWDelay("Weapons", JsonText(*states), _pushDelaySec);
}
void Wallet::PushProgress() {
  if (const auto* progress = Progress())
    PlayFabManager::Instance()->SetUserDataWDelay("Progress", JsonText(*progress), _pushDelaySec);
}

// All three reach the backend in one push.
void Wallet::PushAll() {
  // Items() and Progress() point into the profile, so after this check they can't be null below.
  if (!PlayerSettings()) return;
  PlayFabManager::Instance()->SetUserData("Items", JsonText(*Items()), false);
  PlayFabManager::Instance()->SetUserData("Progress", JsonText(*Progress()), false);
  PushWeapons();
}

// --- the local copy ---

namespace {

constexpr const char* kLocalCopy = "Wallet.cfg";

// The wallet's own data. Everything else is part of the profile.
struct LocalWallet {
  std::string Id;
  float Stars = 0;
  FIELDS(LocalWallet, Id, Stars)
};

}

// SetStars doesn't call this, so a new number of stars is only saved once somebody does.
void Wallet::Serialize(Wallet& wallet) {
  const Json copy = LocalWallet{wallet.Id(), wallet.Stars()};
  IOSystem::SaveStrings(Files::PlayerFolder(), kLocalCopy, JsonText(copy), false, true);
}

// The result is never null. If the file is missing or can't be read, it is a new wallet with 0
// stars.
std::shared_ptr<Wallet> Wallet::Deserialize() {
  auto wallet = std::make_shared<Wallet>();
  const auto text = IOSystem::ReadStrings(Files::PlayerFolder(), kLocalCopy);
  if (const auto copy = text ? ReadJson<LocalWallet>(*text, kLocalCopy) : std::nullopt) {
    wallet->SetId(copy->Id);
    // Set directly, because SetStars would commit and notify while the wallet is still being
    // loaded.
    wallet->_stars = copy->Stars;
  }
  return wallet;
}
