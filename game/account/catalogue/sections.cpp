/*
 * Expands compact item lists into one complete JSON object per item.
 */
#include "game/account/catalogue/sections.h"

#include "engine/base/known_members.h"

namespace {

using Members = OrderedMap<std::string, Json>;
struct Section {
  std::string Prefix;
  Members All;
  OrderedMap<std::string, Members> Items;
  FIELDS(Section, Prefix, All, Items)
};

}

void EachItem(const Json& sections, const std::function<void(const std::string& id, Json members)>& use) {
  for (const Section& section : ReadStrictly<std::vector<Section>>(sections)) {
    const Json all = section.All;
    for (const auto& [id, own] : section.Items) {
      Json members = all;
      // The item's own members win: {"a": 1, "b": 2} for all and {"b": 3} of its own give {"a": 1,
      // "b": 3}.
      members.update(Json(own));
      use(section.Prefix + id, std::move(members));
    }
  }
}
