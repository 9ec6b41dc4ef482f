// Checks what is sold or won: crates, containers, boosts, packs, leagues, boxes, waves and tournaments.
#include "content/economy/checker.h"
#include "engine/base/text.h"
#include "game/match/bots/monster_waves.h"
#include "services/backend/records/reward_code.h"

namespace {

constexpr const char* kFreeCrate = "Crate_free_1";
constexpr std::uint32_t kDay = 24 * 3600;
// Up to this level, every level must unlock something. Good players reach it in their first month.
constexpr int kLevelsOfNews = 30;
// These two only list offers: they aren't sold themselves.
constexpr const char* kFeatured[] = {"MainMenuPack", "MainMenuInFocus"};

// Packs can only contain kits, parts and money.
bool IsGoods(const std::string& name) {
  // The kits are recognized by their order in CratesSlotTypes: everything up to WeaponKit counts.
  // An enumerator inserted before it would be accepted as well. An unknown name gives an empty
  // type, which matches nothing.
  const auto type = EnumFrom<CratesSlotTypes>(name);
  return name == "GD" || name == "CS" || type == CratesSlotTypes::Part ||
         (type && *type <= CratesSlotTypes::WeaponKit);
}

// Money alone counts as contents, so a pack of nothing but currency isn't empty.
bool IsEmpty(const std::optional<CatalogItem::Contents>& contents) {
  return !contents || (contents->items->empty() && contents->currencies.Empty());
}

}

void Checker::DemandSlots(const CatalogItem& item, const CrateInitSettings& crate) {
  int sum = 0;
  for (const CrateOption& option : crate.Options) {
    sum += option.Probability;
    for (const CrateOptionItem& drop : option.Items) {
      // An empty ItemID isn't looked up: a drop may leave the item open, but its count still has
      // to be at least 1.
      if (!drop.ItemID.empty()) DemandItem(drop.ItemID, item.ItemId);
      Demand(drop.ItemCount > 0, item.ItemId, "needs an ItemCount of at least 1 for each item");
    }
    // Each option has to serve all slots of the crate, because any of them may be the one that is
    // drawn.
    for (const CratesSlotTypes slot : crate.SlotTypes) {
      Demand(option.GetItemByType(slot) != nullptr, item.ItemId,
             Format("has an option without an item for its slot {0}", slot));
    }
  }
  // Options with 70, 25 and 5 pass. Without the last one the sum is 95, and the complaint names
  // that number.
  Demand(sum == 100, item.ItemId, Format("has probabilities whose sum is {0} instead of 100", sum));
  Demand(!crate.SlotTypes.empty(), item.ItemId, "has no slots");
}

void Checker::CheckCrates() {
  for (const auto& [item, crate] : Tagged<CrateInitSettings>("Crate")) {
    DemandSlots(item, crate);
    const bool isFree = item.VirtualCurrencyPrices.Empty();
    // The comparison works in both directions: another crate without a price fails, and so does
    // the free crate if it gets one.
    Demand(isFree == (item.ItemId == kFreeCrate), item.ItemId,
           "must have a price, unless it is the one free crate");
    // The size is tested before begin(), which must not be dereferenced in an empty table.
    Demand(
        isFree || (item.VirtualCurrencyPrices.Size() == 1 && item.VirtualCurrencyPrices.begin()->second > 0),
        item.ItemId, "needs a price in exactly one currency");
  }
}

// A container's popup lists each item once, and no money. So it mustn't contain an item twice, or money.
void Checker::DemandShownWhole(const CatalogItem& prize) {
  // A set drops repeated ids: for three items of which two are the same, it has 2 entries instead
  // of 3. The caller must have checked that the prize has a Container.
  const std::set<std::string> different(prize.Container->items->begin(), prize.Container->items->end());
  Demand(different.size() == prize.Container->items->size(), prize.ItemId, "contains an item more than once");
  Demand(prize.Container->currencies.Empty(), prize.ItemId, "contains money, which its list can't show");
}

