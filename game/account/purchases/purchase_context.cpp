/*
 * Stands between the game and NorvelIapStrategy, which does the actual buying. OnCreate adds the
 * strategy to the same object and listens to its two events; the results are logged and passed on
 * through this class's own events. PurchaseProduct and GetFormattedPrice need the strategy, so
 * they may only be called after OnCreate.
 */
#include "game/account/purchases/purchase_context.h"

#include "engine/storage/settings.h"
#include "game/account/analytics/analytics_manager.h"
#include "game/account/purchases/in_apps.h"
#include "game/account/purchases/purchase_service.h"
#include "game/framework/texts/localization.h"

void OrvantaPurchaseContext::OnCreate() {
  _strategy = &Owner().Add<NorvelIapStrategy>();
  // Listen before initializing, because the store may also deliver purchases that were left open
  // earlier.
  _strategy->OnUpdateSuccessPurchase.Add(this, &OrvantaPurchaseContext::UpdateSuccessPurchase);
  _strategy->OnUpdateFailPurchase.Add(this, &OrvantaPurchaseContext::UpdateFailPurchase);
  _strategy->Initialize();
}

bool OrvantaPurchaseContext::IsPurchasing() const {
  return _strategy && _strategy->isPurchasing();
}

bool OrvantaPurchaseContext::PurchaseProduct(const std::string& productId, Action success, Action fail) {
  if (!_strategy->PurchaseProduct(productId, std::move(success), std::move(fail))) return false;
  // Cleared only once a purchase has started, so a refused one keeps the action. Set a new action
  // after PurchaseProduct has returned true, or it is lost here.
  OnSuccessPromoPurchase = {};
  return true;
}

// Until the store answers, returns the last price that it sent.
std::string OrvantaPurchaseContext::GetFormattedPrice(const std::string& productId) const {
  const std::string price = _strategy->GetFormattedPrice(productId);
  if (price.empty()) return Settings::GetText(productId, Localization::GetValue(productId, {}));
  // Saves the price only if it has changed, for the next time the store hasn't answered.
  if (price != Settings::GetText(productId)) Settings::SetText(productId, price);
  return price;
}

void OrvantaPurchaseContext::UpdateSuccessPurchase(const std::string& productId) {
  Log::Write("PurchaseContext::UpdateSuccessPurchase productId = " + productId);
  AnalyticsManager::Instance()->TrackPurchase("Any IAP");
  // The strategy still counts as purchasing while these listeners run, so they can't start another
  // purchase.
  OnSuccessPurchase.Raise(productId);
  const auto product = InApps::Find(productId);
  // Products that KeepOnly has removed aren't found, and then only the event is raised.
  if (product && product->IsPromo && OnSuccessPromoPurchase) OnSuccessPromoPurchase(productId);
}

void OrvantaPurchaseContext::UpdateFailPurchase(const std::string& productId) {
  Log::Write("PurchaseContext::UpdateFailPurchase");
  OnFailPurchase.Raise(productId);
}
