#include "game/account/purchases/purchase_service.h"

#include "engine/time/time.h"
#include "game/account/analytics/analytics_manager.h"
#include "game/account/goods.h"
#include "game/account/own.h"
#include "game/account/playfab_manager.h"
#include "game/account/purchases/in_apps.h"
#include "game/account/wallet.h"
#include "game/framework/platform/ads_manager.h"
#include "game/framework/platform/check_internet.h"
#include "game/framework/platform/platform_util.h"
#include "game/framework/texts/localization.h"

namespace {

constexpr float kReloadDelay = 1;  // seconds between the grant and reloading the player's data
constexpr const char* kFailed = "purchase_fail";

// Tells the player that a purchase has failed. Only used if they haven't paid yet.
void TellFailure() {
  PlatformUtil::ShowAlert("", Localization::GetValue(kFailed, {}));
}

}

// --- the store ---

// Registers all products as consumable, because the backend decides what can only be owned once.
void NorvelIapStrategy::Initialize() {
  if (Store::Controller()) return;
  std::vector<Store::Registration> products;
  for (const auto& product : InApps::ALL_INAPPS()) products.push_back({product->ProductID});
  Store::Initialize(std::move(products), *this);
}

void NorvelIapStrategy::OnInitialized(StoreController& controller, StoreExtensions&) {
  Log::Write(Format("Norvel IAP: OnInitializeSuccess: {0}", Time::RealNow()));
  AdsManager::Instance()->Initialize();
  for (const StoreProduct& known : controller.Products()) {
    const auto product = InApps::Find(known.id);
    if (!product) continue;
    product->Price = ToText(known.price);
    product->FormattedPrice = known.priceText;
    product->CurrencyCode = known.currency;
    product->Description = known.description;
    product->TitleLocalizationKey = known.title;
  }
}

void NorvelIapStrategy::OnInitializeFailed(InitializationFailureReason reason) {
  Log::Write(Format("OnInitializeFailed InitializationFailureReason:{0}", EnumName(reason)));
  AdsManager::Instance()->Initialize();
}

std::string NorvelIapStrategy::GetFormattedPrice(const std::string& productId) const {
  const StoreController* store = Store::Controller();
  const StoreProduct* product = store ? store->Product(productId) : nullptr;
  return product ? product->priceText : "";
}

// --- a purchase ---

bool NorvelIapStrategy::PurchaseProduct(const std::string& productId, Action OnSuccess, Action OnFail) {
  if (_isPurchasing || !CanAskStore(productId)) return TellFailure(), false;
  Log::Write(Format("Purchasing product asychronously: '{0}'", productId));
  AnalyticsManager::Instance()->TrackInitiateIAP(productId);
  _isPurchasing = true;
  _OnSuccess = std::move(OnSuccess);
  _OnFail = std::move(OnFail);
  Store::Controller()->InitiatePurchase(productId);
  return true;
}

bool NorvelIapStrategy::CanAskStore(const std::string& productId) {
  auto* backend = PlayFabManager::Instance();
  if (!backend->IsClientAuthenticated()) {
    Log::Warning("NorvelIapStrategy::PurchaseProduct Must be logged in to call this method " + productId);
    backend->LogIn();
    return false;
  }
  if (!CheckInternetService::Instance()->IsInternetAvailable()) {
    Log::Write("NorvelIapStrategy::PurchaseProduct Network NotReachable  Show Alert here ");
    return false;
  }
  const StoreController* store = Store::Controller();
  if (!store) return Initialize(), false;
  const StoreProduct* product = store->Product(productId);
  if (product && product->available) return true;
  Log::Write(
      "BuyProductID: FAIL. Not purchasing product, either is not found or is not available for purchase");
  return false;
}

// Also called for purchases that were left open when the game was last closed. The backend client sends the
// request once the player has signed in.
PurchaseProcessingResult NorvelIapStrategy::ProcessPurchase(const StoreProduct& product) {
  _isPurchasing = true;
  Log::Write(Format("NorvelIapStrategy::OnPurchaseSuccessful productID {0}, transactionID {1}", product.id,
                    product.transactionId));
  // The service may have forgotten the session while the player was paying.
  auto* backend = PlayFabManager::Instance();
  if (_OnFail && !backend->IsClientAuthenticated()) backend->LogIn();
  BackendClient::Shared().GrantStorePurchase(
      product.id, product.receipt, product.transactionId,
      IfAlive(this, [this, product](const Done&) { OnGranted(product); }),
      IfAlive(this, [this, product](const BackendError& error) { OnNotGranted(product, error); }));
  return PurchaseProcessingResult::Pending;
}

void NorvelIapStrategy::OnGranted(const StoreProduct& product) {
  const std::string name =
      Localization::Instance()->GetValueByKey(product.id, {}, Localization::EnglishLanguage);
  AnalyticsManager::LogInApp(product.transactionId, name, product.id, static_cast<float>(product.price), 0,
                             "BuyServerSuccess", product.currency);
  AnalyticsManager::Instance()->TrackSuccessfulIAP();
  StartRoutine(UpdateData(product.id));
  Store::Controller()->ConfirmPendingPurchase(product.id);
}

Routine NorvelIapStrategy::UpdateData(std::string productId) {
  co_await RealSeconds(kReloadDelay);
  const auto loaded = [this, productId](bool) {
    OnUpdateSuccessPurchase.Raise(productId);
    Own::Wallet().SendBuyEvent();
    _isPurchasing = false;
    _OnFail = {};
    if (const Action then = std::exchange(_OnSuccess, {})) then();
  };
  Own::Store().GetCombinedInfo(IfAlive(this, loaded));
}

void NorvelIapStrategy::OnNotGranted(const StoreProduct& product, const BackendError& error) {
  // This was the first request to notice that the session has ended. Sign in, and send it again.
  if (_OnFail && error.code == BackendError::kNotSignedIn) {
    ProcessPurchase(product);
    return;
  }
  Log::Warning(Format("NorvelIapStrategy: {0} wasn't granted: {1}", product.id, error.Text()));
  // If it was granted to another account, it can't be granted here. It is confirmed all the same: if it
  // stayed open, nobody could buy the product again on this device.
  if (error.code == BackendError::kGrantedToAnother) Store::Controller()->ConfirmPendingPurchase(product.id);
  Own::Store().OnNotGranted(error);
  const auto loaded = [this, productId = product.id, error](bool) {
    const bool isAwaited = bool(_OnFail);  // false if it was left open when the game was last closed
    Fail(productId);
    if (isAwaited) TellRefusal(error, kFailed);
  };
  Own::Store().GetCombinedInfo(IfAlive(this, loaded));
}

void NorvelIapStrategy::OnPurchaseFailed(const StoreProduct& product, PurchaseFailureReason reason) {
  const std::string name(EnumName(reason));
  AnalyticsManager::Instance()->TrackPurchaseFailure(name);
  Log::Write(
      Format("OnPurchaseFailed: FAIL. Product: '{0}', PurchaseFailureReason: {1}", product.storeId, name));
  Fail(product.id);
  if (reason != PurchaseFailureReason::UserCancelled) TellFailure();
}

void NorvelIapStrategy::Fail(const std::string& productId) {
  _isPurchasing = false;
  _OnSuccess = {};
  if (const Action then = std::exchange(_OnFail, {})) then();
  OnUpdateFailPurchase.Raise(productId);
}
