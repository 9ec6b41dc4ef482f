/*
 * Checks the game's economy, and also the checker that looks for mistakes in it. The tables list
 * faults, each with a function that plants one mistake in a fresh copy of the economy. EachIsFound
 * then expects CheckEconomy to complain about the right item in the right words. The other tests
 * read the unchanged economy: it must have no complaints, offer the store's products, and have
 * sensible upgrades and translated names. The last one removes items and looks at what is left of
 * the offers.
 */
#include "content/economy/check.h"
#include "content/texts.h"
#include "tests/support/world_test.h"

namespace {

// The tables below use this prefix in their initialisers. Globals of one file are initialised from
// top to bottom, so it has to stay above them.
const std::string kStore = "com.orvanta.inc.kestrunshooter.";

CatalogItem& Item(EconomyContent& content, const std::string& id) {
  // Find gives read-only access, so its result is turned into an index for the changeable list: a
  // pointer to the fourth item minus a pointer to the first gives 3. The id must exist, because a
  // null pointer has no place in the list.
  return content.backend.items.at(
      static_cast<std::size_t>(content.backend.Find(id) - &content.backend.items[0]));
}

// Changes a value in an item's custom data. `place` is a path such as "/Options/0/Probability".
void Set(EconomyContent& content, const std::string& id, const std::string& place, const Json& value) {
  CatalogItem& item = Item(content, id);
  Json data = Json::parse(item.CustomData);
  // A member that doesn't exist yet is created on the way. That is how the faults add misspelt
  // members such as "/Dammage", while a path to an existing member replaces its value, whatever
  // its type was.
  data[Json::json_pointer(place)] = value;
  item.CustomData = JsonText(data);
}

void Remove(EconomyContent& content, const std::string& id) {
  std::erase_if(content.backend.items, [&](const CatalogItem& item) { return item.ItemId == id; });
  // Erasing shifts the items behind the gap, so the index has to be built again before anything is
  // looked up.
  content.backend.Index();
}

void Hold(std::optional<CatalogItem::Contents>& contents, std::vector<std::string> items) {
  // The old contents are dropped as a whole, currencies included, so an empty list really leaves
  // an offer with nothing in it. The list is a new one too, so the economy from which this one was
  // copied keeps its own.
  contents.emplace().items = std::make_shared<std::vector<std::string>>(std::move(items));
}

// Copies of the economy share these records. Returns a separate copy, which can be changed.
template <class Record>
Record& Own(std::shared_ptr<Record>& shared) {
  // Without this step, a change would reach the economy that all the tests' copies are made from,
  // and the faults after it would start from a damaged one. Only this record is copied: anything
  // it shares through pointers of its own stays shared.
  shared = std::make_shared<Record>(*shared);
  return *shared;
}

// A mistake and the complaint it must lead to. The id has to match exactly, while `complaint` need
// only be a part of the text. `plant` may change its economy freely, as each fault gets its own
// copy.
struct Fault {
  std::string itemId, complaint;
  std::function<void(EconomyContent&)> plant;
};

// kPlayer isn't an item. Complaints about the profile of new players carry it in place of an
// item's id.
const std::string kRifle = "kestrun_rifle_002", kVest = "Kestrun::BodyArmor::Armor2",
                  kSkin = "Kestrun::WeaponSkin::GunID16::Flames", kPlayer = "Configs/PlayerState";

// Mistakes that any kind of item can have. Misspelt members are tried both at the top of the
// custom data and inside an upgrade level, because the check has to descend into nested records.
// The second kestrun_rifle_002 is a full copy, so nothing but its id gives it away.
const std::vector<Fault> kItemFaults{
    {kRifle, "exists twice", [](auto& c) { c.backend.items.push_back(Item(c, kRifle)); }},
    {kRifle, "no class", [](auto& c) { Item(c, kRifle).ItemClass = ""; }},
    {kRifle, "isn't readable English", [](auto& c) { Item(c, kRifle).DisplayName = "weapon_name_16"; }},
    {kRifle, "has no translations", [](auto& c) { Item(c, kRifle).Description = "Not translated."; }},
    {kRifle, "no PreviewIcon", [](auto& c) { Set(c, kRifle, "/PreviewIcon", ""); }},
    {kRifle, "no Rarity", [](auto& c) { Set(c, kRifle, "/Rarity", 9); }},
    {kRifle, "unknown member Dammage", [](auto& c) { Set(c, kRifle, "/Dammage", 50); }},
    {kRifle, "unknown member Parst", [](auto& c) { Set(c, kRifle, "/Upgrade/0/Parst", 5); }},
    {kRifle, "invalid data", [](auto& c) { Set(c, kRifle, "/Damage", "much"); }},
    {"prize_fighter", "unknown item nothing",
     [](auto& c) { Hold(Item(c, "prize_fighter").Container, {"nothing"}); }},
};

// Mistakes in weapons, armor, skins and characters. Many of them break a relation between two
// records, so the complaint can name something other than what was changed: removing
// quorl_knuckles_001 is reported under Configs/Weapons, which then lacks gun 34. A renamed item is
// reported under its new id, such as "Flames". Entry 16 of the weapons belongs to kRifle. The new
// values are chosen to fall outside a rule, as a MaxSpread of 40 does where 25 is the limit.
const std::vector<Fault> kGearFaults{
    {kRifle, "no weapon template", [](auto& c) { Set(c, kRifle, "/GunID", 999); }},
    {kRifle, "no KS_Rifle_9", [](auto& c) { c.weapons[16].Template = "KS_Rifle_9"; }},
    {kRifle, "unknown Type", [](auto& c) { c.weapons[16].Type = "Snipper"; }},
    {kRifle, "shares its GunID", [](auto& c) { Set(c, kRifle, "/GunID", 4); }},
    {kRifle, "Range > EffectiveRange", [](auto& c) { Set(c, kRifle, "/EffectiveRange", 75); }},
    {kRifle, "FireRate and ReloadTime", [](auto& c) { Set(c, kRifle, "/FireRate", 0); }},
    {kRifle, "BaseSpread <= MaxSpread <= 25", [](auto& c) { Set(c, kRifle, "/MaxSpread", 40); }},
    {kRifle, "needs a TrialPrice", [](auto& c) { Set(c, kRifle, "/TrialPrice", 0); }},
    {kRifle, "needs upgrade levels", [](auto& c) { Set(c, kRifle, "/Upgrade", Json::array()); }},
    {kRifle, "price of all its blueprints", [](auto& c) { Set(c, kRifle, "/AccelerateNowPrice", 500); }},
    {"vk_rifle_003", "players can earn", [](auto& c) { Set(c, "vk_rifle_003", "/Damage", 26); }},
    {"Quorl::BodyArmor::Armor5Corran", "players can earn",
     [](auto& c) { Set(c, "Quorl::BodyArmor::Armor5Corran", "/Amount", 42); }},
    {"kestrun_knife_001", "BulletsPerClip of -1",
     [](auto& c) { Set(c, "kestrun_knife_001", "/BulletsPerClip", 5); }},
    {"grenade_frag", "BulletsPerClip of 1", [](auto& c) { Set(c, "grenade_frag", "/Infinite", false); }},
    {"quorl_grimstave_001", "explosions: at most 12",
     [](auto& c) { Set(c, "quorl_grimstave_001", "/Range", 60); }},
    {"kestrun_rifle_001", "from 40 to 60", [](auto& c) { Set(c, "kestrun_rifle_001", "/Range", 80); }},
    {"kestrunShooter_weapon_38", "GunID 38",
     [](auto& c) { Set(c, "kestrunShooter_weapon_38", "/GunID", 38); }},
    {"Configs/Weapons", "lacks gun 34", [](auto& c) { Remove(c, "quorl_knuckles_001"); }},
    {kSkin, "begins with \"_skin\"", [](auto& c) { Set(c, kSkin, "/Prefix", "flames"); }},
    {kSkin, "hardly visible on vk_knife_001", [](auto& c) { Set(c, "vk_knife_001", "/Skins/0", kSkin); }},
    {kSkin, "dotted Version", [](auto& c) { Set(c, kSkin, "/Version", "2"); }},
    {"Flames", "isn't named", [](auto& c) { Item(c, kSkin).ItemId = "Flames"; }},
    {"Armor2", "isn't named", [](auto& c) { Item(c, kVest).ItemId = "Armor2"; }},
    {"Kestrun::BodySkin::Armor2::Desert", "only be sold for Golds",
     [](auto& c) { Item(c, "Kestrun::BodySkin::Armor2::Desert").VirtualCurrencyPrices = {{"CS", 400}}; }},
    {"image_killsign_07", "only be sold for Golds",
     [](auto& c) { Item(c, "image_killsign_07").VirtualCurrencyPrices = {{"CS", 1000}}; }},
    {"image_killsign_07", "is missing", [](auto& c) { Remove(c, "image_killsign_07"); }},
    {"image_killsign_00", "so it must be free",
     [](auto& c) { Item(c, "image_killsign_00").VirtualCurrencyPrices["GD"] = 5; }},
    {"Character_13", "is missing from", [](auto& c) { Remove(c, "Character_13"); }},
    {"Character_13", "and also in Configs",
     [](auto& c) { Own(c.characters.Characters[0]).Uid = "Character_13"; }},
    {"Character_01", "the same Name", [](auto& c) { Own(c.characters.Characters[0]).Name = "Renn"; }},
    {"Character_17", "isn't Visible",
     [](auto& c) {
       // The reference matters: Own replaces the pointer it is given, and with a copy of the
       // pointer the economy would stay as it was.
       for (auto& one : c.characters.Characters) {
         if (one->Uid == "Character_17") Own(one).UniverseName = "CORRAN_VS_GRAVEMOOR";
       }
     }},
    {"Character_01", "too few primary",
     [](auto& c) { Own(c.characters.Characters[0]).PrimaryWeapon.Items.resize(7); }},
    {"Character_01", "no melee weapon", [](auto& c) { Own(c.characters.Characters[0]).Melee.Items.clear(); }},
    {"Character_01", "chest, legs and head",
     [](auto& c) { Own(c.characters.Characters[0]).LegsArmor.Items.clear(); }},
    {"Character_01", "bots wear: Kestrun::Hair::Hair5",
     [](auto& c) { Own(c.characters.Characters[0]).Hair.Items.pop_back(); }},
    {"sundral_pistols_003", "any character's list",
     [](auto& c) { Own(c.characters.Characters[1]).PrimaryWeapon.Items.pop_back(); }},
};

// Mistakes in what a new player starts with. The profile and the items have to agree, so faults
// are planted on both sides: an item gets a higher level or needs blueprints, or the profile loses
// the record of something it wears. Swapping two loadouts keeps both intact but puts each in the
// other's place.
const std::vector<Fault> kPlayerFaults{
    {kPlayer, "still locked", [](auto& c) { Set(c, "kestrun_rifle_001", "/LevelToUnlock", 2); }},
    {kPlayer, "in the loadout for it",
     [](auto& c) { std::swap(c.newPlayer.Loadouts[1], c.newPlayer.Loadouts[2]); }},
    {kPlayer, "lacks LegsArmor", [](auto& c) { Own(c.newPlayer.Loadouts[0]).ArmorSet.Erase("LegsArmor"); }},
    {kPlayer, "one slot for MedKit", [](auto& c) { c.newPlayer.Slots.Erase("MedKit"); }},
    {kPlayer, "wears kestrun_rifle_001, which needs",
     [](auto& c) {
       // The loadout still wears the rifle with GunID 1, but the player no longer has a state for
       // it.
       std::erase_if(c.newPlayer.Weapons, [](const auto& state) { return state->GunID == 1; });
     }},
    {kPlayer, "wears sundral_rifle_001, which needs",
     [](auto& c) { Set(c, "sundral_rifle_001", "/BlueprintsNeeded", 10); }},
    {kPlayer, "wears Kestrun::BodyArmor::Armor1, which needs",
     [](auto& c) { c.newPlayer.Items.Erase("Kestrun::BodyArmor::Armor1"); }},
    {kPlayer, "state of BoostDamage", [](auto& c) { c.newPlayer.Items.Erase("BoostDamage"); }},
    {"economy/rules", "too few Golds", [](auto& c) { c.backend.rules.startBalances["GD"] = 10; }},
};

// Mistakes in crates, prizes, black-market containers, boosts and packs. The fault with "sum is
// 99" shows how values depend on each other: the probabilities of a crate must add up to 100, and
// the first option of Crate_supply_1 has 65, so 64 leaves 99. Whoever changes that crate has to
// adapt this number. A price of 0 in GD still counts as a second currency.
const std::vector<Fault> kOfferFaults{
    {"Crate_supply_1", "one free crate",
     [](auto& c) { Item(c, "Crate_supply_1").VirtualCurrencyPrices.Clear(); }},
    {"Crate_supply_1", "exactly one currency",
     [](auto& c) { Item(c, "Crate_supply_1").VirtualCurrencyPrices["GD"] = 0; }},
    {"Crate_supply_1", "sum is 99", [](auto& c) { Set(c, "Crate_supply_1", "/Options/0/Probability", 64); }},
    {"prize_fighter", "without contents", [](auto& c) { Item(c, "prize_fighter").Container.reset(); }},
    {"prize_champion", "more than once",
     [](auto& c) { Hold(Item(c, "prize_champion").Container, {"credits_pack", "credits_pack"}); }},
    {"prize_champion", "money, which its list",
     [](auto& c) { Item(c, "prize_champion").Container->currencies["GD"] = 300; }},
    {"MainMenuInFocus", "offers kestrunShooter_weapon_38",
     [](auto& c) { Hold(Item(c, kStore + "packcurrency01").Bundle, {}); }},
    {"bm_dockside", "the class \"BMContainer\"",
     [](auto& c) { Item(c, "bm_dockside").ItemClass = "Market"; }},
    {"bm_back_room", "same price in Golds",
     [](auto& c) { Item(c, "bm_back_room").VirtualCurrencyPrices["GD"] = 50; }},
    {"bm_dockside", "24 hours", [](auto& c) { Item(c, "bm_dockside").Consumption.reset(); }},
    {"bm_dockside", "can't show", [](auto& c) { Hold(Item(c, "bm_dockside").Container, {kSkin}); }},
    {"economy/containers", "two black-market",
     [](auto& c) {
       // One missing container isn't enough for this complaint, which is about their number. So it
       // is reported under economy/containers and not under one of the ids.
       for (const char* id : {"bm_dockside", "bm_back_room", "bm_grave_goods"}) Remove(c, id);
     }},
    {kStore + "doublexp01", "never ends",
     [](auto& c) { Item(c, kStore + "doublexp01").Consumption.reset(); }},
    {kStore + "boostpack01", "one damage and one experience",
     [](auto& c) {
       // Both are experience boosts, so the pack has two of one kind and no damage boost.
       Hold(Item(c, kStore + "boostpack01").Bundle, {kStore + "doublexp01", kStore + "doublexp02"});
     }},
    {"pack_welcome", "empty pack", [](auto& c) { Hold(Item(c, "pack_welcome").Bundle, {}); }},
    {"pack_welcome", "both GD and CS",
     [](auto& c) { Item(c, "pack_welcome").Bundle->currencies.Erase("CS"); }},
    {"pack_welcome", "neither free nor", [](auto& c) { Set(c, "pack_welcome", "/IsFree", false); }},
    {"pack_welcome", "must be BuyOneTime", [](auto& c) { Set(c, "pack_welcome", "/BuyOneTime", false); }},
    {"MainMenuPack", "can't be given away", [](auto& c) { Set(c, "MainMenuPack", "/IsFree", true); }},
    {"medkit_pack_big", "price in Golds",
     [](auto& c) { Item(c, "medkit_pack_big").VirtualCurrencyPrices.Clear(); }},
    {"grenade_pack_big", "same slotPrice", [](auto& c) { Set(c, "grenade_pack_big", "/slotPrice", 5); }},
    {"medkit_pack_small", "gives nothing",
     [](auto& c) { Set(c, "medkit_pack_small", "/packItemID", "MedKits"); }},
};

// Mistakes in tables, where a path begins with the index of a row: "/2" is Silver and "/3" is Gold
// in RangeOfLeague. Limits are tried from both sides where there are two, as with a Count of 0 and
// of 41 for a range from 1 to 40. Resizing the bots to 7 hits the limit exactly, because there
// must be more than seven.
const std::vector<Fault> kTableFaults{
    {"ScoresToLevelUp", "for level 100", [](auto& c) { Set(c, "ScoresToLevelUp", "/100", 5); }},
    {"economy/levels", "nothing at level 5",
     [](auto& c) {
       // Moves everything that unlocks at level 5 to level 6, which leaves level 5 without a
       // reward. Changing one item's text inside the loop is fine, as the list itself keeps its
       // size.
       for (CatalogItem& item : c.backend.items) {
         // With false as the last argument, text that isn't JSON gives a discarded value instead
         // of an exception. is_object() then skips the item.
         Json data = Json::parse(item.CustomData, nullptr, false);
         if (data.is_object() && data.value("LevelToUnlock", 0) == 5)
           Set(c, item.ItemId, "/LevelToUnlock", 6);
       }
     }},
    {"RangeOfLeague", "begin at a rating of 0",
     [](auto& c) { Set(c, "RangeOfLeague", "/0/InitialRating", 5); }},
    {"RangeOfLeague", "higher InitialRating for Silver",
     [](auto& c) { Set(c, "RangeOfLeague", "/2/InitialRating", 16); }},
    {"RangeOfLeague", "Gold needs a welcome crate",
     [](auto& c) { Set(c, "RangeOfLeague", "/3/WelcomeReward", ""); }},
    {"RangeOfLeague", "Gold needs a welcome crate",
     [](auto& c) { Set(c, "RangeOfLeague", "/3/WelcomeReward", "Crate_free_1"); }},
    {"AwardBoxes", "Frequency below 1", [](auto& c) { Set(c, "AwardBoxes", "/0/0/Frequency", 0); }},
    {"AwardBoxes", "more Golds than", [](auto& c) { Set(c, "AwardBoxes", "/0/0/Amount", 5000); }},
    {"AwardBoxes", "isn't a blueprint in each box",
     [](auto& c) { Set(c, "AwardBoxes", "/0/3/AwardType", "Blueprint"); }},
    {"MorkinsWaves", "RepeatCount below 1", [](auto& c) { Set(c, "MorkinsWaves", "/0/RepeatCount", 0); }},
    {"MorkinsWaves", "of none or of more than 40",
     [](auto& c) { Set(c, "MorkinsWaves", "/0/Morkins/0/Count", 0); }},
    {"MorkinsWaves", "of none or of more than 40",
     [](auto& c) { Set(c, "MorkinsWaves", "/0/Morkins/0/Count", 41); }},
    {"MorkinsWaves", "several bosses", [](auto& c) { Set(c, "MorkinsWaves", "/5/Morkins/1/Count", 2); }},
    {"MorkinsWaves", "levels that monsters don't have",
     [](auto& c) { Set(c, "MorkinsWaves", "/0/Morkins/0/MaxLevel", 7); }},
    {"Configs/Bots", "more than seven", [](auto& c) { c.bots.Bots.resize(7); }},
    {"Configs/Bots", "needs a monster", [](auto& c) { c.bots.Morkins.clear(); }},
    {"economy/tournaments", "unknown prize",
     [](auto& c) { c.tournaments.plans[0].prizes[0].container = "gold"; }},
    {"economy/tournaments", "no prize with vk_rifle_004", [](auto& c) { c.tournaments.plans.pop_back(); }},
};

// The ids are spelled out here and not read from the economy, so that a product lost from the
// economy is noticed. Each id is the prefix, a start and an end: "goldpack0" and "1" give the
// prefix followed by "goldpack01".
std::vector<std::string> StoreProducts() {
  std::vector<std::string> ids;
  const auto add = [&ids](const std::string& start, std::vector<std::string> ends) {
    for (const std::string& end : ends) ids.push_back(kStore + start + end);
  };
  add("goldpack0", {"1", "2", "3", "4", "5", "6", "7"});
  add("creditspack0", {"1", "2", "3", "4", "5", "6", "7"});
  add("doublexp0", {"1", "2", "3"});
  add("doubldmg0", {"1", "2", "3"});
  // The empty end stands for the plain product, next to the one that ends in "sale".
  add("boostpack01", {"", "sale"});
  add("pack", {"currency01", "customization01new", "quorlluxuryskins01", "quorlalternativemelee01",
               "quorlcorranarmor01", "quorlpossession01", "vkcustom01"});
  add("bannerskinflames", {"rf101", "snx101", "rf202", "snx202", "rf401", "quorl201"});
  add("bannerskinreddrag", {"rf102", "snx102", "rf201", "rf402", "snx301", "rf602", "snx502", "rf701",
                            "snx601", "rf801", "quorl101"});
  add("bannerskingambler", {"rf103", "snx103", "rf203", "snx203", "rf403", "snx303", "rf603", "snx503",
                            "rf703", "snx603", "rf803", "quorl102", "quorl202", "quorl301", "quorl401"});
  add("bannerskinpurpledrag", {"snx201", "snx302", "rf503", "snx403", "rf702", "snx602", "rf802"});
  add("bannerskin", {"cobrahexrf501", "gettorf502", "cobrahexsnx401", "gettosnx402", "camo2rf601",
                     "camo2rf501", "belcarquorl302", "belcarquorl402", "santaquorl103", "santaquorl203",
                     "santaquorl303", "santaquorl403"});
  for (const char* group : {"bannersupply0", "bannersupply_loose0", "bannersupply_dead0"})
    add(group, {"1", "2", "3"});
  return ids;
}

class EconomyTest : public WorldTest {
 protected:
  const EconomyContent shipped = ReadEconomy();

