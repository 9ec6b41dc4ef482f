// Builds the catalogue's items from the economy's JSON files.
//
// These members describe the item itself: DisplayName, Description, ItemClass, Tags, Price {currency code:
// amount}, Hours (how long it lasts), Container or Bundle {item id: count}, and Currencies {currency code:
// amount}. All others become its custom data, in which enum values are written as names. For an id of the
// form "Universe::Slot::Name", the tag, class and picture follow from the id unless they are given.
#pragma once

#include "content/content_file.h"
#include "content/economy/economy.h"
#include "game/account/catalogue/sections.h"

struct ItemShelf {
  std::vector<CatalogItem> items;
  std::vector<Complaint> unreadable;
  ItemFiles files;

  // Calls `add`. If it throws, only this item is skipped, with a complaint.
  void Try(const std::string& id, const std::string& file, const std::function<void()>& add);
  void Add(const std::string& id, Json members);
  void AddAll(const std::string& file);
};

using UseItem = std::function<void(const std::string& id, const Json& members)>;
void EachItemIn(const std::string& file, const UseItem& use);
std::string IdOfWeapon(const Json& weapon);  // an entry of Configs/Weapons, which may be invalid
