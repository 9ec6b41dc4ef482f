// Promotional offers, and those that are shown no more.
#pragma once

#include "game/framework/core/singletons.h"

class PlacementsManager : public Component {
 public:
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

 private:
  Ref<PlacementsManager> placements;
};
