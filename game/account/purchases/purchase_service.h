// Buys products in the platform's store. The player pays there, the backend grants the product, and only then
// is the purchase confirmed. If it wasn't granted, it stays open in the store, which delivers it again when
// the player next tries to buy the product or starts the game.
#pragma once

#include "engine/base/event.h"
#include "engine/scene/component.h"
#include "services/store/store.h"

struct BackendError;

class NorvelIapStrategy : public Component, public StoreListener {
 public:
  using Action = std::function<void()>;

  // Passes the product's id, after the player's data has been reloaded.
  Event<std::string> OnUpdateSuccessPurchase;
  Event<std::string> OnUpdateFailPurchase;  // also raised if the player cancels

  void Initialize();  // registers all products with the store
  bool isPurchasing() const { return _isPurchasing; }
  // Returns false, and calls neither action, if the purchase can't start. Otherwise, exactly one action is
  // called.
  bool PurchaseProduct(const std::string& productId, Action OnSuccess, Action OnFail);
  std::string GetFormattedPrice(const std::string& productId) const;  // empty until the store has answered

 private:
  void OnInitialized(StoreController& controller, StoreExtensions& extensions) override;
  void OnInitializeFailed(InitializationFailureReason reason) override;
  PurchaseProcessingResult ProcessPurchase(const StoreProduct& product) override;
  void OnPurchaseFailed(const StoreProduct& product, PurchaseFailureReason reason) override;

  bool CanAskStore(const std::string& productId);
  void OnGranted(const StoreProduct& product);
  void OnNotGranted(const StoreProduct& product, const BackendError& error);
  Routine UpdateData(std::string productId);
  void Fail(const std::string& productId);

  bool _isPurchasing = false;
  Action _OnSuccess, _OnFail;  // empty for purchases that the store delivers by itself
};
