/*
 * Checks that a purchase is charged and granted exactly once, and that the player learns of its
 * outcome, while requests get lost, the service falls silent or the session ends. A typical test
 * offers an item on a tile, chooses with Lose or isSilent what goes wrong, presses the button and
 * plays long enough for the game to repeat the request. The lasting result is read at the service,
 * while rewards and messages show what the player saw. Other tests cover analytics, the black
 * market and the conditions that disable a tile's button.
 */
#include "tests/game/menu/paying/buying.h"
#include "engine/ui/text.h"
#include "game/account/analytics/analytics_queue.h"
#include "game/account/connection_popups.h"
#include "game/account/goods.h"
#include "game/framework/texts/localization.h"
#include "game/framework/texts/localization_text.h"
#include "game/menu/paying/can_pay.h"
#include "game/menu/shop/black_market.h"
#include "tests/game/account/analytics/analytics_log.h"

namespace {

// The price is taken once, whatever gets lost. With AnswerLost, the service has already taken 50
// Golds for the med kits when the game repeats the request, and the balance must still be only 50
// lower, not 100. The crate costs 90 and gives back 25 Golds, so the balance drops by 65.
TEST_F(BuyingTest, ItemsArePaidAndGrantedOnceEvenIfAnswersAreLost) {
  struct {
    const char *type, *id, *script;
    int paid;  // price in Golds minus the Golds in the purchase
  } const kGoods[]{{"GrenadesAndMedikits", "medkit_pack_big", "addItem", 50},
                   {"Crate", "Crate_gold", "addCrateItems", 90 - 25},
                   {"Pack", "free_pack", "getFreePack", 0}};
  // This crate contains nothing new for the player.
  EXPECT_FALSE(Sell(Item("Crate", "Crate_gold")).View().Button->interactable);
  LackBlueprints();
  for (const auto& goods : kGoods) {
    for (const Fate fate : {Fate::AnswerLost, Fate::RequestLost, Fate::Answered}) {
      const auto item = Item(goods.type, goods.id);
      const bool isPack = item->type == "Pack";
      if (isPack && fate != Fate::AnswerLost) continue;  // the pack can only be taken once
      SCOPED_TRACE(goods.id + ToText(static_cast<int>(fate)));
      if (isPack) item->CreditsCount = 1;
      BuyController& buy = Sell(item);
      buy.CanBought = isPack;
      const int before = Golds();
      Lose(goods.script, fate);
      buy.OnBuyBtnBuyClick();
      EXPECT_TRUE(buy.IsPending());
      buy.OnBuyBtnBuyClick();  // a second press
      Play(4);
      EXPECT_EQ(Golds(), before - goods.paid);
      EXPECT_GT(TakeRewards(), 0);
      EXPECT_FALSE(WasTold());
      // The two must differ: the pack's button ends up disabled, while the med kits and the crate
      // stay on sale.
      EXPECT_NE(buy.View().Button->interactable, isPack);
    }
  }
}

// Three tiles offer the same crate and only one is pressed. The second must follow while it is
// visible, and the third, inactive during the purchases, must catch up when it is shown again.
TEST_F(BuyingTest, OffersEndedByAnotherPurchaseAreDisabled) {
  LackBlueprints();
  BuyController &bought = Sell(Item("Crate", "Crate_gold")), &other = Sell(Item("Crate", "Crate_gold")),
                &hidden = Sell(Item("Crate", "Crate_gold"));
  hidden.Owner().SetActive(false);
  // Buys until the crate has nothing new left. The limit of 5 ends the loop if the button never
  // gets disabled, and the check after it then fails.
  for (int i = 0; i < 5 && bought.View().Button->interactable; ++i) {
    EXPECT_TRUE(other.View().Button->interactable);
    bought.OnBuyBtnBuyClick();
    Play(2);
  }
  EXPECT_FALSE(bought.View().Button->interactable);
  hidden.Owner().SetActive(true);
  for (const BuyController* one : {&other, &hidden})
    EXPECT_FALSE(one->View().Button->interactable)
        << "this crate contains nothing new for the player, either";
}

// One answer is lost, then the service stops responding. The player gets a message, and the next write
// doesn't remove what was bought.
TEST_F(BuyingTest, PurchasesFailAfterHalfAMinuteWithoutAnAnswer) {
  const auto medikits = [this] {
    const Json items = Json::parse(SignInOn("tablet").Everything()["userData"].value("Items", "{}"));
    return items.contains("MedKit") ? items["MedKit"].value("Amount", 0) : 0;
  };
  BuyController& buy = Sell(Item("GrenadesAndMedikits", "medkit_pack_big"));
  buy.CanBought = false;
  auto& pending = Create("pending").Add<PopupPending>();
  pending.silence = &pending.Owner().AddChild("silence");
  const int before = Golds();
  Lose("addItem", Fate::AnswerLost);
  buy.OnBuyBtnBuyClick();
  // Half a second is enough for the first request to arrive, so the service has sold the med kits
  // although the game doesn't know it.
  Play(0.5f);
  isSilent = true;
  Play(3);
  // At 3.5 seconds the notice about the silence is still hidden, at 25.5 seconds it is visible
  // with the purchase still pending, and by 40.5 seconds the purchase has failed.
  EXPECT_FALSE(pending.silence->Active());
  Play(22);
  EXPECT_TRUE(pending.silence->Active());
  EXPECT_TRUE(buy.IsPending());
  Play(15);
  EXPECT_FALSE(buy.IsPending());
  ASSERT_TRUE(Panel::Top());
  Panel::Top()->Choose(0);
  PlayFrame();
  EXPECT_FALSE(WasTold()) << "there must be only one message";
  EXPECT_EQ(TakeRewards(), 0);
  isSilent = false;
  for (int i = 0; i < 2; ++i) {
    manager.SendUserData();
    Play(2);
  }
  EXPECT_EQ(Golds(), before - 50);
  EXPECT_EQ(medikits(), 10);
}

// The player reads the messages one after the other.
TEST_F(BuyingTest, EachFailedPurchaseHasItsOwnMessage) {
  BuyController& buy = Sell(Item("GrenadesAndMedikits", "medkit_pack_big"));
  buy.CanBought = false;
  const int before = Golds();
  Lose("addItem", Fate::AnswerLost);
  buy.OnBuyBtnBuyClick();
  Play(0.5f);
  isSilent = true;
  // Waits up to 60 seconds for a message, returns its text and closes it. The result is empty if
  // none came.
  const auto nextWords = [] {
    std::string words;
    for (int i = 0; i < 60 && !Panel::Top(); ++i) Play(1);
    if (Panel::Top()) words = Panel::Top()->text->text, Panel::Top()->Choose(0);
    PlayFrame();
    return words;
  };
  EXPECT_EQ(nextWords(), Localization::GetValue("purchase_unknown", {}));
  Store().BlackMarketAddNew("no such goods", {}, Refused());
  isSilent = false;
  EXPECT_EQ(nextWords(), Localization::GetValue("alert_add_new_item_fail_title", {}));
  Play(10);
  EXPECT_FALSE(WasTold())
      << "the outcome of the payment was unknown, so the late answer must not cause another message";
  EXPECT_EQ(Golds(), before - 50);
}

// The message asks the player to check before buying again.
TEST_F(BuyingTest, AfterAnOutagePurchasesAppearExceptDuringAMatch) {
  BuyController& buy = Sell(Item("GrenadesAndMedikits", "medkit_pack_big"));
  buy.CanBought = false;
  const int before = Golds();
  const auto shown = [] {
    const auto medikits = Profile()->Items.Get("MedKit");
    return std::pair(BalanceOf(CurrencyType::Gold), medikits ? medikits->Amount : 0);
  };
  const auto old = shown();
  Lose("addItem", Fate::AnswerLost);
  buy.OnBuyBtnBuyClick();
  Play(0.5f);
  isSilent = true;
  Play(200);
  EXPECT_TRUE(WasTold());
  EXPECT_EQ(shown(), old);
  // While a match is set, the game must not change the balance or the items it shows, even 20
  // seconds after the service is back.
  Own::Store().match = &Create("match");
  isSilent = false;
  Play(20);
  EXPECT_EQ(shown(), old);
  Own::Store().match = nullptr;  // the results are shown
  Play(6);
  EXPECT_EQ(shown(), std::pair(before - 50, 10));
}

// Meanwhile, another device writes, too, and a second write waits behind the first.
TEST_F(BuyingTest, AWriteAnsweredAfterMinutesIsCountedOnce) {
  const auto write = [this](int parts) {
    Profile()->Progress.Parts = parts;
    manager.SetUserData("Progress", JsonText(Profile()->Progress), true);
    Play(2);
  };
  write(10);
  Lose("WriteUserData", Fate::AnswerLost);
  Profile()->Progress.Parts = 7;
  manager.SetUserData("Progress", JsonText(Profile()->Progress), true);
  Play(0.5f);
  isSilent = true;
  Play(100);
  write(6);
  Game tablet = SignInOn("tablet");
  tablet.Read();
  auto progress = tablet.Stored<PlayerSettingsData::PlayerProgress>("Progress");
  EXPECT_EQ(progress.Parts, 7);
  progress.Parts += 5;
  tablet.Write("Progress", progress);
  isSilent = false;
  Play(3);
  write(6);
  // Writes count as differences. The tablet already sees the 7 whose answer was lost, and raises
  // it to 12. The waiting write, from 7 to 6, then takes off 1, which gives 11. Counting the first
  // write, from 10 to 7, again would take off another 3 and give 8. The repeated write of 6
  // changes nothing.
  EXPECT_EQ(tablet.Stored<PlayerSettingsData::PlayerProgress>("Progress").Parts, 11);
}

TEST_F(BuyingTest, ProductsArePaidAndGrantedOnceEvenIfAnswersAreLost) {
  BuyController& buy = Sell(Golds400());
  buy.CanBought = false;
  int golds = Golds();
  // The expected balance grows inside the loop, by 400 per round and 1200 in all. A second grant
  // after a lost answer would put it 400 too high.
  for (const Fate fate : {Fate::RequestLost, Fate::AnswerLost, Fate::Answered}) {
    SCOPED_TRACE(static_cast<int>(fate));
    Lose("GrantStorePurchase", fate);
    buy.OnBuyBtnBuyClick();
    Play(0.2f);
    ASSERT_TRUE(Panel::Top());
    Panel::Top()->Choose(0);
    Play(4);
    EXPECT_EQ(Golds(), golds += 400);
    EXPECT_EQ(TakeRewards(), 1);
    EXPECT_FALSE(WasTold());
    EXPECT_FALSE(buy.IsPending());
  }
}

// The service forgets the session while the player is paying. A regular request may notice that first.
TEST_F(BuyingTest, ProductsPaidForWithoutASessionAreGranted) {
  int golds = Golds();
  BuyController& buy = Sell(Golds400());
  buy.CanBought = false;
  for (const bool isNoticed : {true, false}) {
    SCOPED_TRACE(isNoticed);
    buy.OnBuyBtnBuyClick();
    Play(0.2f);
    ASSERT_TRUE(Panel::Top());
    // Ends all sessions, including that of the phone used by Golds(), so the final balance is read
    // through a new sign-in.
    data.Run("DELETE FROM tickets");
    if (isNoticed) Play(10);
    // In the first round, a regular request has revealed the lost session within 10 seconds. In
    // the second, the game still believes that it is signed in, so the request for the grant is
    // the first to find out.
    ASSERT_NE(manager.IsClientAuthenticated(), isNoticed);
    Panel::Top()->Choose(0);
    Play(10);
    EXPECT_FALSE(buy.IsPending());
    EXPECT_FALSE(WasTold());
    EXPECT_EQ(SignInOn("tablet").Balance("GD"), golds += 400);
  }
}

TEST_F(BuyingTest, PurchasesAreReportedToAnalytics) {
  NorvelAnalyticsEventManager::Instance()->DefaultWaitTime = 0;
  AnalyticsLog log;
  const auto buy = [this](const std::string& type, const std::string& tag) {
    auto item = Golds400();
    item->type = type, item->Tag = tag;
    Sell(item).OnBuyBtnBuyClick();
    Play(0.2f);
    // The message here is the store's question, and closing it with its first button confirms the
    // payment.
    EXPECT_TRUE(WasTold());
    Play(4);
    TakeRewards();
  };
  buy("Boost", "");
  EXPECT_THAT(log.New("|"), testing::HasSubstr("|Purchase: Boost|"));
  buy("Consumable", "PopupNotEnoughCurrency");
  EXPECT_THAT(log.New("|"), testing::HasSubstr("|Purchase: Not Enough Currency|"));
}

TEST_F(BuyingTest, TheBlackMarketOpensAsSoonAsTheServiceAnswers) {
  FindItem<ContainerInitSettings>("market_1")->Items->clear();  // this test only needs the countdown
  SceneObject& page = CreateHidden("market");
  auto& view = page.Add<BlackMarketView>();
  view.btnRefresh = &page.AddChild("refresh").Add<Button>();
  view.containerName = &page.AddChild("name").Add<LocalizationTextUI>();
  view.BtnFreeUnlock = &page.AddChild("free");
  view.TimeTextRemain = &page.AddChild("time").Add<Text>();
  view.refreshPrice = &page.AddChild("price").Add<Text>();
  page.Add<BlackMarketController>().SetView(view);
  isSilent = true;
  page.SetActive(true);
  Play(100);
  EXPECT_EQ(view.TimeTextRemain->text, "");
  isSilent = false;
  Play(20);
  // The countdown starts with the service's answer. Had it started with the page, 120 seconds
  // would be gone by now and the text would be 23:58:00 at best.
  EXPECT_THAT(view.TimeTextRemain->text, testing::StartsWith("23:59:"));
  EXPECT_TRUE(view.btnRefresh->interactable);
}

TEST_F(BuyingTest, ItemsBoughtOnTheBlackMarketStaySold) {
  const std::string armor = "Kestrun::BodyArmor::Armor2";
  // Despite its name, this returns the goods that are still on the market. A bought one disappears
  // from the list.
  const auto sold = [this] { return *Profile()->Progress.CurBMContainer.Items; };
  Store().BlackMarketAddNew("market_1", {}, {});
  Profile()->Progress.CurBMContainer.AddContainer("market_1", {armor, "Crate_gold"});
  manager.SetUserData("Progress", JsonText(Profile()->Progress), true);
  Play(0.2f);
  // Item looks up the prices by ID, so it gets the catalogue's entry for blueprints first, and the
  // armor's ID is put in afterwards.
  const auto blueprint = Item("Blueprint", "blueprints");
  blueprint->itemID = armor;
  blueprint->Tag = "BlackMarket";
  Sell(blueprint).OnBuyBtnBuyClick();
  Play(1);
  EXPECT_THAT(sold(), testing::ElementsAre("Crate_gold"));
  Store().GetCombinedInfo();  // as the next purchase does
  Play(1);
  EXPECT_THAT(sold(), testing::ElementsAre("Crate_gold"));
}

TEST_F(BuyingTest, OnlyOnePurchaseForMoneyAtATime) {
  BuyController &first = Sell(Golds400()), &second = Sell(Golds400());
  first.OnBuyBtnBuyClick();
  second.OnBuyBtnBuyClick();
  EXPECT_TRUE(first.IsPending());
  EXPECT_FALSE(second.IsPending());
  Play(0.2f);
  EXPECT_TRUE(WasTold());  // closes the message about the second purchase, and confirms the first one
  Play(4);
  EXPECT_EQ(TakeRewards(), 1);
  EXPECT_TRUE(first.IsBought());
}

TEST_F(BuyingTest, FailuresAreReportedOnceAndCancelledPurchasesNotAtAll) {
  using enum PurchaseFailureReason;
  for (const auto& [reason, messages] : {std::pair(PaymentDeclined, 1), {UserCancelled, 0}}) {
    Store::FailPurchases(reason);
    Sell(Golds400()).OnBuyBtnBuyClick();
    Play(0.5f);
    int told = 0;
    for (; Panel::Top(); PlayFrame()) ++told, Panel::Top()->Choose(0);
    EXPECT_EQ(told, messages) << EnumName(reason);
  }
  // The failure is set for the store as a whole, not for this fixture, so it must be removed
  // before other tests buy something.
  Store::FailPurchases({});
}

TEST_F(BuyingTest, ABoostShowsItsRemainingTimeAndBlocksOthersOfItsKind) {
  const auto offer = [this](BoostTypes type, const std::string& id) {
    auto item = std::make_shared<ShopItemsData>();
    item->type = "Boost";
    item->purchaseId = id;
    item->boostType = type;
    return &Sell(item);
  };
  const std::array tiles{offer(BoostTypes::Dmg, "boost_damage"), offer(BoostTypes::Dmg, "another"),
                         offer(BoostTypes::Exp, "experience"), offer(BoostTypes::Temp, "both")};
  const auto forSale = [&] {
    std::string tell;
    for (BuyController* tile : tiles)
      tile->CurrencyRedraw(), tell += tile->View().Button->interactable ? '+' : '-';
    return tell;
  };
  EXPECT_EQ(forSale(), "++++");
  const DateTime end = Store().UtcNow() + TimeSpan::FromSeconds(60);
  Store().SetUserInventory({{"boost_damage", "instance", "Boost", end}});
  // The active damage boost blocks both damage tiles and the Temp tile. Only the experience tile
  // stays on sale.
  EXPECT_EQ(forSale(), "--+-");
  clock.Advance(61);  // the menu stayed open in the meantime
  EXPECT_EQ(forSale(), "++++");
}

}
