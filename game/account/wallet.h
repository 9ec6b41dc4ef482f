// What the player owns and still needs, according to the profile and the catalogue. Also grants items.
#pragma once

#include "engine/base/event.h"
#include "game/framework/core/observable.h"
#include "services/backend/client.h"
#include "services/backend/records/customization_records.h"
#include "services/backend/records/player_settings_data.h"

class Wallet : public DomainObject {
 public:
  using Callback = std::function<void()>;
  using Ids = std::vector<std::string>;

  Event<> OnBuyEvent;
  Event<std::string> OnPackBuyEvent;

  // These read the current profile. They return null or nothing until it has loaded.
  std::shared_ptr<PlayerSettingsData> PlayerSettings() const;
  OrderedMap<std::string, std::shared_ptr<ItemState>>* Items() const;
  void SetItems(OrderedMap<std::string, std::shared_ptr<ItemState>> items);
  std::vector<std::shared_ptr<WeaponState>>* WeaponStates() const;
  void SetWeaponStates(std::vector<std::shared_ptr<WeaponState>> states);
  OrderedMap<std::string, std::shared_ptr<WeaponState>> Weapons() const;  // the key is the item's ID
  void SetWeapons(const OrderedMap<std::string, std::shared_ptr<WeaponState>>& weapons);
  const std::vector<std::shared_ptr<GunInitSettings>>& WeaponInitSettings();
  const OrderedMap<std::string, std::shared_ptr<GunInitSettings>>& AllWeaponInits();
  PlayerSettingsData::PlayerProgress* Progress() const;
  void SetProgress(const PlayerSettingsData::PlayerProgress& progress);
  const OrderedMap<std::string, std::shared_ptr<BodyPartItem>>& BodyPartItems();
  OrderedMap<std::string, std::shared_ptr<GunInitSettings>> GunData() const;
  int GoldReward() const { return _goldReward; }
  int CreditsReward() const { return _creditsReward; }
  float Stars() const { return _stars; }
  void SetStars(float stars);

  // Requests to the backend to grant items.
  void AddItem(const std::string& type, const std::string& itemID, int count, const std::string& tag,
               Callback OnSuccess, Else OnFail);
  void AddAndPushItem(const std::string& type, const std::string& itemID, int count);
  void AddCrateItems(const std::string& CrateID, const std::vector<CrateOptionItem>& DropedItems, bool isFree,
                     Callback OnSuccess, Else OnFail);
  void AddLeagueCrateItems(const std::string& CrateID, const std::vector<CrateOptionItem>& DropedItems,
                           Callback OnSuccess, Else OnFail);

  // These commit the data to the profile immediately, and push it a few seconds later.
  void PushItems();
  void PushWeapons();
  void PushProgress();
  void PushAll();

  void SendBuyEvent() { OnBuyEvent.Raise(); }
  void PackBuy(const std::string& id) { OnPackBuyEvent.Raise(id); }

  // Blueprints and skins that the player still needs for unlocked items.
  std::string GetActualBlueprintId();  // the first one, or ""
  Ids GetActualBlueprintIds();         // in random order, like the next two
  Ids GetActualWeaponBlueprintIds();
  Ids GetActualBodyPartBlueprintIds();
  std::optional<std::array<int, 2>> GetBlueprintCountById(const std::string& BlueprintID);  // owned, needed
  bool EnoughBlueprints(const std::string& itemID);
  bool EnoughBlueprints();  // true if no unlocked item needs any more
  int CapBlueprintsCount(int curCount, const std::string& itemID);
  OrderedMap<std::string, Ids> GetActualSkinIds();  // the key is the item's ID
  OrderedMap<std::string, Ids> GetActualWeaponSkinIds();
  OrderedMap<std::string, Ids> GetActualBodyPartSkinIds();
  Ids GetActualSkinIdsByWeaponId(const std::string& weaponId);
  std::string GetItemIdBySkinId(const std::string& SkinId);
  bool HaveWeaponById(int GunID);                      // true if the player has assembled it
  bool HaveWeaponByItemId(const std::string& ItemID);  // true if it is in the backend's inventory

  // The local file "Wallet.cfg".
  static void Serialize(Wallet& wallet);
  static std::shared_ptr<Wallet> Deserialize();

 private:
  float _pushDelaySec = 5;
  std::optional<std::vector<std::shared_ptr<GunInitSettings>>> _weaponInit;
  OrderedMap<std::string, std::shared_ptr<GunInitSettings>> _allWeaponInits;
  OrderedMap<std::string, std::shared_ptr<BodyPartItem>> _bodyPartItems;
  int _goldReward = 100, _creditsReward = 75;
  float _stars = 0;
};
