/*
 * Flattens the sections into single items and hands them to the caller's function one by one.
 */
#include "game/backend/catalogue/sections.h"

void EachItem(const Json& sections, const std::function<void(const std::string& id, Json members)>& use) {
  for (const Json& section : sections) {
    const std::string prefix = section.value("Prefix", "");
    for (const auto& [id, own] : section.at("Items").items()) {
      Json members = section.value("All", Json::object());
      // An item's own members replace shared ones of the same name.
      members.update(own);
      use(prefix + id, std::move(members));
    }
  }
}
