// Armour and looks: what is only tried on, and what is worn from then on.
#include "engine/ui/slider.h"
#include "game/backend/character/customization.h"
#include "game/framework/screens/toggle_button.h"
#include "game/hub/main_scene_connection.h"
#include "game/menu/equipment/armor_page.h"
#include "game/menu/equipment/customization_page.h"
#include "game/menu/loadout/loadout_hub.h"
#include "tests/app/on_page.h"

namespace {

using testing::HasSubstr;
using testing::Not;

// Each test opens a slot by its button, picks a row by raising the row's toggle event, and then
// compares the loadout. Raising the event works for any row, wherever it stands in the list.
class DressingTest : public OnPage {
 protected:
  DressingTest() : OnPage("Equipment") { Profile().Progress.CurrentLevel = 30; }
  void Open(const char* slot) {
    Tap(*FindByName(slot));
    Play(0.3f);
  }
};

TEST_F(DressingTest, OnlyWhatIsChosenGetsIntoTheProfile) {
  // The whole loadout as text, so that a change to any of its fields shows.
  const auto before = JsonText(Loadout());
  Open("btnCustomization");
  Tap(*FindByName("looks_hair"));
  Play(0.1f);
  for (const auto& row : Find<EquipmentCustomizationController>()->View().items.Shown()) {
    row->Get<ToggleButton>()->OnToggleButtonClick.Raise(true, nullptr);
    EXPECT_EQ(JsonText(Loadout()), before) << "only looked at: " << row->DataItem->Uid;
  }
  // Leaving the page without a purchase must drop the last look as well.
  Tap(*FindByName("btnBack"));
  Play(0.3f);
  EXPECT_EQ(JsonText(Loadout()), before);
}

TEST_F(DressingTest, ATonesAndABoughtHairstyleAreKept) {
  Open("btnCustomization");
  Tap(*FindByName("looks_hair"));
  Play(0.1f);
  const auto& rows = Find<EquipmentCustomizationController>()->View().items.Shown();
  // Finds a hairstyle that costs between 1 and 500 CS. A free one would leave no payment to check.
  const auto sold = std::ranges::find_if(rows, [](const auto& row) {
    return row->DataItem->VirtualCurrencyPrices.Get("CS") > 0 &&
           row->DataItem->VirtualCurrencyPrices.Get("CS") <= 500;
  });
  ASSERT_NE(sold, rows.end());
  // Uid and price are copied now, as the rows may be built anew once the purchase is through.
  const std::string uid = (*sold)->DataItem->Uid;
  const int price = static_cast<int>((*sold)->DataItem->VirtualCurrencyPrices.Get("CS")),
            before = Balance("CS");
  (*sold)->Get<ToggleButton>()->OnToggleButtonClick.Raise(true, nullptr);
  EXPECT_THAT(Loadout().CustomizationSet, Not(HasSubstr(uid)));
  Tap(*FindByName("btnGetNowCredits"));
  Play(1);
  // The slider's 20 is kept as the fraction 0.2, which the last check reads back from the set.
  Find<EquipmentCustomizationController>()->View().HairSlider->SetValue(20);
  Tap(*FindByName("btnBack"));
  Play(1);
  // Loads the profile again, so that the checks see what was stored and not what the page still
  // holds.
  Reload();
  EXPECT_EQ(Balance("CS"), before - price);
  EXPECT_THAT(Loadout().CustomizationSet, HasSubstr(uid));
  EXPECT_NEAR(Customization::DeserializeSet(Loadout().CustomizationSet)->HairColorFactor, 0.2f, 0.001f);
}

TEST_F(DressingTest, APieceOnTrialLeavesEveryLoadoutThatHoldsIt) {
  const std::string own = Loadout().ArmorSet.Get("BodyArmor");
  Open("BodyArmor");
  auto& page = *Find<EquipmentArmorController>();
  ASSERT_TRUE(page.Owner().Active());
  // Wants a piece with a trial price of 1 to 60 that still needs blueprints and belongs to no
  // pack.
  const auto tried = std::ranges::find_if(page.own.Shown(), [](const auto& row) {
    return row->DataItem()->TrialPrice > 0 && row->DataItem()->TrialPrice <= 60 &&
           row->DataItem()->BlueprintsNeeded > 0 && !row->DataItem()->InPack;
  });
  ASSERT_NE(tried, page.own.Shown().end());
  const std::string uid = (*tried)->DataItem()->Uid;
  const int before = Balance("GD"), price = (*tried)->DataItem()->TrialPrice;
  (*tried)->Get<ToggleButton>()->OnToggleButtonClick.Raise(true, nullptr);
  Play(0.1f);
  Tap(page.View().btnTrial);
  Play(1);
  EXPECT_EQ(Loadout().ArmorSet.Get("BodyArmor"), uid);
  EXPECT_EQ(Balance("GD"), before - price);
  EXPECT_GT(Profile().Items.Get(uid)->TrialTimestamp, 0);
  // Brings the end of the trial close instead of waiting out its full length. While the next 12
  // seconds play, the game itself must notice the end, set the timestamp back to 0 and put the
  // earlier piece on again.
  Profile().Items.Get(uid)->TrialTimestamp = In(1);
  Play(12);
  EXPECT_EQ(Profile().Items.Get(uid)->TrialTimestamp, 0);
  EXPECT_EQ(Loadout().ArmorSet.Get("BodyArmor"), own);
}

TEST_F(DressingTest, ChosenArmourIsSeenByOthers) {
  const std::string piece = "Kestrun::BodyArmor::Armor2";
  // Done before the page opens, so that its rows are built with the piece already assembled and
  // ready to be put on.
  Profile().Items.Get(piece)->Assembled = true;
  ItemProgress::Store(piece, true);
  Open("BodyArmor");
  auto& page = *Find<EquipmentArmorController>();
  const auto row =
      std::ranges::find_if(page.own.Shown(), [&](const auto& one) { return one->DataItem()->Uid == piece; });
  ASSERT_NE(row, page.own.Shown().end());
  (*row)->Get<ToggleButton>()->OnToggleButtonClick.Raise(true, nullptr);
  Play(0.1f);
  Tap(page.View().btnEquip);
  Play(1);
  Reload();
  EXPECT_EQ(Loadout().ArmorSet.Get("BodyArmor"), piece);
  // Equipping has to write the piece in two places: the slot in ArmorSet and the text of
  // CustomizationSet.
  EXPECT_THAT(Loadout().CustomizationSet, HasSubstr(piece)) << "the look that travels";
}

}
