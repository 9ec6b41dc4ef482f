// Checks the economy. Shared by the check*.cpp files, each of which implements some of these functions.
#pragma once

#include "content/economy/check.h"
#include "engine/base/known_members.h"

class Checker {
 public:
  explicit Checker(const EconomyContent& content);

  void CheckItems();    // in check.cpp
  void CheckWeapons();  // in check_gear.cpp, like the next five
  void CheckSkins();
  void CheckArmourAndLooks();
  void CheckFairness();
  void CheckCharacters();
  void CheckNewPlayer();
  void CheckCrates();  // in check_offers.cpp, like all the following
  void CheckContainers();
  void CheckBoosts();
  void CheckPacks();
  void CheckFocus();
  void CheckLadders();
  void CheckMatchTables();
  void CheckTournaments();

  std::vector<Complaint> complaints;

 private:
  template <class Data>
  struct Entry {
    const CatalogItem& item;
    Data data;
  };

  // Returns all items with a tag, together with their custom data. Items whose data doesn't match the record
  // get a complaint.
  template <class Data>
  std::vector<Entry<Data>> Tagged(std::string_view tag) {
    std::vector<Entry<Data>> entries;
    for (const CatalogItem& item : content_.backend.items) {
      if (!item.HasTag(tag)) continue;
      if (auto data = Read<Data>(item)) entries.push_back({item, std::move(*data)});
    }
    return entries;
  }
  template <class Data>
  std::optional<Data> Read(const CatalogItem& item) {
    try {
      Json given = Json::parse(item.CustomData);
      Data data = given.get<Data>();
      // Every item may have a Rarity, even if its record doesn't: some pages read it from all items.
      if (given.is_object()) given.erase("Rarity");
      json_binding::DemandKnown(given, data);
      return data;
    } catch (const Json::exception& problem) {
      Demand(false, item.ItemId, std::string("has invalid data: ") + problem.what());
      return {};
    }
  }
  template <class Data>
  std::optional<Data> ReadNamed(const char* itemId) {
    const CatalogItem* item = Find(itemId);
    return item ? Read<Data>(*item) : std::nullopt;
  }

  const CatalogItem* Find(std::string_view itemId) const { return content_.backend.Find(itemId); }
  void Demand(bool holds, const std::string& itemId, const std::string& otherwise) {
    if (!holds) complaints.push_back({itemId, otherwise});
  }
  // Like Demand, but for things that the game can't run without: if it fails, the game doesn't start.
  void Need(bool holds, const std::string& itemId, const std::string& otherwise) {
    if (!holds) complaints.push_back({itemId, otherwise, true});
  }
  void DemandItem(const std::string& listedId, const std::string& itemId) {
    Demand(Find(listedId) != nullptr, itemId, "refers to the unknown item " + listedId);
  }
  void DemandReward(const CatalogItem& item);
  void DemandGoldsOnly(const CatalogItem& item);
  template <class Item>
  void DemandFairPrice(const CatalogItem& item, const Item& data);
  void DemandShownWhole(const CatalogItem& prize);
  float DemandModel(const std::string& gun, const std::string& itemId);
  void DemandSlots(const CatalogItem& item, const CrateInitSettings& crate);
  void DemandLoadout(const PlayerSettingsData::LoadoutData& loadout, const std::string& universe);
  void DemandWorn(const BaseItemState* state, const std::string& itemId, int level, int blueprintsNeeded);

  const EconomyContent& content_;
  const std::vector<Entry<GunInitSettings>> weapons_;
};
