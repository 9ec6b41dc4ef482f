// Items of the catalogue are converted to records for each kind.
#include "engine/storage/resources.h"
#include "game/account/catalogue/morkin_settings.h"
#include "game/account/character/customization.h"
#include "tests/game/account/store_test.h"

namespace {

class StoreCatalogueTest : public StoreTest {
 protected:
  // The reference lets a test add contents to the new item in the same statement. The price of 5
  // GD is given to each item and reappears in the checks of merged prices.
  CatalogItem& Add(const std::string& id, std::vector<std::string> tags, const std::string& data = "{}") {
    CatalogItem item;
    item.ItemId = id;
    item.DisplayName = "name of " + id;
    item.Tags = std::move(tags);
    item.CustomData = data;
    item.VirtualCurrencyPrices = {{"GD", 5}};
    return economy.items.emplace_back(std::move(item));
  }
  static CatalogItem::Contents Contents(std::vector<std::string> ids, PriceTable currencies = {}) {
    return {std::make_shared<std::vector<std::string>>(std::move(ids)), std::move(currencies)};
  }
  void LoadCatalogue() {
    // Tests change the list of items directly, so the index has to be rebuilt before the client
    // loads the catalogue.
    economy.Index();
    SignIn();
    Load();
  }
  template <class T>
  static std::vector<std::shared_ptr<T>> List(const std::string& key) {
    std::vector<std::shared_ptr<T>> list;
    // A missing key fails the test but still returns an empty list. Callers therefore use at(0),
    // which throws instead of reading past the end.
    EXPECT_TRUE(PlayFabManager::Instance()->TryGetItemInitSettings(key, list)) << key;
    return list;
  }
};

TEST_F(StoreCatalogueTest, ItemsAreSortedIntoListsByKind) {
  economy.items.clear();
  // Several tags match: the first rule applies.
  Add("gun", {"Kestrun", "Weapon", "Skin"}, R"({"GunID": 7, "ItemID": "other"})");
  Add("sign", {"Killsign"});
  // The price in the data is merged with the one of the catalogue, so both CS 3 and GD 5 are
  // expected.
  Add("vest", {"Quorl", "BodyPartItem"}, R"({"VirtualCurrencyPrices": {"CS": 3}})");
  Add("medkits", {"ContainerItem"});
  // The icon in the data is used for prizes but not for ordinary containers, so it stays empty
  // here.
  Add("box", {"Container", "BlackMarket"}, R"({"PreviewIcon": "ignored"})").Container = Contents({"gun"});
  // The item also has the tag of a pack, but the rule for containers comes first, and the list of
  // packs holds just the two others.
  Add("prize", {"Container", "GameOn", "Pack"}, R"({"PreviewIcon": "cup", "TakeDescFromItems": false})")
      .Container = Contents({"gun"});
  Add("crate", {"Crate"});
  // The 100 GD become the pack's gold and add "item_gold" to its items. An amount of zero adds
  // nothing.
  Add("pack", {"Pack"}).Container = Contents({"gun"}, {{"GD", 100}, {"CS", 0}});
  // Gold that is named in the data instead of the currencies sets the count but adds no item.
  Add("bundle", {"Pack"}, R"({"GoldsCount": 4})").Bundle = Contents({"gun"});
  // The id in the data is replaced by the item's own, as with the gun above.
  Add("boost", {"Boost"}, R"({"PurchaseId": "other"})").Consumption = CatalogItem::Consumable{{}, 60, {}};
  // The second score doesn't fit into 32 bits, so it shows that the scores are kept as 64-bit
  // numbers.
  Add("levels", {"ScoresToLevelUp"}, R"({"2": 100, "3": 5000000000})");
  Add("leagues", {"RangeOfLeague"}, R"([{"Name": "Bronze"}, {"Name": "Silver", "InitialRating": 100}])");
  Add("hero", {"Character"}, R"({"Uid": "Character_02", "BodyArmor": {"Items": [{"Uid": "vest"}]}})");
  Add("paint", {"Skin"}, R"({"Prefix": "p"})");
  Add("AwardBoxes", {}, R"([[{"AwardType": "Golds"}]])");
  // An item without a known tag is skipped, even though its data can't be parsed.
  Add("unknown", {"Stranger"}, "no JSON");
  LoadCatalogue();

  const auto gun = List<GunInitSettings>("Weapon").at(0);
  EXPECT_EQ(std::tie(gun->ItemID, gun->GunName, gun->GunID, gun->UniverseName),
            std::tuple("gun", "name of gun", 7, "KESTRUN"));
  EXPECT_EQ(List<KillsignInitSettings>("Killsign").at(0)->ItemID, "sign");
  const auto vest = List<BodyPartItem>("BodyPartItem").at(0);
  EXPECT_EQ(vest->VirtualCurrencyPrices, (PriceTable{{"CS", 3}, {"GD", 5}}));
  EXPECT_EQ(vest->UniverseName, "CORRAN_VS_GRAVEMOOR");
  EXPECT_EQ(List<ConsumableInitSettings>("Consumables").at(0)->ItemID, "medkits");
  const auto box = List<ContainerInitSettings>("Containers").at(0);
  EXPECT_EQ(std::tie(box->PreviewIcon, box->takeDescFromItems, box->isBlackMarket),
            std::tuple("", true, true));
  const auto prize = List<ContainerInitSettings>("GameOnContainers").at(0);
  EXPECT_EQ(std::tie(prize->PreviewIcon, prize->takeDescFromItems), std::tuple("cup", false));
  EXPECT_EQ(List<CrateInitSettings>("Crates").at(0)->ItemID, "crate");
  const auto packs = List<PackInitSettings>("Packs");
  ASSERT_EQ(packs.size(), 2u);
  EXPECT_EQ(packs[0]->GoldsCount, 100);
  EXPECT_THAT(packs[0]->Items, testing::ElementsAre("gun", "item_gold"));
  // The gold was also added to the contents of the catalogue's item, so both lists agree.
  EXPECT_EQ(*Store().GetItemFromCatalog("pack")->Container->items, packs[0]->Items);
  EXPECT_EQ(packs[1]->GoldsCount, 4);
  EXPECT_THAT(packs[1]->Items, testing::ElementsAre("gun"));
  Store().ForgetPack("pack");
  // Forgetting a pack that is already gone has no effect on the others.
  Store().ForgetPack("pack");
  EXPECT_THAT(List<PackInitSettings>("Packs"), testing::ElementsAre(packs[1]));
  const auto boost = List<BoostInitSettings>("Boosts").at(0);
  EXPECT_EQ(std::tie(boost->PurchaseId, boost->UsagePeriod), std::tuple("boost", std::optional(60u)));
  EXPECT_EQ(List<SkinDataItem>("Skin").at(0)->Uid, "paint");
  EXPECT_EQ(Store().AwardBoxes.at(0).at(0).AwardType, "Golds");

  std::vector<std::int64_t> scores;
  EXPECT_TRUE(PlayFabManager::Instance()->TryGetScoresToLevelUp({2, 3}, scores));
  EXPECT_THAT(scores, testing::ElementsAre(100, 5000000000));
  // The first league has no initial rating and covers everything below the next one, so 99 is
  // still Bronze and 100 would be the first Silver rating.
  EXPECT_EQ(PlayFabManager::Instance()->TryGetLeague(99)->Name, "Bronze");

  const auto hero = List<CustomizationCharacter>("Character").at(0);
  // The data names the vest by its id alone, and loading replaces this by the very object from the
  // list of body parts.
  EXPECT_EQ(hero->BodyArmor.Items.at(0), vest);
  EXPECT_EQ(Customization::CharacterData()->Characters.back(), hero);
}

TEST_F(StoreCatalogueTest, AnInvalidItemDoesntAffectOthers) {
  economy.items.clear();
  // Each of these items fails in its own way: broken JSON, a number given as text, no contents,
  // contents without a list, and a null entry. Each must be dropped alone, so the last gun is
  // still loaded.
  Add("broken", {"Weapon"}, "{");
  Add("wrong", {"Weapon"}, R"({"GunID": "seven"})");
  Add("empty", {"Container"});
  Add("hole", {"Container"}).Container = CatalogItem::Contents{nullptr, {}};
  Add("nobody", {"Character"}, R"({"BodyArmor": {"Items": [null]}})");
  Add("gun", {"Weapon"});
  LoadCatalogue();
  EXPECT_EQ(List<GunInitSettings>("Weapon").size(), 1u);
  EXPECT_TRUE(List<ContainerInitSettings>("Containers").empty());
}

TEST_F(StoreCatalogueTest, TheFirstKnownTagDecidesTheUniverse) {
  // The order of the store's rules decides, not the order of the tags: Kestrun wins although it's
  // second in the list.
  EXPECT_EQ(PlayFabStore::GetUniverseName({"Quorl", "Kestrun"}), "KESTRUN");
  EXPECT_EQ(PlayFabStore::GetUniverseName({"Weapon", "VK"}), "ULVAR_DRANSK");
  EXPECT_EQ(PlayFabStore::GetUniverseName({"Weapon"}), "");
}

TEST_F(StoreCatalogueTest, TheCataloguesMonsterSettingsReplaceTheFile) {
  Resources::Add("Configs/Morkins", std::make_shared<TextResource>(R"({"CantGoOnWallWave": 1})"));
  Add("MorkinSettings", {}, R"({"CantGoOnWallWave": 2})");
  EXPECT_EQ(Store().MorkinSettings().CantGoOnWallWave, 1);  // the first value is cached
  LoadCatalogue();
  // Loading the catalogue doesn't touch the cached value. GetMorkinData is what replaces it, so
  // the order of these calls matters.
  EXPECT_EQ(Store().MorkinSettings().CantGoOnWallWave, 1);
  Store().GetMorkinData();
  EXPECT_EQ(Store().MorkinSettings().CantGoOnWallWave, 2);
}

TEST_F(StoreCatalogueTest, ErrorsAreReportedExceptTheRateLimit) {
  std::vector<std::string> heard;
  Store().OnPlayFabError.Add([&](const std::string& message) { heard.push_back(message); });
  // Too many requests is a passing state, so the listeners don't hear of it.
  Store().OnPlayFabCallbackError({429, BackendError::kTooManyRequests, "slower", {}});
  Store().OnPlayFabCallbackError({400, BackendError::kRefused, "no", {}});
  EXPECT_THAT(heard, testing::ElementsAre("no"));
}

}
