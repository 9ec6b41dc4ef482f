// How the economy's files list their items:
//
//   [{"Prefix": "before each id", "All": {members of every item}, "Items": {"id": {members}, ...}}, ...]
#pragma once

#include "engine/base/json.h"

// Calls use(id, members) for each item of the sections. Throws a Json::exception when they aren't like that.
void EachItem(const Json& sections, const std::function<void(const std::string& id, Json members)>& use);

// economy/products: what is sold for real money alone.
struct StoreFile {
  struct Banners {
    double Money = 0;
    std::string Prefix;                               // before the short ids
    OrderedMap<std::string, std::string> Characters;  // "RF": whose weapons
    // "RF2": short ids and their patterns.
    OrderedMap<std::string, OrderedMap<std::string, std::string>> Skins;
    FIELDS(Banners, Money, Prefix, Characters, Skins)
  };
  Json Products;  // sections
  Banners SkinBanners;
  FIELDS(StoreFile, Products, SkinBanners)
};
