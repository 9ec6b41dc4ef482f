// What the player doesn't have yet, and how Wallet grants things.
#include "game/account/wallet.h"

#include "tests/game/account/store_test.h"

namespace {

// The catalogue is changed before the player signs in and loads, so the rifle and the armour each
// list three skins in these tests. The edits have to come before Index, and Index before SignIn.
class WalletTest : public StoreTest {
 protected:
  static constexpr const char* kArmor = "Kestrun::BodyArmor::Armor2";  // available from level 3

  void SetUp() override {
    for (CatalogItem& item : economy.items) {
      if (item.ItemId == "rifle" || item.ItemId == kArmor) {
        Json data = Json::parse(item.CustomData);
        // The unknown skin must be passed over: the tests below expect at most skin_a and skin_b
        // among the missing ones.
        data["Skins"] = {"skin_a", "skin_b", "skin_gone"};  // the last one isn't in the catalogue
        item.CustomData = JsonText(data);
      }
    }
    economy.Index();
    SignIn();
    Load();
  }
  // Puts a weapon state straight into the loaded profile, without a purchase. Two calls would add
  // two states for the same rifle.
  void OwnRifle(int blueprints) {
    auto rifle = std::make_shared<WeaponState>();
    rifle->ItemID = "rifle";
    rifle->GunID = kRifle;
    rifle->Blueprints = blueprints;
    Profile()->Weapons.push_back(rifle);
  }
  Wallet wallet;
};

TEST_F(WalletTest, TheWalletKnowsHowManyBlueprintsAreMissing) {
  const std::size_t weapons = Profile()->Weapons.size();
  EXPECT_EQ(wallet.GetActualBlueprintId(), "rifle");  // asking doesn't create a state for the weapon
  EXPECT_EQ(Profile()->Weapons.size(), weapons);
  EXPECT_TRUE(wallet.GetActualBlueprintIds().empty());
  EXPECT_FALSE(wallet.GetBlueprintCountById("rifle"));
  // Without a state for the rifle there is nothing to cap against, so the 5 come back unchanged.
  EXPECT_EQ(wallet.CapBlueprintsCount(5, "rifle"), 5);

  OwnRifle(8);
  EXPECT_EQ(wallet.GetActualBlueprintIds(), Wallet::Ids{"rifle"});
  // The pair is what the player has and what the weapon needs. With 8 of 10 there is room for 2,
  // so a grant of 5 is cut to 2 while a grant of 1 fits.
  EXPECT_EQ(wallet.GetBlueprintCountById("rifle"), (std::array{8, 10}));
  EXPECT_EQ(wallet.CapBlueprintsCount(5, "rifle"), 2);
  EXPECT_EQ(wallet.CapBlueprintsCount(1, "rifle"), 1);

  Profile()->Weapons.back()->Blueprints = 10;
  EXPECT_TRUE(wallet.EnoughBlueprints("rifle"));
  EXPECT_TRUE(wallet.EnoughBlueprints());  // the armour is still locked, so it doesn't count
  // Level 3 unlocks the armour. The order of the next three checks matters: the list of ids is
  // empty until GetActualBlueprintId has created the state.
  Profile()->Progress.CurrentLevel = 3;
  EXPECT_EQ(wallet.GetActualBodyPartBlueprintIds(), Wallet::Ids());
  EXPECT_EQ(wallet.GetActualBlueprintId(), kArmor);  // this creates a state for the armour
  EXPECT_EQ(wallet.GetActualBodyPartBlueprintIds(), Wallet::Ids{kArmor});
}

TEST_F(WalletTest, GunsThatLackOnlyOneSkinAreLeftOut) {
  Profile()->Progress.CurrentLevel = 3;
  EXPECT_EQ(wallet.GetActualSkinIds().Get("rifle"), (Wallet::Ids{"skin_a", "skin_b"}));
  Store().PurchasePlayFabItem("skin_a", "GD", 40);
  PlayFrame();
  const auto missing = wallet.GetActualSkinIds();
  // The rifle now lacks just skin_b, so it drops out of the map. The armour also lacks one skin
  // but stays, and asking for the rifle by its id still names the skin.
  EXPECT_FALSE(missing.Contains("rifle"));
  EXPECT_EQ(missing.Get(kArmor), Wallet::Ids{"skin_b"});
  EXPECT_EQ(wallet.GetActualSkinIdsByWeaponId("rifle"), Wallet::Ids{"skin_b"});
  EXPECT_EQ(wallet.GetItemIdBySkinId("skin_b"), "rifle");
  EXPECT_TRUE(wallet.HaveWeaponByItemId("skin_a"));
}

TEST_F(WalletTest, CratesGrantWhatWasDrawn) {
  std::string answers;
  // Plays a moment after each crate so that its answer is recorded before the next one is opened.
  const auto open = [&](std::vector<CrateOptionItem> items) {
    wallet.AddCrateItems(
        "Crate_gold", items, false, [&] { answers += "yes "; },
        [&](const BackendError&) { answers += "no "; });
    Play(0.1f);
  };
  open({{"item_gold", "", CratesSlotTypes::Golds, 25}, {"rifle", "", CratesSlotTypes::Blueprint, 0}});
  // 1000 less 90 plus the 25 drawn makes 935. The blueprint entry with an amount of 0 doesn't make
  // the crate fail.
  EXPECT_EQ(OtherDevice().Balance("GD"), 1000 - 90 + 25);
  open({{"skins", "skin_a", CratesSlotTypes::Skin, 1}});
  EXPECT_TRUE(OtherDevice().Owns("skin_a"));
  open({{"item_gold", "", CratesSlotTypes::Golds, 9999}});
  EXPECT_EQ(answers, "yes yes no ");
  // An amount of 0 calls neither callback; either one would add an exclamation mark.
  wallet.AddItem(
      "Blueprint", "rifle", 0, "", [&] { answers += "!"; }, [&](const BackendError&) { answers += "!"; });
  Play(0.1f);
  EXPECT_EQ(answers, "yes yes no ");
}

TEST_F(WalletTest, TheCrateOfALeagueCanContainASkin) {
  Store().MatchEnded(1, 0, 0, true, 150);
  wallet.AddLeagueCrateItems("Crate_gold", {{"rifle", "skin_a", CratesSlotTypes::Skin, 1}}, {}, {});
  Play(0.1f);
  EXPECT_TRUE(OtherDevice().Owns("skin_a"));
}

TEST_F(WalletTest, ChangesAreSentInOnePush) {
  Profile()->Progress.Parts = 7;
  wallet.PushAll();
  Play(2);
  Profile()->Info.City = "unpushed";
  OwnRifle(1);
  wallet.PushAll();
  Play(2.9f);
  const auto parts = [this] {
    return OtherDevice().Stored<PlayerSettingsData::PlayerProgress>("Progress").Parts;
  };
  // 4.9 seconds have passed since the first PushAll and 2.9 since the second, and nothing has been
  // stored yet. Another 0.2 seconds are enough.
  EXPECT_EQ(parts(), 0);
  Play(0.2f);
  EXPECT_EQ(parts(), 7);
  // With no settings at all, pushing must do no harm and the blueprint query gives an empty id.
  Store().SetPlayerSettings(nullptr);
  wallet.PushAll();
  EXPECT_EQ(wallet.GetActualBlueprintId(), "");
}

}