void Checker::CheckContainers() {
  int blackMarkets = 0;
  // Points to the prices of the first black-market container, with which all of them are compared;
  // the first one matches itself.
  const PriceTable* price = nullptr;
  for (const CatalogItem& item : content_.backend.items) {
    if (!item.HasTag("Container")) continue;
    const std::string& id = item.ItemId;
    Demand(!IsEmpty(item.Container), id, "is a container without contents");
    if (item.Container && item.HasTag("GameOn")) DemandShownWhole(item);
    // Either the class or the tag is enough to get past this line, and the next check then demands
    // both. A container with only one of them is therefore reported instead of skipped.
    if (item.ItemClass.find("BMContainer") == item.ItemClass.npos && !item.HasTag("BlackMarket")) continue;
    ++blackMarkets;
    Demand(item.ItemClass.find("BMContainer") != item.ItemClass.npos && item.HasTag("BlackMarket"), id,
           "needs the class \"BMContainer\" and the tag \"BlackMarket\"");
    if (!price) price = &item.VirtualCurrencyPrices;
    Demand(price->Get("GD") > 0 && item.VirtualCurrencyPrices == *price, id,
           "needs the same price in Golds as the others, because the page shows only one");
    // The period is in seconds: 24 * 3600 = 86400. One that is absent doesn't equal it and fails
    // too.
    Demand(item.Consumption && item.Consumption->usagePeriod == kDay, id, "must last 24 hours");
    if (!item.Container) continue;
    for (const std::string& partId : *item.Container->items) {
      const CatalogItem* part = Find(partId);
      // A part that isn't in the catalogue passes here, because CheckItems already examines the
      // contents of each item.
      Demand(!part || partId == "blueprints" || part->HasTag("Weapon") || part->HasTag("ContainerItem") ||
                 part->ItemClass == "BodyArmor" || part->ItemClass == "LegsArmor",
             id, "contains " + partId + ", which the black market can't show");
    }
  }
  Demand(blackMarkets >= 2, "economy/containers",
         "needs two black-market containers, to change between them");
  for (const char* packId : {"medkit_pack_big", "grenade_pack_big"}) {
    const auto pack = ReadNamed<ConsumableInitSettings>(packId);
    // Find is dereferenced only if the pack could be read, which means that the item exists.
    Demand(!pack || Find(packId)->VirtualCurrencyPrices.Get("GD") > 0, packId, "needs a price in Golds");
  }
  const auto medkits = ReadNamed<ConsumableInitSettings>("medkit_pack_big"),
             grenades = ReadNamed<ConsumableInitSettings>("grenade_pack_big");
  // Prices of 50 and 50 pass, 50 and 60 don't, and neither do 0 and 0. If one of the packs can't
  // be read, there is nothing to compare.
  Demand(!medkits || !grenades || (medkits->slotPrice > 0 && medkits->slotPrice == grenades->slotPrice),
         "grenade_pack_big", "needs the same slotPrice as medkit_pack_big: one purchase opens both slots");
}

void Checker::CheckBoosts() {
  const auto typeOf = [this](const std::string& boostId) {
    const CatalogItem* part = Find(boostId);
    const auto boost = part ? Read<BoostInitSettings>(*part) : std::nullopt;
    // A part that is unknown or unreadable becomes None, so the comparison of the bundle below
    // fails for it.
    return boost ? boost->BoostType : BoostTypes::None;
  };
  for (const auto& [item, boost] : Tagged<BoostInitSettings>("Boost")) {
    Demand(item.Consumption && item.Consumption->usagePeriod.value_or(0) > 0, item.ItemId,
           "is a boost that never ends");
    if (boost.BoostType != BoostTypes::Temp) continue;
    std::vector<BoostTypes> parts;
    if (item.Bundle) {
      for (const std::string& part : *item.Bundle->items) parts.push_back(typeOf(part));
    }
    // Sorting makes the order within the bundle irrelevant. The comparison relies on Dmg coming
    // before Exp in the enumeration. An empty bundle, a third part or two boosts of the same type
    // fail.
    std::sort(parts.begin(), parts.end());
    Demand(parts == std::vector{BoostTypes::Dmg, BoostTypes::Exp}, item.ItemId,
           "must bundle one damage and one experience boost");
  }
}

void Checker::CheckPacks() {
  for (const auto& [item, goods] : Tagged<ConsumableInitSettings>("ContainerItem")) {
    Demand(
        goods.isPack && IsGoods(goods.packItemID) && goods.packItemCount > 0, item.ItemId,
        "gives nothing: it needs isPack, a packItemCount, and as packItemID a kind of kit, Part, GD or CS");
  }
  for (const auto& [item, pack] : Tagged<PackInitSettings>("Pack")) {
    const std::string& id = item.ItemId;
    // If an item has both, the Container is the one that is checked.
    const auto& contents = item.Container ? item.Container : item.Bundle;
    Demand(!IsEmpty(contents), id, "is an empty pack");
    const bool hasMoney = contents && !contents->currencies.Empty();
    Demand(!hasMoney || (contents->currencies.Contains("GD") && contents->currencies.Contains("CS")), id,
           "contains money, so it must list both GD and CS");
    const bool isFeatured = std::find(std::begin(kFeatured), std::end(kFeatured), id) != std::end(kFeatured);
    Demand(pack.IsFree || isFeatured || id.starts_with("com.orvanta."), id,
           "is neither free nor a product of the store");
    Demand(!isFeatured || !pack.IsFree, id, "is a list of offers and can't be given away");
    // A free pack that can be taken repeatedly must have a price; without one, BuyOneTime is what
    // limits it.
    Demand(!pack.IsFree || pack.BuyOneTime || !item.VirtualCurrencyPrices.Empty(), id,
           "costs nothing, so it must be BuyOneTime");
  }
}

