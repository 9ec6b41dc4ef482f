// What the buy button shows. The purchase itself is in buy_paths.cpp.
#include "game/menu/paying/buy_controller.h"

#include "game/account/own.h"
#include "game/account/purchases/purchase_context.h"
#include "game/account/wallet.h"
#include "game/framework/texts/localization_text.h"
#include "game/menu/hub/main_scene_connection.h"
#include "game/menu/parts/countdown.h"
#include "game/menu/paying/crate_roll.h"
#include "game/menu/paying/running_boost.h"

namespace {

// Does nothing if the look is missing or has no text, so WriteTexts can address all looks without
// checking.
void Write(const BuyButton* look, const std::string& text) {
  if (look && look->Count) look->Count->text = text;
}
void WriteKey(const BuyButton* look, const char* key) {
  if (look && look->Count) look->Count->With<LocalizationTextUI>().SetLocalizationKey(key);
}

}

// When the boost ends, updates all buy buttons, because other boosts of its kind can be bought again.
void TimeButton::WhenEnabled() {
  StartRoutine(CountDown(Count, Expiration, [] { Own::Wallet().SendBuyEvent(); }));
}

// Activates the given look and hides the others. With null, all of them are hidden.
void BuyView::Show(const BuyButton* look) {
  for (BuyButton* one : {BtnCurrency.Get(), BtnPremium.Get(), BtnReal.Get(), BtnFree.Get(), BtnBought.Get(),
                         BtnPending.Get(), BtnDisable.Get(), static_cast<BuyButton*>(BtnTime.Get())}) {
    if (one) one->Owner().SetActive(one == look);
  }
}

// The item must not be null. Starts from "free" so that the previous item's currency and amount
// don't remain if this one has no price. A purchase in progress isn't touched: the button stays
// pending until that ends.
void BuyController::Offer(std::shared_ptr<ShopItemsData> item) {
  BuyView& view = View();
  view.ItemData = std::move(item);
  view.CurrencyType = CurrencyType::Free;
  view.CurrencyCount = 0;
  isBought = false;
  // Real money takes precedence over prices in Golds or Credits, even if the item has both.
  if (view.ItemData->IsSoldForMoney()) {
    view.CurrencyType = CurrencyType::Real;
    view.CurrencyTextCount = OrvantaPurchaseContext::Instance()->GetFormattedPrice(view.ItemData->purchaseId);
  } else if (const auto price = view.ItemData->Price()) {
    // Price skips zeros, so Golds 0 and Credits 50 gives Credits with a count of 50. Any currency
    // other than Golds is treated as Credits.
    view.CurrencyType =
        price->first == PlayerCurrencyType::Golds ? CurrencyType::Gold : CurrencyType::Credits;
    view.CurrencyCount = price->second;
  }
  CurrencyRedraw();
}

// Updates the button, since the tile may have been filled while its page was closed.
void BuyController::_OnEnable() {
  View().OnBuyBtnBuyClickEvent.Hear(this, &BuyController::OnBuyBtnBuyClick);
  Own::Wallet().OnBuyEvent.Hear(this, &BuyController::CurrencyRedraw);
  CurrencyRedraw();
}

void BuyController::_OnDisable() {
  IsFindMore = false;
}

void BuyController::SetIsBought(bool value) {
  isBought = value;
  CurrencyRedraw();
}

// Works out the state once, so that text, look and button agree. The texts come first because
// TimeButton reads its Expiration when it becomes active.
void BuyController::CurrencyRedraw() {
  const State state = CurrentState();
  WriteTexts(state);
  View().Show(LookOf(state));
  if (View().Button) View().Button->interactable = state == State::ForSale;
}

// The order sets the priority: a purchase in progress hides everything else, and a bought item is
// shown as such before its crate or boost is examined. A button without an item counts as for
// sale.
BuyController::State BuyController::CurrentState() const {
  const auto& item = View().ItemData;
  if (isPending) return State::Pending;
  if (isBought && CanBought) return State::Bought;
  if (!item) return State::ForSale;
  if (item->crateSettings && HasNothingNew(*item->crateSettings)) return State::NothingNew;
  return item->type == "Boost" ? BoostState() : State::ForSale;
}

// The pack with both boosts can only be bought while no boost is active.
BuyController::State BuyController::BoostState() const {
  const ShopItemsData& item = *View().ItemData;
  if (item.boostType == BoostTypes::Temp)
    return RunningBoost(BoostTypes::Temp) ? State::Blocked : State::ForSale;
  // Comes before the check for its kind, so that the tile of the active boost shows the remaining
  // time, while other boosts of that kind are blocked.
  if (Own::Store().HasItemInInventoty(item.purchaseId)) return State::Running;
  return RunningBoost(item.boostType) ? State::Blocked : State::ForSale;
}

BuyButton* BuyController::LookOf(State state) const {
  const BuyView& view = View();
  switch (state) {
    case State::ForSale:
      return PriceLook();
    case State::Pending:
      return view.BtnPending.Get();
    case State::Bought:
    // Both states share one look; WriteTexts gives it a different text for each.
    case State::NothingNew:
      return view.BtnBought.Get();
    case State::Running:
      return view.BtnTime.Get();
    case State::Blocked:
      return view.BtnDisable.Get();
  }
  return nullptr;
}

// Golds use BtnPremium and Credits use BtnCurrency. If the tile lacks the look for its currency,
// the result is null and Show hides all looks.
BuyButton* BuyController::PriceLook() const {
  const BuyView& view = View();
  switch (view.CurrencyType) {
    case CurrencyType::Gold:
      return view.BtnPremium.Get();
    case CurrencyType::Credits:
      return view.BtnCurrency.Get();
    case CurrencyType::Real:
      return view.BtnReal.Get();
    case CurrencyType::Free:
      return view.BtnFree.Get();
  }
  return nullptr;
}

// Fills every look, not just the one about to be shown. Only the text of BtnBought depends on the
// state.
void BuyController::WriteTexts(State state) {
  const BuyView& view = View();
  if (!view.ItemData) return;
  Write(view.BtnPremium.Get(), ToText(view.CurrencyCount));
  Write(view.BtnCurrency.Get(), ToText(view.CurrencyCount));
  Write(view.BtnReal.Get(), view.CurrencyTextCount);
  Write(view.BtnDisable.Get(), view.CurrencyTextCount);
  // An item without a price is free if it is a pack; otherwise it costs watching a video.
  WriteKey(view.BtnFree.Get(), view.ItemData->type == "Pack" ? "buy_free" : "buy_video");
  WriteKey(view.BtnBought.Get(), state == State::NothingNew ? "buy_nothing_new" : "buy_bought");
  // An active boost is in the inventory under its product id. If it isn't there, Expiration keeps
  // its value, and BoostState doesn't choose the time look.
  const auto* boost = Own::Store().GetItemFromInventory(view.ItemData->purchaseId);
  if (view.BtnTime && boost) view.BtnTime->Expiration = boost->Expiration.value_or(DateTime());
}

::MainSceneConnection* BuyController::MainSceneConnection() const {
  return Owner().Root().Get<::MainSceneConnection>();
}
