// Buying over the real services, whose answers get lost.
#include "engine/net/http.h"
#include "engine/scene/template.h"
#include "engine/ui/scroll_view.h"
#include "game/backend/catalogue/find_item.h"
#include "game/menu/store/buy_controller.h"
#include "game/menu/store/in_apps.h"
#include "game/menu/store/purchase_context.h"
#include "game/menu/store/your_reward.h"
#include "services/addresses.h"
#include "services/adverts/adverts.h"
#include "services/panels/panel.h"
#include "services/store/store.h"
#include "tests/game/backend/account_test.h"

namespace {

const std::string kGolds400 = InApps::kPrefix + std::string("goldpack02");

class BuyingTest : public AccountTest {
 protected:
  enum class Fate { Answered, AnswerLost, NeverArrived };

  BuyingTest() {
    economy.rules.productPrefix = InApps::kPrefix;
    CatalogItem golds;
    golds.ItemId = kGolds400;
    golds.ItemClass = "Golds";
    golds.Bundle = CatalogItem::Contents{std::make_shared<std::vector<std::string>>(), {{"GD", 400}}};
    economy.items.push_back(golds);
    for (const char* shown : {"item_gold", "item_credits"}) {
      CatalogItem item;
      item.ItemId = shown;
      item.CustomData = "{}";
      economy.items.push_back(item);
    }
    economy.Index();
    Store::SetOffers({{kGolds400, "Golds", "", 1.99, 400}});
    for (const std::string& page : Addresses::Probes())
      Http::Mount(page, [](const HttpRequest&) { return HttpAnswer{.status = 200}; });
    Http::Mount("http://service", [this](const HttpRequest& request) { return Serve(request); });
    BackendClient::SetShared(std::make_unique<BackendClient>("http://service"));
    AddRewardPopup();
    OrvantaPurchaseContext::Instance();
    Start();
    Store().GetData();
    Play(3);
  }

  // What becomes of the next request of this name.
  void Lose(const std::string& name, Fate fate) { losing_ = name, fate_ = fate; }

  BuyController& Sell(std::shared_ptr<ShopItemsData> item) {
    SceneObject& tile = CreateHidden("tile");
    auto& view = tile.Add<BuyView>();
    view.Button = &tile.Add<Button>();
    auto& buy = tile.Add<BuyController>();
    buy.SetView(view);
    tile.SetActive(true);
    buy.Offer(std::move(item));
    return buy;
  }
  std::shared_ptr<ShopItemsData> Item(const std::string& type, const std::string& id) {
    auto item = std::make_shared<ShopItemsData>();
    item->type = type;
    item->itemID = id;
    item->CurrencyPrices = Store().GetItemFromCatalog(id)->VirtualCurrencyPrices;
    if (type == "Crate") item->crateSettings = FindItem<CrateInitSettings>(id);
    return item;
  }
  std::shared_ptr<ShopItemsData> Golds400() {
    auto item = std::make_shared<ShopItemsData>();
    item->type = "Consumable";
    item->purchaseId = kGolds400;
    item->GoldsCount = 400;
    return item;
  }

  void LackBlueprints() {
    auto rifle = std::make_shared<WeaponState>();
    rifle->GunID = kRifle;
    rifle->ItemID = "rifle";
    Profile()->Weapons.push_back(rifle);
    manager.SetUserData("Weapons", JsonText(Profile()->Weapons), true);
    Play(0.2f);
  }

  int Golds() { return SignInOn("phone").Balance("GD"); }  // as the service has them
  // Closes what is on the screen, and tells whether there was anything.
  static bool WasTold() {
    bool told = false;
    for (; Panel::Top(); PlayFrame()) told = true, Panel::Top()->Choose(0);
    return told;
  }
  int TakeRewards() {
    const int count =
        reward->Owner().Active() ? static_cast<int>(reward->tiles->content->Children().size()) : 0;
    reward->Close();
    return count;
  }

  Ref<PopupYourRewardView> reward;

 private:
  HttpAnswer Serve(const HttpRequest& request) {
    auto asked = Json::parse(*request.body).get<BackendRequest>();
    asked.ticket = request.Header("X-Ticket");
    const std::string name = asked.operation == "RunScript" ? asked.arguments["name"] : Json(asked.operation);
    const Fate fate = name == losing_ ? std::exchange(fate_, Fate::Answered) : Fate::Answered;
    if (fate == Fate::NeverArrived) return {.error = "no way"};
    const std::string answer = JsonText(Json(server.Handle(asked)));
    if (fate == Fate::AnswerLost) return {.error = "lost"};
    return {.status = 200, .body = answer};
  }

  void AddRewardPopup() {
    SceneObject& popup = CreateHidden("reward");
    reward = &popup.Add<PopupYourRewardView>();
    reward->tile = std::make_shared<Template>([](SceneObject& tile) { tile.Add<RewardItemData>(); });
    reward->tiles = &popup.AddChild("tiles").Add<ScrollView>();
    reward->MaskGradients = &popup.AddChild("more");
    reward->defaultTitle = &popup.AddChild("title");
    reward->tournamentSkinTitle = &popup.AddChild("skin title");
    PopupManager::Instance()->RegisterPopup(reward.Get());
  }

  std::string losing_;
  Fate fate_ = Fate::Answered;
};

TEST_F(BuyingTest, WhateverBecomesOfTheAnswerWhatWasPaidIsShownAndNothingElse) {
  struct {
    const char *type, *id, *script;
    int paid;  // Golds, less those that it brings
  } const kGoods[]{{"GrenadesAndMedikits", "medkit_pack_big", "addItem", 50},
                   {"Crate", "Crate_gold", "addCrateItems", 90 - 25},
                   {"Pack", "free_pack", "getFreePack", 0}};
  EXPECT_FALSE(Sell(Item("Crate", "Crate_gold")).View().Button->interactable);  // nothing new for him
  LackBlueprints();
  for (const auto& goods : kGoods) {
    for (const Fate fate : {Fate::NeverArrived, Fate::Answered, Fate::AnswerLost}) {
      const auto item = Item(goods.type, goods.id);
      const bool isPack = item->type == "Pack";
      if (isPack && fate == Fate::Answered) continue;  // it is there once
      SCOPED_TRACE(goods.id + ToText(static_cast<int>(fate)));
      if (isPack) item->CreditsCount = 1;
      BuyController& buy = Sell(item);
      buy.CanBought = isPack;
      const int before = Golds();
      Lose(goods.script, fate);
      buy.OnBuyBtnBuyClick();
      EXPECT_TRUE(buy.IsPending());
      buy.OnBuyBtnBuyClick();  // twice in a row
      Play(4);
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
  const auto forSale = [&] {
    std::string tell;
    for (BuyController* tile : tiles)
      tile->CurrencyRedraw(), tell += tile->View().Button->interactable ? '+' : '-';
    return tell;
  };
  EXPECT_EQ(forSale(), "++++");
  const DateTime end = Store().UtcNow() + TimeSpan::FromSeconds(60);
  Store().SetUserInventory({{"boost_damage", "instance", "Boost", end}});
  EXPECT_EQ(forSale(), "--+-");
  clock.Advance(61);  // the menu stayed open
  EXPECT_EQ(forSale(), "++++");
}

}