// An offer on the store's first page needs a price, or has to be part of a featured pack, which is then sold
// instead. Players who own all of the offers see weapon 38, so that one is checked, too.
void Checker::CheckFocus() {
  const CatalogItem *focus = Find("MainMenuInFocus"), *featured = Find("MainMenuPack");
  // Nothing is reported if a list is absent; MissingItems looks for both of these ids.
  if (!focus || !focus->Bundle || !featured || !featured->Bundle) return;
  std::set<std::string> inPacks;
  for (const std::string& packId : *featured->Bundle->items) {
    const CatalogItem* pack = Find(packId);
    if (pack && pack->Bundle) inPacks.insert(pack->Bundle->items->begin(), pack->Bundle->items->end());
  }
  // A copy, so that the additional weapon doesn't get into the catalogue's own list.
  std::vector<std::string> offers = *focus->Bundle->items;
  offers.emplace_back("kestrunShooter_weapon_38");
  for (const std::string& offer : offers) {
    const CatalogItem* item = Find(offer);
    // The price only counts for items with the tag Skin. Anything else on offer, even with a
    // price, has to be in one of the packs collected above.
    const bool hasPrice = item && item->HasTag("Skin") && !item->VirtualCurrencyPrices.Empty();
    Demand(hasPrice || inPacks.contains(offer), "MainMenuInFocus",
           "offers " + offer + ", which has no price and is in no featured pack");
  }
}

void Checker::CheckLadders() {
  const auto levels = ReadNamed<OrderedMap<std::string, std::int64_t>>("ScoresToLevelUp");
  // Starting at -1 lets level 1 need 0 experience. An absent level also reads as -1: after 0 and
  // 100 it fails once, and the next level is then compared with -1, so one gap gives one
  // complaint.
  std::int64_t last = -1;
  for (int level = 1; levels && level <= 100; ++level) {
    const std::int64_t score = levels->Get(std::to_string(level), -1);
    Demand(score > last, "ScoresToLevelUp",
           Format("needs more experience for level {0} than for the one before", level));
    last = score;
  }
  std::set<int> opened;
  for (const auto& [item, gun] : weapons_) opened.insert(gun.LevelToUnlock);
  for (const auto& [item, piece] : Tagged<BodyPartItem>("BodyPartItem")) opened.insert(piece.LevelToUnlock);
  for (const auto& [item, sign] : Tagged<KillsignInitSettings>("Killsign")) opened.insert(sign.LevelToUnlock);
  // Equipment of any of the three sorts is enough for a level. Level 1 is left out.
  for (int level = 2; level <= kLevelsOfNews; ++level)
    Demand(opened.contains(level), "economy/levels", Format("unlocks nothing at level {0}", level));
  const auto leagues = ReadNamed<std::vector<LeagueData>>("RangeOfLeague");
  if (!leagues) return;
  Demand(!leagues->empty() && leagues->front().InitialRating == 0, "RangeOfLeague",
         "must begin at a rating of 0");
  for (std::size_t i = 0; i < leagues->size(); ++i) {
    const LeagueData& league = (*leagues)[i];
    Demand(content_.texts.contains("title_league_" + ToLower(league.Name)), "RangeOfLeague",
           "has no title for " + league.Name);
    if (i == 0) continue;
    // After a league that starts at 100, one at 101 fails and one at 102 passes, so each league
    // but the last covers at least two ratings.
    Demand(league.InitialRating > (*leagues)[i - 1].InitialRating + 1, "RangeOfLeague",
           "needs a higher InitialRating for " + league.Name);
    const CatalogItem* crate = Find(league.WelcomeReward);
    Demand(crate && crate->HasTag("Crate") && !crate->VirtualCurrencyPrices.Empty(), "RangeOfLeague",
           league.Name + " needs a welcome crate with a price");
  }
}

