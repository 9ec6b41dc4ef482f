// A player in the store, with the real services. Tests can lose requests or answers.
#pragma once

#include "engine/net/http.h"
#include "engine/scene/template.h"
#include "engine/ui/scroll_view.h"
#include "game/account/catalogue/find_item.h"
#include "game/account/purchases/in_apps.h"
#include "game/account/purchases/purchase_context.h"
#include "game/menu/parts/your_reward.h"
#include "game/menu/paying/buy_controller.h"
#include "services/addresses.h"
#include "services/adverts/adverts.h"
#include "services/panels/panel.h"
#include "services/store/store.h"
#include "tests/game/account/account_test.h"

// Both products give 400 Golds. The second one is sold by a banner.
inline const std::string kGolds400 = InApps::kPrefix + std::string("goldpack02"),
                         kPack400 = InApps::kPrefix + std::string("packcurrency01");

// The constructor fills the catalogue and mounts the handlers before it creates the client and
// starts the game, because the game needs them from its first request on. Each backend request
// gets its fate from FateOf before Serve handles it. A test usually builds a tile with Sell,
// presses its button, lets time pass with Play, and compares the balance at the service, the
// rewards and the messages.
class BuyingTest : public AccountTest {
 protected:
  BuyingTest() {
    economy.rules.productPrefix = InApps::kPrefix;
    for (const std::string& product : {kGolds400, kPack400}) {
      CatalogItem golds;
      golds.ItemId = product;
      golds.Bundle = CatalogItem::Contents{std::make_shared<std::vector<std::string>>(), {{"GD", 400}}};
      economy.items.push_back(golds);
    }
    for (const char* shown : {"item_gold", "item_credits"}) {
      CatalogItem item;
      item.ItemId = shown;
      item.CustomData = "{}";
      economy.items.push_back(item);
    }
    economy.Index();
    std::vector<Store::Offer> offers;
    for (const auto& product : InApps::ALL_INAPPS())
      offers.push_back({product->ProductID, "Golds", "", 1.99});
    Store::SetOffers(std::move(offers));
    for (const std::string& page : Addresses::Probes())
      Http::Mount(page, [](const HttpRequest&) { return HttpAnswer{.status = 200}; });
    // Reads the fixture on each request, so a change of isSilent or a call of Lose takes effect
    // even in the middle of a test.
    Http::Mount("http://service", [this](const HttpRequest& request) {
      const BackendRequest asked = Read(request);
      return Serve(asked, FateOf(asked));
    });
    BackendClient::SetShared(std::make_unique<BackendClient>("http://service"));
    AddRewardPopup();
    OrvantaPurchaseContext::Instance();
    Start();
    Store().GetData();
    Play(3);
  }

  // Decides what happens to the next request of this name. The game repeats it.
  void Lose(const std::string& name, Fate fate) { losing_ = name, fate_ = fate; }
  bool isSilent = false;  // the service doesn't answer

  // The tile stays hidden until the controller has its view, so the controller is never active
  // without one. Each call makes a tile of its own, so several tiles can offer the same goods.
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

  // Crate_gold has nothing new for the player until they own this rifle. The short Play lets the
  // write reach the service.
  void LackBlueprints() {
    auto rifle = std::make_shared<WeaponState>();
    rifle->GunID = kRifle;
    rifle->ItemID = "rifle";
    Profile()->Weapons.push_back(rifle);
    manager.SetUserData("Weapons", JsonText(Profile()->Weapons), true);
    Play(0.2f);
  }

  // Asks from a second device, so the result doesn't depend on what the tested game believes. The
  // sign-in happens once, on the first call.
  int Golds() {  // according to the service
    if (!phone_) phone_.emplace(SignInOn("phone"));
    return phone_->Balance("GD");
  }
  // Closes all messages on the screen. Returns whether there were any.
  static bool WasTold() {
    bool told = false;
    // Choose(0) takes the first button, which in the store's question means paying. The frame
    // after it lets the next waiting message open.
    for (; Panel::Top(); PlayFrame()) told = true, Panel::Top()->Choose(0);
    return told;
  }
  // The tiles are counted before the popup closes. A popup that isn't open counts as 0.
  int TakeRewards() {
    const int count =
        reward->Owner().Active() ? static_cast<int>(reward->tiles->content->Children().size()) : 0;
    reward->Close();
    return count;
  }

  Ref<PopupYourRewardView> reward;

 private:
  // Silence comes first and doesn't use up the fate set by Lose. Scripts are matched by their own
  // name, such as addItem, and other requests by operation, such as WriteUserData. The exchange
  // resets the fate to Answered, so only the first match is lost and the game's repeat of it gets
  // through.
  Fate FateOf(const BackendRequest& request) {
    if (isSilent) return Fate::RequestLost;
    const std::string name =
        request.operation == "RunScript" ? request.arguments["name"] : Json(request.operation);
    return name == losing_ ? std::exchange(fate_, Fate::Answered) : Fate::Answered;
  }

  void AddRewardPopup() {
    SceneObject& popup = CreateHidden("reward");
    reward = &popup.Add<PopupYourRewardView>();
    reward->tile = std::make_shared<Template>([](SceneObject& tile) { tile.Add<RewardItemData>(); });
    reward->tiles = &popup.AddChild("tiles").Add<ScrollView>();
    reward->defaultTitle = &popup.AddChild("title");
    reward->tournamentSkinTitle = &popup.AddChild("skin title");
    PopupManager::Instance()->RegisterPopup(reward.Get());
  }

  std::optional<Game> phone_;  // belongs to the same player
  std::string losing_;
  Fate fate_ = Fate::Answered;
};
