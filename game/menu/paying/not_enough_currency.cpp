/*
 * Turns a missing amount into tiles that sell enough to cover it. Show() and Offer() only store
 * the amount and the mode before the base class shows the popup. WhenEnabled() then builds the
 * contents from these fields, so they must be set first.
 */
#include "game/menu/paying/not_enough_currency.h"

#include "game/account/analytics/analytics_manager.h"
#include "game/framework/texts/localization_text.h"
#include "game/menu/hub/main_scene_connection.h"
#include "game/menu/paying/buy_controller.h"
#include "game/menu/shell/menu_hud.h"

namespace {

constexpr int kLeastOffer = 100, kOffers = 2;

}

// Null in a match.
MenuHUDView* PopupNotEnoughCurrencyView::Bar() const {
  const auto* hub = Owner().Root().Get<MainSceneConnection>();
  return hub ? &hub->_menuHUDController->View() : nullptr;
}

void PopupNotEnoughCurrencyView::Show(int price) {
  missing = price < 1 ? kLeastOffer : price;
  isAskedFor = false;
  HidingPopupView::Show();
}

void PopupNotEnoughCurrencyView::Offer(CurrencyType type) {
  CurCurrencyType = type;
  missing = kLeastOffer;
  isAskedFor = true;
  HidingPopupView::Show();
}

void PopupNotEnoughCurrencyView::WhenEnabled() {
  HidingPopupView::WhenEnabled();
  const bool isGold = CurCurrencyType != CurrencyType::Credits;
  GoldPrice->SetActive(isGold);
  CreditsPrice->SetActive(!isGold);
  _textPrice->SetParameters(missing);
  _textPrice->Owner().SetActive(!isAskedFor);
  btnMoreCurrency->SetActive(Bar());
  items.Fit(FindNearestPurchases(),
            [this](CurrencyItem& item, const std::shared_ptr<InAppPurchase>& product) {
              item.OnFillItem(*product, true);
              // This event is raised after failed purchases too, so the popup closes either way.
              item.BuyController->View().OnBuyPendingEndEvent.Hear(this, &PopupNotEnoughCurrencyView::Close);
            });
  AnalyticsManager::Instance()->TrackNotEnoughCurrency();
}

void PopupNotEnoughCurrencyView::WhenPaused(bool paused) {
  // Closes when the game resumes, not when it is paused.
  if (!paused) Close();
}

// Relies on the lists being sorted by value.
InApps::List PopupNotEnoughCurrencyView::FindNearestPurchases() const {
  const InApps::List& all =
      CurCurrencyType == CurrencyType::Credits ? InApps::CREDITS_INAPPS() : InApps::GOLD_INAPPS();
  InApps::List nearest;
  for (const auto& product : all) {
    // The currency that a bundle lacks is -1, so the maximum is the one it sells. If 1200 Golds
    // are missing, this skips 400 and 1000 and offers 2000 and 5000; if 12000 are missing, only
    // 25000 remains.
    if (std::max(product->GoldValue, product->CreditValue) >= missing) nearest.push_back(product);
    if (std::ssize(nearest) == kOffers) break;
  }
  return nearest;
}

void PopupNotEnoughCurrencyView::OnBtnMoreCurrency() {
  PopupManager::Instance()->CloseAllPopups();
  if (Bar()) Bar()->OnBtnStoreCurrencyClick();
}