void Checker::CheckMatchTables() {
  const auto boxes = ReadNamed<std::vector<std::vector<AwardBoxDataItem>>>("AwardBoxes");
  Demand(!boxes || boxes->size() == 9, "AwardBoxes", "needs nine boxes");
  for (const auto& box : boxes.value_or(std::vector<std::vector<AwardBoxDataItem>>())) {
    Demand(box.size() == 4, "AwardBoxes", "needs four awards in each box");
    for (const AwardBoxDataItem& award : box) {
      const int highest = content_.backend.rules.highestReward.Get(award.AwardType);
      Demand(award.Frequency >= 1, "AwardBoxes", "has an award with a Frequency below 1");
      Demand(EnumFrom<RewardKind>(award.AwardType) && award.Amount >= 1 && award.Amount <= highest,
             "AwardBoxes", "awards more " + award.AwardType + " than the rules allow");
    }
    // back() isn't defined for an empty box, so that case has to be tested first.
    Demand(box.empty() || box.back().AwardType != "Blueprint", "AwardBoxes",
           "needs a last award that isn't a blueprint in each box, for players who need none");
  }
  const auto settings = ReadNamed<MorkinSettingsData>("MorkinSettings");
  // Levels count from 0: with 5 entries, the highest valid MaxLevel is 4. If the settings can't be
  // read, this is 0 and each group fails.
  const int levels = settings ? static_cast<int>(settings->Morkins.size()) : 0;
  // value_or returns a list by value, which lives as long as the loop. Dereferencing the temporary
  // optional here instead would leave a dangling range before C++23.
  for (const auto& wave :
       ReadNamed<std::vector<MorkinsWaveData>>("MorkinsWaves").value_or(std::vector<MorkinsWaveData>())) {
    Demand(wave.RepeatCount >= 1, "MorkinsWaves",
           "has a wave with a RepeatCount below 1: it would never end");
    int bosses = 0;
    std::int64_t monsters = 0;
    for (const auto& group : wave.Morkins) {
      // Negative counts are taken as 0, or a group of -5 would hide 5 monsters of another one. The
      // 64-bit sum has room for several large counts.
      monsters += std::max(group.Count, 0);
      if (group.Type == MorkinType::BossCorran) bosses += group.Count;
      Demand(group.MinLevel >= 0 && group.MinLevel <= group.MaxLevel && group.MaxLevel < levels,
             "MorkinsWaves", "refers to levels that monsters don't have");
    }
    Demand(bosses <= 1, "MorkinsWaves", "has several bosses in one wave");
    Demand(monsters >= 1 && monsters <= MorkinSpawnManager::kMostMonsters, "MorkinsWaves",
           "has a wave of none or of more than " + ToText(MorkinSpawnManager::kMostMonsters) +
               " monsters: it would never end");
  }
  Need(content_.bots.Bots.size() > 7, "Configs/Bots", "needs more than seven names: bots may fill a room");
  Need(!content_.bots.Morkins.empty(), "Configs/Bots", "needs a monster");
}

void Checker::CheckTournaments() {
  const std::string file = "economy/tournaments";
  Need(!content_.tournaments.plans.empty() && content_.tournaments.days > 0, file, "has no tournaments");
  // Collects what the containers of all plans hold. It must be complete before the gear is
  // checked, since an item may be a prize in any of the plans.
  std::set<std::string> prizes;
  for (const TournamentTable::Plan& plan : content_.tournaments.plans) {
    for (const auto& prize : plan.prizes) {
      const CatalogItem* container = Find(prize.container);
      if (container && container->Container)
        prizes.insert(container->Container->items->begin(), container->Container->items->end());
      Demand(container && container->HasTag("GameOn"), file, "offers the unknown prize " + prize.container);
      // Ranks start at 1, and both ends belong to the range: from 1 to 1 is a prize for the winner
      // alone.
      Demand(prize.rankFrom >= 1 && prize.rankFrom <= prize.rankTo, file,
             "has a prize with an invalid range of ranks");
    }
  }
  // Generic because weapons and armour have different settings, but both lists pair an item with a
  // record that has TournamentOnly. Gear without that mark passes.
  const auto demandWinnable = [&](const auto& gear) {
    for (const auto& [item, settings] : gear)
      Demand(!settings.TournamentOnly || prizes.contains(item.ItemId), file,
             "has no prize with " + item.ItemId);
  };
  demandWinnable(weapons_);
  demandWinnable(Tagged<BodyPartItem>("BodyPartItem"));
  for (const auto& reward : content_.backend.rules.dailyRewards) {
    for (const CrateOptionItem& gift : reward.items)
      Need(Find(gift.ItemID) != nullptr, "economy/rules",
           "has a daily gift with the unknown item " + gift.ItemID);
  }
}
