/*
 * Runs the checks of the economy on one Checker and returns the complaints that they gather, so
 * that one run can report many mistakes. The checks of items are here; those of gear and offers
 * are called in turn from the same list. Separately, a fixed list of ids is looked up in a
 * finished Economy.
 */
#include "content/economy/check.h"

#include "content/economy/checker.h"
#include "engine/base/text.h"
#include "game/account/purchases/in_apps.h"

namespace {

constexpr int kHighestRarity = 3;
constexpr int kProducts = 89;  // all products that the store offers, and the two smallest currency packs

// "Kit" passes; "K", "kit" and "Med_kit" don't. The casts matter because std::isalpha and
// std::isupper aren't defined for negative values, which bytes above 127 can be as char.
bool IsReadable(const std::string& text) {
  return text.size() > 1 && text.find('_') == text.npos &&
         std::isalpha(static_cast<unsigned char>(text[0])) &&
         std::isupper(static_cast<unsigned char>(text[0]));
}

}

// Complaints about unreadable entries come first in the list. The weapons are read once, because
// several checks go through them.
Checker::Checker(const EconomyContent& content)
    : complaints(content.unreadable), content_(content), weapons_(Tagged<GunInitSettings>("Weapon")) {}

// Pages that show rewards read the data of every item as both of these records, so both must work.
void Checker::DemandReward(const CatalogItem& item) {
  try {
    // CustomData is JSON within a string. An error in parsing it lands in the catch below and
    // becomes a complaint about this item, so the other items are still checked.
    const Json data = Json::parse(item.CustomData);
    const int rarity = data.get<ConsumableInitSettings>().Rarity;
    Demand(rarity >= 0 && rarity <= kHighestRarity, item.ItemId, "has no Rarity from 0 to 3");
    Demand(!data.get<BlueprintInitSettings>().PreviewIcon.empty(), item.ItemId, "has no PreviewIcon");
  } catch (const Json::exception& problem) {
    Demand(false, item.ItemId, std::string("can't be shown as a reward: ") + problem.what());
  }
}

void Checker::CheckItems() {
  std::set<std::string> ids;
  for (const CatalogItem& item : content_.backend.items) {
    const std::string& id = item.ItemId;
    Demand(ids.insert(id).second, id, "exists twice");
    Demand(!item.ItemClass.empty(), id, "has no class");
    for (const auto* contents : {&item.Container, &item.Bundle}) {
      if (!*contents) continue;
      for (const std::string& part : *(*contents)->items) DemandItem(part, id);
    }
    // Comes after the check of the contents, so the parts of tables are examined too.
    if (item.ItemClass == "Table") continue;  // tables are never shown
    for (const std::string* text : {&item.DisplayName, &item.Description}) {
      Demand(IsReadable(*text), id, "shows \"" + *text + "\", which isn't readable English");
      Demand(content_.texts.contains(*text), id, "shows \"" + *text + "\", which has no translations");
    }
    if (item.HasTag("BlackMarket")) continue;  // the black market shows the contents instead of the item
    DemandReward(item);
  }
  const auto products = std::ranges::count_if(content_.backend.items, [](const CatalogItem& item) {
    return item.ItemId.starts_with(InApps::kPrefix);
  });
  // With 87 products the complaint says that 2 of 89 are lacking; more than 89 are fine.
  Demand(products >= kProducts, "economy/products",
         Format("lacks {0} of the store's {1} products", kProducts - products, kProducts));
}

std::vector<Complaint> CheckEconomy(const EconomyContent& content) {
  Checker checker(content);
  checker.CheckItems();
  checker.CheckWeapons();
  checker.CheckSkins();
  checker.CheckArmourAndLooks();
  checker.CheckFairness();
  checker.CheckCharacters();
  checker.CheckNewPlayer();
  checker.CheckCrates();
  checker.CheckContainers();
  checker.CheckBoosts();
  checker.CheckPacks();
  checker.CheckFocus();
  checker.CheckLadders();
  checker.CheckMatchTables();
  checker.CheckTournaments();
  // A returned member isn't moved implicitly: without std::move, the list would be copied.
  return std::move(checker.complaints);
}

std::vector<std::string> MissingItems(const Economy& economy) {
  std::vector<std::string> missing;
  for (const char* id : {"ScoresToLevelUp", "RangeOfLeague",    "AwardBoxes",
                         "MorkinSettings",  "MorkinsWaves",     "TournamentRewardsPrizesSkins",
                         "item_gold",       "item_credits",     "blueprints",
                         "armor_kits",      "weapon_kits",      "parts",
                         "parts_pack_tiny", "MedKit",           "Grenade",
                         "medkit_pack_big", "grenade_pack_big", "kestrunShooter_weapon_38",
                         "MainMenuPack",    "MainMenuInFocus",  "Crate_free_1",
                         "free_currency"}) {
    if (!economy.Find(id)) missing.emplace_back(id);
  }
  return missing;
}
