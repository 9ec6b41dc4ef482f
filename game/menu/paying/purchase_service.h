// Buys in the platform's store: paid there, granted by the backend, and only then confirmed. What wasn't
// granted stays open in the store, which delivers it again: with the next press on the product, or at the
// next start.
#pragma once

#include "engine/base/event.h"
#include "engine/scene/component.h"
#include "services/store/store.h"

struct BackendError;

class NorvelIapStrategy : public Component, public StoreListener {
 public:
  using Action = std::function<void()>;

  Event<std::string> OnUpdateSuccessPurchase;  // the product's id; the player's data has been loaded anew
  Event<std::string> OnUpdateFailPurchase;     // failed or cancelled

  void Initialize();  // registers all products
  bool isPurchasing() const { return _isPurchasing; }
  // False: the store wasn't asked, and neither action follows. Otherwise exactly one does.
  bool PurchaseProduct(const std::string& productId, Action OnSuccess, Action OnFail);
  std::string GetFormattedPrice(const std::string& productId) const;  // empty until the store has answered

 private:
  void OnInitialized(StoreController& controller, StoreExtensions& extensions) override;
  void OnInitializeFailed(InitializationFailureReason reason) override;
  PurchaseProcessingResult ProcessPurchase(const StoreProduct& product) override;
  void OnPurchaseFailed(const StoreProduct& product, PurchaseFailureReason reason) override;

  bool CanAskStore(const std::string& productId);
  void OnGranted(const StoreProduct& product);
  void OnNotGranted(const std::string& productId, const BackendError& error);
  Routine UpdateData(std::string productId);
  void Fail(const std::string& productId);

  bool _isPurchasing = false;
  Action _OnSuccess, _OnFail;  // none for what the store delivers by itself
};
