// Buys products for real money, one at a time, and returns their prices.
#pragma once

#include "engine/base/event.h"
#include "game/framework/core/singletons.h"

class NorvelIapStrategy;

class OrvantaPurchaseContext : public DontDestroyMonoSingleton<OrvantaPurchaseContext> {
 public:
  using Action = std::function<void()>;
  using PromoAction = std::function<void(const std::string& productId)>;

  Event<std::string> OnSuccessPurchase, OnFailPurchase;  // these pass the product's id

  // Returns false, and calls neither action, if the purchase can't start: another one is running, the player
  // is offline or signed out, or the product is unknown. Otherwise, exactly one action is called. Cancelling
  // counts as a failure.
  bool PurchaseProduct(const std::string& productId, Action success, Action fail);
  // Returns the last known price if the store hasn't answered yet.
  std::string GetFormattedPrice(const std::string& productId) const;
  bool IsPurchasing() const;
  bool IsPurchasingDelay() const { return IsPurchasing(); }

  // Called after the purchase of a promotional product. The next purchase that starts with
  // PurchaseProduct removes the action.
  void SetOnSuccessPromoPurchaseEvent(PromoAction action) { OnSuccessPromoPurchase = std::move(action); }

  // For purchases that the player has started in the platform's store. This platform doesn't have them.
  bool IsPromotionalPurchase() const { return false; }
  void ContinuePromotionalPurchases() {}

 protected:
  void OnCreate() override;  // initializes the store

 private:
  void UpdateSuccessPurchase(const std::string& productId);
  void UpdateFailPurchase(const std::string& productId);

  Ref<NorvelIapStrategy> _strategy;
  PromoAction OnSuccessPromoPurchase;
};
