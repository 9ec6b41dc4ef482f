// The buy button of every tile and popup that sells something: it shows the price, pays, waits for the answer
// and shows what has come.
//
//   BuyController& buy = AddBuyButton(tile, place);   // content/menu/shop/look.h
//   buy.Offer(item);                                  // again whenever the tile is filled
#pragma once

#include "engine/base/event.h"
#include "engine/ui/button.h"
#include "game/framework/core/ui_controller.h"
#include "game/framework/screens/value_views.h"
#include "game/menu/paying/shop_items_data.h"

class MainSceneConnection;

// One look of the button.
class BuyButton : public UIView {
 public:
  Ref<Text> Count;  // the price, or what it says instead
};

// How long the tile's own boost still runs.
class TimeButton : public BuyButton {
 public:
  DateTime Expiration;  // set before it is shown

 protected:
  void WhenEnabled() override;
};

class BuyView : public UIView {
 public:
  Event<> OnBuyBtnBuyClickEvent;
  Event<> OnBuyPendingEndEvent;  // after each purchase, whatever came of it

  std::shared_ptr<ShopItemsData> ItemData;
  ::CurrencyType CurrencyType = ::CurrencyType::Free;
  std::uint32_t CurrencyCount = 0;  // Golds or Credits
  std::string CurrencyTextCount;    // real money, as the store writes it

  // The looks. One is shown; any may be absent.
  Ref<BuyButton> BtnCurrency, BtnPremium, BtnReal, BtnFree;  // Credits, Golds, real money, nothing or a video
  Ref<BuyButton> BtnBought, BtnPending;
  Ref<BuyButton> BtnDisable;  // a boost: another one of its kind runs
  Ref<TimeButton> BtnTime;    // a boost: this one runs
  Ref<::Button> Button;

  void OnBuyBtnBuyClick() { OnBuyBtnBuyClickEvent.Raise(); }
  void Show(const BuyButton* look);
};

class BuyController : public UIController<BuyView> {
 public:
  // The way into the store was a button "find more". Each button that is hidden clears it.
  inline static bool IsFindMore = false;

  bool CanBought = true;  // it can be had once: then the tile says so

  // Sells this from now on. It costs real money when it is a product that isn't free, else its first price in
  // Golds or Credits, else nothing. What costs nothing and is no pack is paid by a video.
  void Offer(std::shared_ptr<ShopItemsData> item);
  void CurrencyRedraw();

  bool IsBought() const { return isBought; }
  void SetIsBought(bool value);
  bool IsPending() const { return isPending; }

  // What a press does, except on a free crate: its tile looks first whether it is due, and starts the video
  // that pays.
  void OnBuyBtnBuyClick();
  void ShowVideo();

  ::MainSceneConnection* MainSceneConnection() const;  // none in a match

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

  // A purchase, from the press to its end.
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
  std::vector<CrateOptionItem> DropedItems;  // out of the crate that is being bought
  std::set<std::string> hadBefore;           // what the pack that is being bought brings only once
};
