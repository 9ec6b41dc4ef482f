// Item lists in the economy's files have this format:
//
//   [{"Prefix": "before each id", "All": {members of every item}, "Items": {"id": {members}, ...}}, ...]
#pragma once

#include "engine/base/json.h"

// Calls use(id, members) for each item. Throws a Json::exception if the format is wrong.
void EachItem(const Json& sections, const std::function<void(const std::string& id, Json members)>& use);

// economy/products: products that are only sold for real money.
struct StoreFile {
  struct Banners {
    double Money = 0;
    std::string Prefix;                               // precedes the short IDs
    OrderedMap<std::string, std::string> Characters;  // from a short name, such as "RF", to its character
    // From a weapon, such as "RF2" for the second of "RF", to the short IDs of its products and their
    // patterns.
    OrderedMap<std::string, OrderedMap<std::string, std::string>> Skins;
    FIELDS(Banners, Money, Prefix, Characters, Skins)
  };
  Json Products;  // item lists in the format above
  Banners SkinBanners;
  FIELDS(StoreFile, Products, SkinBanners)
};
