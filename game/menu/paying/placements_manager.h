// Decides which promotional offers are still worth showing. Leaves out what the player owns, and selects
// skins for the weapons in their loadouts. Each offer is a placement of the advertising service.
#pragma once

#include "engine/scene/component.h"

class PlacementsManager : public Component {
 public:
  void OnUpdatePlayFabData();  // call this when the player's data has loaded

  void AddPlacementToBlackList(const std::string& placement) { blackListPlacements.insert(placement); }
  // Adds all placements whose products contain the item.
  void AddItemPlacementToBlackList(const std::string& itemId);
  bool PlacementIsBlackList(const std::string& placement) const {
    return blackListPlacements.contains(placement);
  }

  // The placements that sell skins for the weapons in the player's loadouts. The current loadout comes first;
  // during a tournament, it is the only one.
  std::vector<std::string> PlacementsSkinsCurrentEquippedWeapons() const;
  // Returns the placement that sells the weapon's skins, or an empty text if there is none.
  static std::string GunIdToPlacementId(int gunId);

 protected:
  void WhenCreated() override;

 private:
  struct PromoInAppData {
    std::vector<std::string> ItemsId;  // the items in the product that the player keeps permanently
    std::vector<std::string> PlacementsId;
  };
  void FindDurableProducts();
  void OnSuccessPurchase(const std::string& productId);

  std::set<std::string> blackListPlacements;
  std::vector<PromoInAppData> promoDurableInApps;
};

// The contents of a product, pack or container; for any other item, just its id. Empty if the catalogue
// doesn't have the item.
std::vector<std::string> GetAllItemsInContainer(const std::string& id);
