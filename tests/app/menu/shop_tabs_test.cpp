// The shop's tabs in the real menu, with the real services.
#include "game/menu/shop/shop_tabs.h"
#include "game/account/own.h"

#include "engine/net/http.h"
#include "engine/sound/sound.h"
#include "engine/time/routine_runner.h"
#include "engine/ui/image.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/text.h"
#include "game/account/catalogue/find_item.h"
#include "game/menu/home/active_boost.h"
#include "game/menu/paying/buy_controller.h"
#include "game/menu/paying/crate_roll.h"
#include "game/menu/paying/store_popups.h"
#include "game/menu/shop/black_market.h"
#include "game/menu/shop/free_offer.h"
#include "game/menu/shop/shop.h"
#include "game/widgets/navigation.h"
#include "tests/app/menu/on_page.h"

namespace {

// Plays the shop page the way a player does: open a tab, tap a buy button, let the video or the
// payment run, close the reward and compare goods, balances and buttons. The tests share no
// results, but within a test the profile, the services and the clock belong together: a test may
// edit Profile() or advance the clock, and then reloads the data or reopens a tab to see what the
// shop makes of it.
class ShopTabsTest : public OnPage {
 protected:
  ShopTabsTest() : OnPage("Shop") { Play(1); }
  static constexpr std::array kTabs{ShopTab::BlackMarket, ShopTab::Currency, ShopTab::Boosts, ShopTab::Packs,
                                    ShopTab::Crates};
  // Raises the view's own tab event instead of tapping a tab, so it works whatever the page shows
  // at that moment. The half second lets the new tab appear.
  static void Open(ShopTab tab) {
    Find<ShopController>()->View().OnTabClickEvent.Raise(tab);
    Play(0.5f);
  }
  // Eight seconds cover the video. If a panel is on top afterwards, its first button is tapped;
  // without one, the method just waits for the purchase to finish. Tests that want to see that
  // panel must play the time themselves.
  static void WatchVideo() {
    Play(8);
    if (Panel::Top()) Tap(Panel::Top()->buttons[0]);
    Play(2);
  }
  // Does nothing but wait if no reward popup is registered, so it can follow a purchase whether or
  // not a reward was shown.
  static void CloseReward() {
    if (auto* reward = PopupManager::Instance()->GetRegisteredPopup<PopupYourRewardView>()) reward->Close();
    Play(0.5f);
  }
  // Returns the ids of the goods on the black market, in order.
  static std::vector<std::string> Goods() {
    std::vector<std::string> ids;
    for (const auto& line : Find<BlackMarketView>()->lines) {
      for (const auto& tile : line.Shown()) ids.push_back(tile->_buyController->View().ItemData->marketItem);
    }
    return ids;
  }
  // The reference belongs to a tile, not to the item, and a tile may show something else once the
  // goods have changed. Call this again after a change instead of keeping the result. A missing id
  // throws, which fails the test with that id in the message.
  static BuyController& Good(const std::string& id) {
    for (const auto& line : Find<BlackMarketView>()->lines) {
      for (const auto& tile : line.Shown()) {
        if (tile->_buyController->View().ItemData->marketItem == id) return *tile->_buyController;
      }
    }
    throw std::runtime_error("The black market lacks " + id);
  }
};

TEST_F(ShopTabsTest, ListsReturnToTheirStartOnTheNextVisit) {
  for (const ShopTab tab : {ShopTab::Packs, ShopTab::Crates}) {
    Open(tab);
    const SceneObject& panel = *Find<ShopController>()->View().panels->CurrentTab;
    auto& list = *panel.FindChild("Rows")->Get<ScrollView>();
    // If the whole list fitted on the page, it couldn't be scrolled and the check for position 0
    // below would prove nothing.
    EXPECT_GT(list.HiddenSize().x, 0);
    list.SetHorizontalPosition(1);
    Open(ShopTab::Currency);
    Open(tab);
    EXPECT_EQ(list.HorizontalPosition(), 0);
  }
}

TEST_F(ShopTabsTest, BoughtItemsLeaveTheBlackMarketUntilItChanges) {
  Open(ShopTab::BlackMarket);
  const auto before = Goods();
  Tap(Good("medkit_gift").View().Button);
  WatchVideo();
  CloseReward();
  EXPECT_TRUE(Good("medkit_gift").IsBought());
  // Leaving the tab and coming back shows that the mark outlasts the visit in which the item was
  // bought.
  Open(ShopTab::Crates);
  Open(ShopTab::BlackMarket);
  EXPECT_TRUE(Good("medkit_gift").IsBought());

  const int golds = Balance("GD");
  Tap(*FindByName("btnFree"));
  WatchVideo();
  EXPECT_NE(Goods(), before);
  EXPECT_EQ(Balance("GD"), golds) << "a video must replace the price";
  EXPECT_FALSE(Good("medkit_gift").IsBought());
  EXPECT_FALSE(FindByName("btnFree")) << "the free exchange must be available only once per day";
}

TEST_F(ShopTabsTest, ItemsBoughtRightAfterAChangeLeaveTheBlackMarket) {
  Open(ShopTab::BlackMarket);
  Tap(*FindByName("btnFree"));
  WatchVideo();
  // The purchase must count for the goods that have just arrived, not for those that the page
  // showed when it was opened.
  Tap(Good("blueprints").View().Button);
  Play(2);
  CloseReward();
  Open(ShopTab::Crates);
  Open(ShopTab::BlackMarket);
  EXPECT_TRUE(Good("blueprints").IsBought());
}

TEST_F(ShopTabsTest, NoBlueprintsAreOfferedForABoughtGun) {
  Open(ShopTab::BlackMarket);
  const std::string gun = Good("blueprints").View().ItemData->itemID;
  // 99 stands for a gun that has all the blueprints it needs. After the reload, the place for
  // blueprints must go to another gun.
  Profile().WeaponOf(FindItem<GunInitSettings>(gun)->GunID)->Blueprints = 99;
  Keep();
  Reload();
  EXPECT_NE(Good("blueprints").View().ItemData->itemID, gun);
}

TEST_F(ShopTabsTest, TheLastBlueprintOfAGunIsStillShownAsBought) {
  Open(ShopTab::BlackMarket);
  const std::string id = Good("blueprints").View().ItemData->itemID;
  const auto gun = FindItem<GunInitSettings>(id);
  // One less than needed, so the purchase below completes the gun. From then on the gun no longer
  // qualifies for an offer, as the test above shows, but the tile must keep it and mark it as
  // bought instead of switching to another gun.
  Profile().WeaponOf(gun->GunID)->Blueprints = gun->BlueprintsNeeded - 1;
  Keep();
  Tap(Good("blueprints").View().Button);
  Own::Store().GetCombinedInfo();  // answered while the purchase is still pending
  Play(2);
  EXPECT_TRUE(Good("blueprints").IsBought());
  EXPECT_EQ(Good("blueprints").View().ItemData->itemID, id);
}

TEST_F(ShopTabsTest, TheBlackMarketSellsNothingThatCannotBeUsedYet) {
  Open(ShopTab::BlackMarket);
  const auto ofNewcomer = Goods();
  EXPECT_LT(ofNewcomer.size(), 8U);
  for (const std::string& id : ofNewcomer) {
    const auto gun = FindItem<GunInitSettings>(id);
    const auto piece = FindItem<BodyPartItem>(id);
    // An id is looked up as a gun first, then as a body part. Anything else has no level to
    // unlock, counts as 0 and passes. The limit of 1 is the newcomer's level.
    EXPECT_LE(gun ? gun->LevelToUnlock : piece ? piece->LevelToUnlock : 0, 1) << id;
  }
  Profile().Progress.CurrentLevel = 30;
  // The new level is set in the profile only, so the tab has to be opened again before it offers
  // the full eight goods.
  Open(ShopTab::Crates);
  Open(ShopTab::BlackMarket);
  EXPECT_EQ(Goods().size(), 8U);
}

TEST_F(ShopTabsTest, TheBlackMarketChangesForGoldsAndOnTheNextDay) {
  Open(ShopTab::BlackMarket);
  const auto first = Goods();
  Tap(*FindByName("btnRefresh"));  // costs more than a new player has
  Play(0.2f);
  EXPECT_EQ(Goods(), first);
  // The refused change opens this popup, and its first offer brings the Golds for the second
  // attempt.
  auto& lacking = *PopupManager::Instance()->GetRegisteredPopup<PopupNotEnoughCurrencyView>();
  Tap(lacking.items.Shown()[0]->BuyController->View().Button);
  ConfirmPurchase();
  Play(4);
  const int golds = Balance("GD");
  // The purchase must have arrived, or the comparisons of balances below would say nothing about
  // the price of 100.
  ASSERT_GE(golds, 400);
  Tap(*FindByName("btnRefresh"));
  Play(2);
  const auto second = Goods();
  EXPECT_NE(second, first);
  EXPECT_EQ(Balance("GD"), golds - 100);
  bool isRefused = false;
  // Asks the service directly for the current goods, past the page and its buttons. A refusal
  // therefore comes from the service and not from a disabled button.
  PlayFabManager::Instance()->BuyItem(Profile().Progress.CurBMContainer.ContainerId, "GD", 100, {},
                                      [&](const BackendError&) { isRefused = true; });
  Play(0.2f);
  EXPECT_TRUE(isRefused) << "the service must refuse goods that the player already has";

  // Stops 30 seconds before the day is over and then plays 40, so the goods change while the page
  // is open. About ten seconds of the new day have then passed, which is why the remaining time
  // starts with 23:59. The balance stays at golds - 100, because this change is free.
  clock.Advance(24 * 3600 - 30);
  Play(40);
  EXPECT_NE(Goods(), second);
  EXPECT_THAT(Find<BlackMarketView>()->TimeTextRemain->text, testing::StartsWith("23:59:"));
  EXPECT_EQ(Balance("GD"), golds - 100);
}

// The player hurries to get the free item, but the goods change during the video.
TEST_F(ShopTabsTest, AVideoNeverBuysTheItemThatReplacesTheFreeOne) {
  Open(ShopTab::BlackMarket);
  const auto before = std::pair(Balance("GD"), Balance("CS"));
  // Five seconds remain when the video starts, and ten are played, so the change falls between the
  // tap and the check.
  clock.Advance(24 * 3600 - 5);
  Tap(Good("medkit_gift").View().Button);
  const auto goods = Goods();
  Play(10);
  // Without a change of goods in that time, the test would not reach the case it is about.
  ASSERT_NE(Goods(), goods);
  // Both currencies are compared, as the item that took the free one's place could have its price
  // in either.
  EXPECT_EQ(std::pair(Balance("GD"), Balance("CS")), before);
  EXPECT_TRUE(Panel::Top()) << "the player must be told that nothing arrived";
}

TEST_F(ShopTabsTest, PurchasesAreHeardOnce) {
  std::set<std::uint64_t> heard;
  // Returns how many new voices played the clip within 120 frames. A voice sounds for many frames,
  // but the set holds its number once. The set is shared by all calls, so a voice that still
  // sounds from an earlier call isn't counted again.
  const auto countAfter = [&heard](const char* sound, const Target& button) {
    const std::size_t before = heard.size();
    const auto clip = Resources::Load<AudioClip>(std::string("Sounds/Interface/") + sound);
    Tap(button);
    for (int frame = 0; frame < 120; ++frame) {
      PlayFrame();
      for (const Voice& voice : Sound::Voices()) {
        if (voice.clip == clip) heard.insert(voice.number);
      }
    }
    return heard.size() - before;
  };
  Open(ShopTab::BlackMarket);
  EXPECT_EQ(countAfter("buy", *FindByName("btnRefresh")), 0U) << "the player has too few Golds";
  // Golds for real money. Only the shop shows them in a popup, which has its own sound.
  const auto buyGolds = [&countAfter](const auto& offers) {
    Tap(offers.Shown()[0]->BuyController->View().Button);
    Play(0.2f);
    return Panel::Top() ? countAfter("reward", Panel::Top()->buttons[0]) : 0;
  };
  EXPECT_EQ(buyGolds(Registered<PopupNotEnoughCurrencyView>().items), 1U);
  Open(ShopTab::Currency);
  EXPECT_EQ(buyGolds(Find<CurrencyTab>()->golds), 1U);
  CloseReward();
  Open(ShopTab::BlackMarket);
  // The list is built before the loop starts, so the fourth item's id is read before the
  // blueprints are bought.
  for (const std::string& id : {std::string("blueprints"), Goods()[3]}) {
    EXPECT_EQ(countAfter("buy", Good(id).View().Button), 1U) << id;
    CloseReward();
  }
}

TEST_F(ShopTabsTest, CratesShowNoMoreBlueprintsThanTheBuyerNeeds) {
  // Collects the different counts shown, not one per crate: three crates that all promise "1" give
  // a single element. Crates without a visible blueprint are skipped.
  const auto promised = [] {
    std::set<std::string> counts;
    for (const auto* crate : FindAll<CrateItem>()) {
      if (crate->_blueprintItem && crate->_blueprintItem->Active())
        counts.insert(crate->blueprintCount->text);
    }
    return counts;
  };
  Open(ShopTab::Crates);
  EXPECT_THAT(promised(), testing::Not(testing::IsEmpty()));
  // Picks one gun that still needs blueprints and leaves it one short; the other guns get 99. If
  // it needs 20, it now has 19, and a crate may promise just 1.
  const auto last = FindItem<GunInitSettings>(Own::Wallet().GetActualWeaponBlueprintIds().at(0));
  for (const auto& gun : Profile().Weapons)
    gun->Blueprints = gun->GunID == last->GunID ? last->BlueprintsNeeded - 1 : 99;
  // Other items need blueprints as well. Without this line, crates could go on promising theirs.
  for (const auto& [id, state] : Profile().Items) state->Blueprints = 99;
  Own::Wallet().SendBuyEvent();  // as if the others had come out of a crate
  EXPECT_THAT(promised(), testing::ElementsAre("1"));
  for (const auto& gun : Profile().Weapons) gun->Blueprints = 99;
  // The profile was changed directly, so the event has to tell the crates to count again.
  Own::Wallet().SendBuyEvent();
  EXPECT_THAT(promised(), testing::IsEmpty());
}

TEST_F(ShopTabsTest, APackBoughtAgainShowsOnlyNewItems) {
  Open(ShopTab::Packs);
  // Buys the pack whose id ends with "packcurrency01" and returns the ids on the reward cards. The
  // handler is called directly, so the tile needn't be in view. The second call must no longer
  // return the item that the first one brought.
  const auto buy = [] {
    for (auto* button : FindAll<BuyController>()) {
      const auto& item = button->View().ItemData;
      if (item && item->itemID.ends_with("packcurrency01")) button->OnBuyBtnBuyClick();
    }
    ConfirmPurchase();
    Play(4);
    std::set<std::string> cards;
    for (const auto& item : Registered<PopupYourRewardView>().DropedItems) cards.insert(item.ItemID);
    CloseReward();
    return cards;
  };
  EXPECT_THAT(buy(), testing::ElementsAre("CS", "GD", "kestrunShooter_weapon_38"));
  EXPECT_THAT(buy(), testing::ElementsAre("CS", "GD"));
}

TEST_F(ShopTabsTest, VideosPayForTwoCratesADay) {
  Open(ShopTab::Crates);
  auto& free = *Find<AdFreeCrate>();
  Tap(free.BuyController->View().Button);
  WatchVideo();
  CloseReward();
  EXPECT_FALSE(free._enableObj->Active());
  // Twelve hours minus the seconds played since the purchase. One crate per half day makes two a
  // day.
  EXPECT_THAT(free._timer->text, testing::StartsWith("11:59:"));
  clock.Advance(12 * 3600);
  Play(2);
  EXPECT_TRUE(free._enableObj->Active());
}

TEST_F(ShopTabsTest, FreeCreditsAreGrantedOnceUntilAvailableAgain) {
  Open(ShopTab::Currency);
  const int before = Balance("CS");
  Tap(*FindByName("btnVideo"));
  WatchVideo();
  EXPECT_EQ(Balance("CS"), before + 75);
  EXPECT_FALSE(FindByName("btnVideo"));
}

// After an outage, the offers have been granted, although their answers were lost.
TEST_F(ShopTabsTest, FreeOffersEndWhenThePlayersDataShowsThatTheyWereGranted) {
  Open(ShopTab::Currency);
  // The empty callbacks leave the page without an answer, as in an outage. It can learn from the
  // reloaded data alone that the offer is used up.
  Own::Store().AddFreeCurrency({}, {});
  Reload();
  EXPECT_FALSE(FindByName("btnVideo"));
  Open(ShopTab::Crates);
  const auto& free = *Find<AdFreeCrate>();
  const auto& crate = *free.BuyController->View().ItemData;
  Own::Wallet().AddCrateItems(crate.itemID, RollCrate(*crate.crateSettings), true, {}, {});
  Reload();
  EXPECT_FALSE(free._enableObj->Active());
}

// The first page shows a boost until it ends.
TEST_F(ShopTabsTest, ABoostLastsForItsDuration) {
  const auto goHome = [] {
    Find<MenuPages>()->GoHome();
    Play(0.5f);
  };
  const auto isRunning = [](const char* button) {
    const auto& view = *FindByName(button)->Get<BoostsMainView>();
    // One of the two pictures must be shown, not both and not neither.
    EXPECT_NE(view._active->Active(), view._inactive->Active());
    return view._active->Active();
  };
  goHome();
  EXPECT_FALSE(isRunning("btnBoostExperience"));
  Tap(*FindByName("btnBoostExperience"));
  Play(0.5f);
  Tap(Find<BoostsTab>()->ExpRow.Shown()[0]->_buyController->View().Button);  // for one day
  ConfirmPurchase();
  Play(3);
  CloseReward();
  clock.Advance(18 * 3600);
  goHome();
  EXPECT_TRUE(isRunning("btnBoostExperience"));
  EXPECT_FALSE(isRunning("btnBoostDamage"));
  // 18 of 24 hours have passed, so 6 / 24 = 0.25 is left. The bar shows the time that remains; the
  // tolerance covers the seconds played in between.
  EXPECT_NEAR(FindByName("btnBoostExperience")->Get<BoostsMainView>()->_progress->fill, 0.25f, 0.01f);
  clock.Advance(6 * 3600);
  Play(2);
  EXPECT_FALSE(isRunning("btnBoostExperience"));
}

TEST_F(ShopTabsTest, OtherBoostsCanBeBoughtOnceOneHasEnded) {
  Open(ShopTab::Boosts);
  const auto buttonOf = [](int place) {
    return Find<BoostsTab>()->ExpRow.Shown()[place]->_buyController->View().Button;
  };
  Tap(buttonOf(0));  // for one day
  ConfirmPurchase();
  Play(3);
  CloseReward();
  EXPECT_FALSE(buttonOf(1)->interactable);
  clock.Advance(24 * 3600);
  Play(2);
  EXPECT_TRUE(buttonOf(1)->interactable);
}

TEST_F(ShopTabsTest, ThirtyVisitsLeaveNoObjectsBehind) {
  const auto openAll = [] {
    for (const ShopTab tab : kTabs) Open(tab);
    Press(Key::Escape);  // back to the store's first page
    Press(Key::Escape);
    Tap(*FindByName("btnStore"));
    Tap(*FindByName("store_crates"));
    Play(0.5f);
    return std::pair(FindAll<Component>().size(), RoutineRunner::Count());
  };
  // The first round may create things that are meant to stay, so it isn't measured. The second
  // gives the numbers to compare with, and 29 more rounds plus the one in the check make thirty.
  openAll();
  const auto first = openAll();
  for (int times = 0; times < 29; ++times) openAll();
  EXPECT_EQ(openAll(), first);
}

TEST_F(ShopTabsTest, WithoutTheServiceAMessageAppearsAndButtonsWork) {
  // An answer that takes a million seconds won't arrive during the test, so requests have to end
  // by their own time limit.
  Http::Mount("http://nobody", [](const HttpRequest&) { return HttpAnswer{.delay = 1e6}; });
  BackendClient::SetShared(std::make_unique<BackendClient>("http://nobody"));
  // Enough of both currencies in the local profile, so that purchases are sent to the service
  // instead of ending at the popup for lacking currency.
  for (const char* code : {"GD", "CS"}) Own::Profile()->Currency->Set(code, 5000);
  for (const ShopTab tab : kTabs) {
    SCOPED_TRACE(static_cast<int>(tab));
    Open(tab);
    const auto tiles = FindAll<BuyController>();
    const auto tile = std::ranges::find_if(
        tiles, [](const BuyController* one) { return bool(one->View().Button->interactable); });
    ASSERT_NE(tile, tiles.end());
    Tap((*tile)->View().Button);
    bool wasTold = false;
    // Looks for a panel once a second and closes it with its first button, as one left open would
    // cover the next tab.
    for (int seconds = 0; seconds < 40; ++seconds, Play(1)) {
      if (Panel* panel = Panel::Top()) wasTold = true, panel->Choose(0);
    }
    EXPECT_TRUE(wasTold);
    EXPECT_FALSE((*tile)->IsPending());
    EXPECT_EQ(PopupManager::Instance()->GetUpper(), nullptr);
  }
  Press(Key::Escape);
  Press(Key::Escape);
  EXPECT_TRUE(FindByName("btnBattle"));
}

// The service has answered an earlier purchase so late that the player is already buying the next pack.
TEST_F(ShopTabsTest, PlayersSeeWhatTheyHaveBoughtEvenIfPacksMoveUpMeanwhile) {
  Open(ShopTab::Packs);
  const auto& packs = Find<PacksTab>()->packs;
  ASSERT_EQ(packs.Shown()[0]->_buyController->View().ItemData->itemID, "pack_welcome");
  Tap(packs.Shown()[1]->_buyController->View().Button);
  // The free pack in front is granted while the payment for the second pack is open. After the
  // reload, the second pack is in the first place, so whatever relied on the place would now show
  // the wrong pack.
  Own::Store().GetFreePack("pack_welcome", {}, {});
  Reload();
  ConfirmPurchase();
  Play(4);
  std::set<std::string> bought;
  for (const auto& item : Registered<PopupYourRewardView>().DropedItems) bought.insert(item.ItemID);
  EXPECT_THAT(bought, testing::ElementsAre("CS", "GD", "kestrunShooter_weapon_38"));
  EXPECT_TRUE(packs.Shown()[0]->_buyController->View().ItemData->itemID.ends_with("packcurrency01"));
  EXPECT_TRUE(packs.Shown()[1]->_buyController->View().ItemData->itemID.ends_with("packcustomization01new"));
}

TEST_F(ShopTabsTest, PacksForOnePurchaseDisappearOnceBought) {
  Open(ShopTab::Packs);
  const auto& packs = Find<PacksTab>()->packs;
  const std::size_t count = packs.Shown().size();
  // Refers to the tile's controller before the purchase. The list is read again afterwards,
  // because its front then holds another pack.
  auto& first = *packs.Shown().front()->_buyController;
  ASSERT_EQ(first.View().ItemData->itemID, "pack_welcome");
  Tap(first.View().Button);
  Play(2);
  EXPECT_EQ(packs.Shown().size(), count - 1);
  EXPECT_NE(packs.Shown().front()->_buyController->View().ItemData->itemID, "pack_welcome");
}

}
