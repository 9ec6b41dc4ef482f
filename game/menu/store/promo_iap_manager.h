// Promotional offers, and those that are shown no more. None are offered yet.
#pragma once

#include "game/framework/core/singletons.h"

class PlacementsManager : public Component {
 public:
  void OnUpdatePlayFabData() {}  // the player's data has changed: what he owns now is offered no more
  void AddItemPlacementToBlackList(const std::string& itemId) { blackList.insert(itemId); }
  bool IsBlackListed(const std::string& itemId) const { return blackList.contains(itemId); }

 private:
  std::set<std::string> blackList;
};

class PromoIapManager : public DontDestroyMonoSingleton<PromoIapManager> {
 public:
  PlacementsManager& GetPlacementsManager() {
    if (!placements) placements = &Owner().AddChild("PlacementManager").Add<PlacementsManager>();
    return *placements;
  }
  void ShowBannerQuorlPacks012(bool) {}
  void ShowMainSceneBanner() {}             // one offer in the menu, when its own limits allow it
  void ShowReward(const std::string& id) {  // what a product, a container or an item has brought
    (void)id;
  }

 private:
  Ref<PlacementsManager> placements;
};