  void EachIsFound(const std::vector<Fault>& faults) {
    for (const Fault& fault : faults) {
      EconomyContent content = shipped;
      // The index is built before planting, because the plants look items up, and again
      // afterwards, because they may have added, renamed or removed some.
      content.backend.Index();
      fault.plant(content);
      content.backend.Index();
      const auto complaints = CheckEconomy(content);
      // One match is enough. A single mistake may well cause further complaints, and these are
      // ignored.
      EXPECT_TRUE(std::any_of(complaints.begin(), complaints.end(),
                              [&](const Complaint& one) {
                                return one.itemId == fault.itemId &&
                                       one.text.find(fault.complaint) != one.text.npos;
                              }))
          << fault.itemId << ": " << fault.complaint;
    }
  }
};

TEST_F(EconomyTest, TheShippedEconomyHasNoMistakes) {
  // Joined into one text, so that a failure prints all the complaints together.
  std::string lines;
  for (const Complaint& complaint : CheckEconomy(shipped)) lines += complaint.Line() + "\n";
  EXPECT_EQ(lines, "");
  EXPECT_THAT(MissingItems(shipped.backend), testing::IsEmpty());
}

TEST_F(EconomyTest, MistakesInItemsAreFound) {
  EachIsFound(kItemFaults);
}
TEST_F(EconomyTest, MistakesInGearAreFound) {
  EachIsFound(kGearFaults);
}
TEST_F(EconomyTest, MistakesInANewPlayersProfileAreFound) {
  EachIsFound(kPlayerFaults);
}
TEST_F(EconomyTest, MistakesInOffersAreFound) {
  EachIsFound(kOfferFaults);
}
TEST_F(EconomyTest, MistakesInTablesAreFound) {
  EachIsFound(kTableFaults);
}

TEST_F(EconomyTest, HasEveryProductOfTheStore) {
  const auto products = StoreProducts();
  // Guards the list itself: the groups above have 7, 7, 3, 3, 2, 7, 6, 11, 15, 7, 12 and 9 ids,
  // which makes 89.
  EXPECT_EQ(products.size(), 89u);
  for (const std::string& id : products) EXPECT_TRUE(shipped.backend.Find(id)) << id;
}

// "RF2" stands for the second primary weapon of the Kestrun scout, which is the first shotgun.
TEST_F(EconomyTest, SkinBannersSellSkinsOfTheWeaponWithTheirNumber) {
  const auto& skins = *shipped.backend.Find(kStore + "bannerskinreddragrf201")->Bundle->items;
  // Comparing the whole list also rules out a banner that sells anything besides this skin.
  EXPECT_EQ(skins, std::vector<std::string>{"Kestrun::WeaponSkin::GunID2::RedDragon"});
}

TEST_F(EconomyTest, EveryUpgradeIsWorthItsPrice) {
  for (const CatalogItem& item : shipped.backend.items) {
    if (item.ItemClass != "Weapon") continue;
    const auto gun = Json::parse(item.CustomData).get<GunInitSettings>();
    // Starts with the default values, so even the first level has to bring more damage than those.
    GunUpgradeSettings last;
    for (const GunUpgradeSettings& level : gun.Upgrade) {
      EXPECT_GT(level.Damage, last.Damage) << item.ItemId;
      EXPECT_LE(level.ReloadTime, last.ReloadTime) << item.ItemId;
      last = level;
    }
    // Upgrades are added to the weapon's own values, and a faster reload is a negative number.
    // With a ReloadTime of 2, a last level of -0.9 leaves 1.1 and passes, while -1 leaves exactly
    // half and fails.
    EXPECT_GT(gun.ReloadTime + last.ReloadTime, gun.ReloadTime / 2) << item.ItemId;
  }
}

TEST_F(EconomyTest, EveryWeaponIsNamedInThePlayersLanguage) {
  // An item's DisplayName and Description are keys into this table, so it is enough that the table
  // contains them.
  const Json texts = ReadTexts()["localization"]["English"]["localizeItems"];
  for (const CatalogItem& item : shipped.backend.items) {
    if (item.ItemClass != "Weapon") continue;
    for (const std::string& text : {item.DisplayName, item.Description})
      EXPECT_TRUE(texts.contains(text)) << "content/Localization lacks " << text;
  }
}

TEST_F(EconomyTest, RemovedItemsAreRemovedFromOffers) {
  // A copy, as LeaveOut changes the economy it is given.
  Economy economy = shipped.backend;
  LeaveOut({{"kestrun_pistols_001", "is faulty"}}, economy);
  EXPECT_FALSE(economy.Find("kestrun_pistols_001"));
  EXPECT_THAT(*economy.Find("bm_dockside")->Container->items,
              testing::Not(testing::Contains("kestrun_pistols_001")));
  // Leaving out a weapon is acceptable, so nothing is reported as missing. Compare item_gold
  // below, which is reported once it is gone.
  EXPECT_THAT(MissingItems(economy), testing::IsEmpty());
  LeaveOut({{"item_gold", "is faulty"}}, economy);
  EXPECT_THAT(MissingItems(economy), testing::ElementsAre("item_gold"));
}

}
