// The buy button of every tile and popup that sells something. It shows the price, pays, waits for the answer
// and shows what the player has received.
//
//   BuyController& buy = AddBuyButton(tile, place);   // content/menu/shop/look.h
//   buy.Offer(item);                                  // again whenever the tile is filled
#pragma once

#include "engine/base/event.h"
#include "engine/ui/button.h"
#include "game/framework/core/ui_controller.h"
#include "game/menu/parts/shop_items_data.h"
#include "game/widgets/value_views.h"

class MainSceneConnection;

// One of the button's looks.
class BuyButton : public UIView {
 public:
  Ref<Text> Count;  // the price, or a text instead of it
};

// Shows the remaining time of the boost that the tile sells.
class TimeButton : public BuyButton {
 public:
  DateTime Expiration;  // set this before showing it

 protected:
  void WhenEnabled() override;
};

class BuyView : public UIView {
 public:
  Event<> OnBuyBtnBuyClickEvent;
  Event<> OnBuyPendingEndEvent;  // raised after each purchase, even if it failed

  std::shared_ptr<ShopItemsData> ItemData;
  ::CurrencyType CurrencyType = ::CurrencyType::Free;
  std::uint32_t CurrencyCount = 0;  // Golds or Credits
  std::string CurrencyTextCount;    // the price in real money, as formatted by the store

  // The looks. Only one is shown; each may be null. The first four show the price: in Credits, in Golds, in
  // real money, or free (possibly for watching a video).
  Ref<BuyButton> BtnCurrency, BtnPremium, BtnReal, BtnFree;
  Ref<BuyButton> BtnBought, BtnPending;
  Ref<BuyButton> BtnDisable;  // for a boost that can't be bought while another of its kind is active
  Ref<TimeButton> BtnTime;    // for a boost that is active
  Ref<::Button> Button;

  void OnBuyBtnBuyClick() { OnBuyBtnBuyClickEvent.Raise(); }
  void Show(const BuyButton* look);
};

class BuyController : public UIController<BuyView> {
 public:
  // For analytics: whether the player came to the store by a "find more" button. Any buy button that is
  // disabled resets it.
  inline static bool IsFindMore = false;

  bool CanBought = true;  // whether the button shows a purchased item as bought

  // Sells this item from now on. Products cost real money unless they are free. Other items cost their first
  // price in Golds or Credits. Items without a price cost watching a video, except for packs, which are then
  // free.
  void Offer(std::shared_ptr<ShopItemsData> item);
  void CurrencyRedraw();

  bool IsBought() const { return isBought; }
  void SetIsBought(bool value);
  bool IsPending() const { return isPending; }

  // Buys the item. Does nothing for a free crate: its tile first checks whether it is available yet, then
  // calls ShowVideo.
  void OnBuyBtnBuyClick();
  void ShowVideo();

  ::MainSceneConnection* MainSceneConnection() const;  // null in a match

 protected:
  void _OnEnable() override;
  void _OnDisable() override;

 private:
  enum class State { ForSale, Pending, Bought, NothingNew, Running, Blocked };
  State CurrentState() const;
  State BoostState() const;
  BuyButton* LookOf(State state) const;
  BuyButton* PriceLook() const;
  void WriteTexts(State state);

  // The steps of a purchase.
  void Buy();
  void BuyForMoney();
  void Begin();
  void OnAnswer(bool granted);
  void OnSuccess();
  void End();
  void TakeFromBlackMarket();
  void TrackPurchase() const;
  std::vector<CrateOptionItem> Rewards() const;

  bool isBought = false, isPending = false;
  // The item that is being bought. The button may sell another one before the service has answered.
  std::shared_ptr<const ShopItemsData> purchase;
  std::vector<CrateOptionItem> DropedItems;  // the contents of the crate that is being bought
  std::set<std::string> hadBefore;  // items in the pack that the player already owned; not shown as received
};
