/*
 * Tests buying in the menu: goods paid with golds, a product sold for money, and boosts. A test
 * puts an item up with Sell, presses the button through the returned controller, lets time run
 * with Play and then compares golds, rewards and messages. Lose decides what becomes of the answer
 * to a named call, so it has to come before the press.
 */
#include "tests/game/menu/buying.h"

namespace {

TEST_F(BuyingTest, WhateverBecomesOfTheAnswerWhatWasPaidIsShownAndNothingElse) {
  struct {
    const char *type, *id, *script;
    // A crate that costs 90 and brings 25 lowers the balance by 65.
    int paid;  // Golds, less those that it brings
  } const kGoods[]{{"GrenadesAndMedikits", "medkit_pack_big", "addItem", 50},
                   {"Crate", "Crate_gold", "addCrateItems", 90 - 25},
                   {"Pack", "free_pack", "getFreePack", 0}};
  EXPECT_FALSE(Sell(Item("Crate", "Crate_gold")).View().Button->interactable);  // nothing new for him
  // Has to come before the loop, which expects the crate's button to be enabled again after each
  // purchase.
  LackBlueprints();
  for (const auto& goods : kGoods) {
    for (const Fate fate : {Fate::NeverArrived, Fate::Answered, Fate::AnswerLost}) {
      const auto item = Item(goods.type, goods.id);
      const bool isPack = item->type == "Pack";
      // Two of the fates grant the pack, but it can be had only once, so the lost answer is the
      // one tried. NeverArrived runs before it and leaves the pack available.
      if (isPack && fate == Fate::Answered) continue;  // it is there once
      SCOPED_TRACE(goods.id + ToText(static_cast<int>(fate)));
      if (isPack) item->CreditsCount = 1;
      BuyController& buy = Sell(item);
      buy.CanBought = isPack;
      const int before = Golds();
      Lose(goods.script, fate);
      buy.OnBuyBtnBuyClick();
      EXPECT_TRUE(buy.IsPending());
      // The first purchase is still pending, so this press must not pay again; otherwise the golds
      // would fall by twice the price.
      buy.OnBuyBtnBuyClick();  // twice in a row
      Play(4);
      // A lost answer still counts as a purchase: the golds are gone and the reward is shown
      // without a message. Only a request that never arrived leaves the golds alone and tells the
      // player.
      const bool isGranted = fate != Fate::NeverArrived;
      EXPECT_EQ(Golds(), before - (isGranted ? goods.paid : 0));
      EXPECT_EQ(TakeRewards() > 0, isGranted);
      EXPECT_EQ(WasTold(), !isGranted);
      EXPECT_EQ(buy.View().Button->interactable, !isPack || !isGranted);
    }
  }
}

TEST_F(BuyingTest, AProductIsPaidAndGrantedOnceHoweverOftenItIsPressed) {
  BuyController& buy = Sell(Golds400());
  buy.CanBought = false;
  const int before = Golds();
  // The rows build on each other, and granted counts from the start. The second press grants the
  // 400 without asking for money again, the third grants nothing more but shows the reward, and
  // the fourth is a new purchase, which makes 800.
  struct {
    Fate fate;
    bool isAsked;  // by the store, which shows the price
    int granted;
    bool isShown;
  } const kPresses[]{{Fate::NeverArrived, true, 0, false},
                     {Fate::AnswerLost, false, 400, false},
                     {Fate::Answered, false, 400, true},
                     {Fate::Answered, true, 800, true}};
  for (const auto& press : kPresses) {
    SCOPED_TRACE(&press - kPresses);
    Lose("GrantStorePurchase", press.fate);
    buy.OnBuyBtnBuyClick();
    Play(0.2f);
    const bool isAsked = Panel::Top() && Panel::Top()->buttons.size() == 2;  // a message has one
    EXPECT_EQ(isAsked, press.isAsked);
    if (isAsked) Panel::Top()->Choose(0);
    Play(4);
    EXPECT_EQ(Golds(), before + press.granted);
    EXPECT_EQ(TakeRewards(), press.isShown ? 1 : 0);
    EXPECT_EQ(WasTold(), !press.isShown);
    EXPECT_FALSE(buy.IsPending());
  }
}

TEST_F(BuyingTest, OnePurchaseForMoneyAtATime) {
  BuyController &first = Sell(Golds400()), &second = Sell(Golds400());
  first.OnBuyBtnBuyClick();
  second.OnBuyBtnBuyClick();
  EXPECT_TRUE(first.IsPending());
  EXPECT_FALSE(second.IsPending());
  Play(0.2f);
  EXPECT_TRUE(WasTold());  // that the second one failed; then the store's question, which this answers, too
  Play(4);
  EXPECT_EQ(TakeRewards(), 1);
  EXPECT_TRUE(first.IsBought());
}

TEST_F(BuyingTest, ABoostSaysHowLongItRunsAndBlocksItsKind) {
  const auto offer = [this](BoostTypes type, const std::string& id) {
    auto item = std::make_shared<ShopItemsData>();
    item->type = "Boost";
    item->purchaseId = id;
    item->boostType = type;
    return &Sell(item);
  };
  const std::array tiles{offer(BoostTypes::Dmg, "boost_damage"), offer(BoostTypes::Dmg, "another"),
                         offer(BoostTypes::Exp, "experience"), offer(BoostTypes::Temp, "both")};
  // Redraws each tile before reading its button and gives one sign per tile, in the order of the
  // array.
  const auto forSale = [&] {
    std::string tell;
    for (BuyController* tile : tiles)
      tile->CurrencyRedraw(), tell += tile->View().Button->interactable ? '+' : '-';
    return tell;
  };
  EXPECT_EQ(forSale(), "++++");
  const DateTime end = Store().UtcNow() + TimeSpan::FromSeconds(60);
  // A running damage boost blocks both damage tiles, whatever their id, and the one for both
  // kinds. Only the third tile, for experience, stays on sale.
  Store().SetUserInventory({{"boost_damage", "instance", "Boost", end}});
  EXPECT_EQ(forSale(), "--+-");
  clock.Advance(61);  // the menu stayed open
  EXPECT_EQ(forSale(), "++++");
}

}
