// The store's first page, which shows the featured packs in turn.
#include "engine/picture/renderers.h"
#include "engine/ui/page_strip.h"
#include "engine/ui/text.h"
#include "game/account/catalogue/find_item.h"
#include "game/account/connection_popups.h"
#include "game/framework/texts/localization_text.h"
#include "game/menu/parts/reward_item_data.h"
#include "game/menu/parts/your_reward.h"
#include "game/menu/paying/buy_controller.h"
#include "game/menu/paying/pack_info.h"
#include "game/menu/paying/pack_offers.h"
#include "game/menu/shop/black_market.h"
#include "game/menu/shop/in_focus.h"
#include "game/menu/shop/main_sale.h"
#include "game/menu/shop/shop.h"
#include "game/menu/shop/store_main_page.h"
#include "tests/app/menu/on_page.h"
#include "tests/app/silent_service.h"

namespace {

// Opens the store for every test and then works mostly with its controllers and their views
// instead of with buttons. Time moves in two ways: Play runs the game for some seconds, while
// clock.Advance skips most of a day or more at once, which is how the items of the black market
// expire. Popups are read through Registered when their content matters, and through Find or
// Panel::Top when the question is whether one is open.
struct StoreFrontTest : OnPage {
  StoreFrontTest() : OnPage("Store") {}
};

TEST_F(StoreFrontTest, ThePressedPackIsBoughtEvenIfThePagesTurn) {
  const MainSaleView& sale = Find<MainSaleController>()->View();
  // The first page sells the welcome pack. The pause lets the strip come to rest there before the
  // pack is read.
  sale.ScrollSnap->GoTo(0);
  Play(0.7f);
  // Kept apart from the view, whose ItemData changes when the page turns.
  const auto sold = sale.BuyController->View().ItemData;
  ASSERT_EQ(sold->itemID, "pack_welcome");
  Tap(sale.BuyController->View().Button);
  ASSERT_TRUE(sale.BuyController->IsPending());
  // Turns the page while the purchase is under way, so the reward must follow the pack that was
  // pressed and not the one now shown.
  sale.ScrollSnap->Next();
  Play(3);
  auto& reward = Registered<PopupYourRewardView>();
  ASSERT_TRUE(reward.Owner().Active());
  std::map<std::string, int> golds;
  // Adds up the amounts by item, since one item may appear in the reward more than once.
  for (const CrateOptionItem& item : reward.DropedItems) golds[item.ItemID] += item.ItemCount;
  EXPECT_EQ(golds["GD"], sold->GoldsCount);
  EXPECT_EQ(golds["CS"], sold->CreditsCount);
  EXPECT_EQ(golds["WeaponKit"], 3) << "the pack must contain as many kits as its tile shows";
  EXPECT_NE(sale.BuyController->View().ItemData->itemID, "pack_welcome")
      << "the button must sell the pack on the next page";
}

TEST_F(StoreFrontTest, PagesTurnExceptUnderThePointer) {
  const MainSaleView& sale = Find<MainSaleController>()->View();
  // Compares the page before and after, so turns that lead back to the same page would go
  // unnoticed.
  const auto turnsWithin = [&](float seconds) {
    const int before = sale.ScrollSnap->CurrentIndex();
    Play(seconds);
    return sale.ScrollSnap->CurrentIndex() != before;
  };
  const Vec2 pack = sale.ScrollSnap->ScreenRect().Centre();
  EXPECT_TRUE(turnsWithin(5.1f));
  Input::FeedTouch(0, true, pack);
  EXPECT_FALSE(turnsWithin(12));
  Input::FeedTouch(0, false, pack);
  // Releasing the touch starts the wait anew: no turn in the first 4.9 seconds, but one by 5.2.
  EXPECT_FALSE(turnsWithin(4.9f));
  EXPECT_TRUE(turnsWithin(0.3f));
  // A pointer that merely rests on the pack must stop the strip as well, until it moves away.
  Input::SteerPointer(pack);
  EXPECT_FALSE(turnsWithin(12));
  Input::FeedPointer({0, 0});
  EXPECT_TRUE(turnsWithin(5.1f));
  sale.OnShowInfoClickEvent.Raise();
  EXPECT_FALSE(turnsWithin(12)) << "the strip must stay on the pack while its information is open";
}

TEST_F(StoreFrontTest, TheBlackMarketsTimeStartsAgainWhenItsItemsChange) {
  auto& pages = *Find<MenuPages>();
  // A reference to the text itself, so each check below reads what is shown at that moment.
  const auto& time = pages.Find<StoreMainPageController>()->View().TimeTextRemain->text;
  // Puts the end of the day into the minute played next. About 30 seconds of the new day have then
  // passed, which leaves roughly 23:59:30.
  clock.Advance(24 * 3600 - 30);
  Play(60);
  EXPECT_THAT(time, testing::StartsWith("23:59:")) << "the items have changed while the page was open";
  pages.GoHome();
  clock.Advance(24 * 3600);
  pages.Open<StoreMainPageController>();
  Play(1);
  EXPECT_THAT(time, testing::StartsWith("23:59:")) << "they have changed while it was closed";

  pages.GoHome();
  clock.Advance(24 * 3600);
  pages.Open<StoreMainPageController>();
  // No time passes between opening the page and showing the tab, so the request for new items is
  // still unanswered.
  pages.Find<StoreMainPageController>()->ShowSection(ShopTab::BlackMarket);
  EXPECT_TRUE(Find<PopupPending>()) << "the old items must be covered until the new ones arrive";
  Play(1);
  EXPECT_FALSE(Find<PopupPending>());
}

// The shop opens on its last tab, so the black market asks for new items before another tab replaces it.
TEST_F(StoreFrontTest, ExpiredItemsOfTheBlackMarketCoverNoOtherTab) {
  auto& pages = *Find<MenuPages>();
  pages.Find<StoreMainPageController>()->ShowSection(ShopTab::BlackMarket);
  pages.GoHome();
  clock.Advance(24 * 3600);
  pages.Open<StoreMainPageController>();
  // Changes the tab before the answer arrives. The waiting popup mustn't appear now, nor in the 2
  // seconds during which the answer comes.
  pages.Find<StoreMainPageController>()->ShowSection(ShopTab::Crates);
  EXPECT_FALSE(Find<PopupPending>());
  Play(2);
  EXPECT_FALSE(Find<PopupPending>());
}

TEST_F(StoreFrontTest, PlayersAreOnlyToldToCheckWhatTheyHaveBoughtThemselves) {
  clock.Advance(24 * 3600);
  SilenceBackend();
  // Asks for new items without any press by the player. Even after 45 seconds without an answer,
  // no panel may open.
  Find<MenuPages>()->Find<ShopController>()->View()._blackMarketController->Preload();
  Play(45);
  EXPECT_FALSE(Panel::Top());
}

// As if the answer with the items had been lost. The service then refuses to give others.
TEST_F(StoreFrontTest, TheBlackMarketShowsItemsThatTheGameHasntHeardOf) {
  // Empties the inventory on the game's side while the service keeps its own record of the items.
  Own::Store().SetUserInventory({});
  Find<MenuPages>()->Find<StoreMainPageController>()->ShowSection(ShopTab::BlackMarket);
  Play(2);
  EXPECT_FALSE(Panel::Top());
  EXPECT_FALSE(Find<PopupPending>());
  EXPECT_TRUE(Find<BlackMarketItem>());
}

TEST_F(StoreFrontTest, APackShowsTheAmountOfEachItem) {
  ShowPackWith("kestrunShooter_weapon_38");
  std::string counts;
  for (const auto& row : Registered<PopupPackInfoView>().items.Shown()) counts += row->_count->text + " ";
  // The text starts with a space because the first row, the weapon, has an empty count. The other
  // two rows show 1000 and 5000.
  EXPECT_EQ(counts, " 1000 5000 ");
}

TEST_F(StoreFrontTest, AKillSignInAPackIsLabelledAsOne) {
  ShowPackWith("Sundral::WeaponSkin::GunID6::Gambler");
  // The last row of the pack is the kill sign. It uses the label for the universe to say what kind
  // of item it is.
  const auto& bomb = *Registered<PopupPackInfoView>().items.Shown().back();
  EXPECT_EQ(bomb.Title->Get<Text>()->text + ", " + bomb.UniverseName->Get<Text>()->text, "Bomb, Kill sign");
}

TEST_F(StoreFrontTest, TheTitleOfASkinIncludesItsWeapon) {
  EXPECT_EQ(Find<InFocusController>()->View().Name->Get<Text>()->text, "Ranger: Flames");
}

TEST_F(StoreFrontTest, OwnersOfAllFeaturedItemsSeeOneOfTheirGuns) {
  // With nothing left to feature, the controller has to turn to the player's own guns. The rifle
  // below is assembled and given a skin that can be recognised.
  FindItem<PackInitSettings>("MainMenuInFocus")->Items.clear();
  const auto rifle = FindItem<GunInitSettings>("kestrunShooter_weapon_38");
  const auto state = Profile().WeaponOf(rifle->GunID);
  state->Assembled = true;
  state->SkinUid = "Kestrun::WeaponSkin::GunID19::RedDragon";
  const auto& focus = *Find<InFocusController>();
  // The item was chosen when the page opened, so the object is switched off and on to make it
  // choose again.
  focus.Owner().SetActive(false);
  focus.Owner().SetActive(true);
  Play(0.2f);
  const auto* part = focus.View().PreviewContainer->GetBelow<MeshRenderer>(true);
  // The comparison is case-sensitive, and the material spells the skin's name in small letters,
  // unlike its id.
  EXPECT_THAT(part->SharedMaterial()->Name(), testing::HasSubstr("reddragon"));
}

TEST_F(StoreFrontTest, AnItemNamesItsUniverseOnlyIfPlayersCanChooseThat) {
  const auto& info = Registered<PopupPackInfoView>();
  for (const auto& [gun, universe] : {std::pair("quorl_corran_blightpaw_001", "Corran vs Gravemoor"),
                                      // A weapon of Ulvar Dransk that Kestrun characters can use.
                                      {"vk_rifle_001", ""}}) {
    ShowPackWith(gun);
    EXPECT_EQ(info.items.Shown().front()->UniverseName->Get<Text>()->text, universe);
    // Closes the popup, so that the next gun is read from a newly opened one.
    PopupManager::Instance()->CloseAllPopups();
  }
}

TEST_F(StoreFrontTest, PacksThatCanBeBoughtAgainStay) {
  const std::string prefix = "com.orvanta.inc.kestrunshooter.";
  std::vector<InventoryItem> inventory(2);
  // The player owns both packs. The one with currency must still be offered, the other must not.
  inventory[0].ItemId = prefix + "packcurrency01", inventory[1].ItemId = prefix + "packvkcustom01";
  Own::Store().SetUserInventory(inventory);
  std::vector<std::string> offers;
  for (const auto& offer : FeaturedPacks()) offers.push_back(offer->itemID);
  EXPECT_THAT(offers, testing::Contains(inventory[0].ItemId));
  EXPECT_THAT(offers, testing::Not(testing::Contains(inventory[1].ItemId)));
}

}
