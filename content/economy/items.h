// Items of the catalogue, made from the economy's files.
//
// The members DisplayName, Description, ItemClass, Tags, Price {code: amount}, Hours (how long it lasts),
// Container or Bundle {item id: count} and Currencies {code: amount} are the catalogue's own. All others are
// the item's custom data, where kinds are written by name. An id "Universe::Slot::Name" gives the universe's
// tag, the class and the picture, unless they are written down.
#pragma once

#include "content/economy/economy.h"
#include "game/backend/catalogue/sections.h"

struct ItemShelf {
  std::vector<CatalogItem> items;
  std::vector<Complaint> unreadable;

  void Add(const std::string& id, Json members);
  void AddAll(const Json& sections);
};

Json ReadContentFile(const std::string& path);  // below content/, without ".json"; throws std::runtime_error
