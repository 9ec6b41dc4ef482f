/*
 * Derives lookup tables and limits from the catalogue's items. Index() computes them all, and the
 * lookups only read them, so the answers match the items as they were at its last call. The tables
 * hold positions in `items` rather than copies: after items are moved or removed, a lookup would
 * return the wrong one until Index() runs again.
 */
#include "services/backend/economy.h"

#include "engine/base/names.h"
#include "engine/base/text.h"

namespace {

struct Gun {  // part of a weapon's custom data
  int GunID = -1;
  FIELDS(Gun, GunID)
};

struct BoxAward {
  std::string AwardType;
  int Amount = 0;
  FIELDS(BoxAward, AwardType, Amount)
};

// The keys of the table are the levels: "2", "3" and "10" give 10. A key that isn't a number
// counts as 0, and a table that can't be read gives 0.
int HighestLevelOf(const CatalogItem& table) {
  int highest = 0;
  const Json levels = ParseJson(table.CustomData, table.ItemId).value_or(Json::object());
  for (const auto& level : levels.items()) highest = std::max(highest, ToInt(level.key()).value_or(0));
  return highest;
}

int HighestMatchBonus(const std::vector<CatalogItem>& items) {
  int bonus = 0;
  for (const CatalogItem& item : items) {
    if (!item.HasTag("RangeOfLeague")) continue;
    for (const LeagueData& league : CustomData<std::vector<LeagueData>>(item))
      bonus = std::max(bonus, league.MatchBonus);
  }
  return bonus;
}

// The bonus is added to each award before comparing: 5 and 8 of one type with a bonus of 3 give
// 11.
std::vector<OrderedMap<std::string, int>> MostOf(const CatalogItem& boxes, int bonus) {
  std::vector<OrderedMap<std::string, int>> most;
  for (const auto& box : CustomData<std::vector<std::vector<BoxAward>>>(boxes)) {
    auto& best = most.emplace_back();
    for (const BoxAward& award : box) {
      int& amount = best[award.AwardType];
      amount = std::max(amount, award.Amount + bonus);
    }
  }
  return most;
}

}

void Economy::Index() {
  places_.clear();
  guns_.clear();
  for (std::size_t i = 0; i < items.size(); ++i) {
    places_.emplace(items[i].ItemId, i);
    if (!items[i].HasTag("Weapon")) continue;
    if (const auto gun = ReadJson<Gun>(items[i].CustomData, items[i].ItemId)) guns_.emplace(gun->GunID, i);
  }
  // Find() reads places_, so this has to follow the loop.
  const CatalogItem *levels = Find("ScoresToLevelUp"), *boxes = Find("AwardBoxes");
  highestLevel_ = levels ? HighestLevelOf(*levels) : INT_MAX;
  mostOfBoxes_.reset();
  if (boxes) mostOfBoxes_ = MostOf(*boxes, HighestMatchBonus(items));
}

const CatalogItem* Economy::Find(std::string_view itemId) const {
  const auto found = places_.find(std::string(itemId));
  return found == places_.end() ? nullptr : &items[found->second];
}

const CatalogItem* Economy::FindGun(int gunId) const {
  const auto found = guns_.find(gunId);
  return found == guns_.end() ? nullptr : &items[found->second];
}

// `box` counts from 0. Without a table of boxes nothing is limited, while a box after the table's
// last one allows 0.
int Economy::MostOfBox(int box, RewardKind kind) const {
  // Blueprints have no limit: a first match assembles a whole weapon.
  if (!mostOfBoxes_ || kind == RewardKind::Blueprint) return INT_MAX;
  return box < std::ssize(*mostOfBoxes_) ? (*mostOfBoxes_)[box].Get(std::string(EnumName(kind))) : 0;
}
