// Items of the catalogue, made from the economy's files.
//
// The members DisplayName, Description, ItemClass, Tags, Price {code: amount}, Hours (how long it lasts),
// Container or Bundle {item id: count} and Currencies {code: amount} are the catalogue's own. All others are
// the item's custom data, where kinds are written by name. An id "Universe::Slot::Name" gives the universe's
// tag, the class and the picture, unless they are written down.
#pragma once

#include "content/content_file.h"
#include "content/economy/economy.h"
#include "game/backend/catalogue/sections.h"

struct ItemShelf {
  std::vector<CatalogItem> items;
  std::vector<Complaint> unreadable;
  ItemFiles files;

  // What `add` throws spoils this item only.
  void Try(const std::string& id, const std::string& file, const std::function<void()>& add);
  void Add(const std::string& id, Json members);
  void AddAll(const std::string& file);
};

using UseItem = std::function<void(const std::string& id, const Json& members)>;
void EachItemIn(const std::string& file, const UseItem& use);
std::string IdOfWeapon(const Json& weapon);  // an entry of Configs/Weapons, which may have a fault
