// Which offers are still worth showing: none for what the player owns, and skins for the weapons that he
// carries.
#pragma once

#include "engine/scene/component.h"

class PlacementsManager : public Component {
 public:
  void OnUpdatePlayFabData();                       // the player's data has been loaded
  void UpdatePlacementsSkinsCurrentEquipWeapons();  // his loadouts have changed

  void AddPlacementToBlackList(const std::string& placement) { blackListPlacements.insert(placement); }
  void AddItemPlacementToBlackList(const std::string& itemId);  // of every product that brings it
  bool PlacementIsBlackList(const std::string& placement) const {
    return blackListPlacements.contains(placement);
  }

  // Of skins for the weapons of his loadouts, the current one first; during a tournament only that.
  std::vector<std::string> PlacementsSkinsCurrentEquippedWeapons() const;
  static std::string GunIdToPlacementId(int gunId);  // of the weapon's skins, or empty

 protected:
  void WhenCreated() override;

 private:
  struct PromoInAppData {
    std::vector<std::string> ItemsId;  // what it brings for good
    std::vector<std::string> PlacementsId;
  };
  void FindDurableProducts();
  void OnSuccessPurchase(const std::string& productId);

  std::set<std::string> blackListPlacements;
  std::vector<PromoInAppData> promoDurableInApps;
  std::string placementSkinsCurrentLoadoutWeapon;
  std::vector<std::string> placementsSkinsCurrentEquippedWeapons;  // of the other loadouts
};

// What a product, a pack or a container holds; anything else holds itself. Empty: the catalogue doesn't know
// it.
std::vector<std::string> GetAllItemsInContainer(const std::string& id);
