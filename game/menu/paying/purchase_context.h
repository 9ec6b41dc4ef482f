// Purchases for real money, one at a time, and the prices that tiles show for them.
#pragma once

#include "engine/base/event.h"
#include "game/framework/core/singletons.h"

class NorvelIapStrategy;

class OrvantaPurchaseContext : public DontDestroyMonoSingleton<OrvantaPurchaseContext> {
 public:
  using Action = std::function<void()>;
  using PromoAction = std::function<void(const std::string& productId)>;

  Event<std::string> OnSuccessPurchase, OnFailPurchase;  // the product's id

  // False: busy, offline, signed out or unknown, and neither action follows. Otherwise exactly one does; who
  // cancels has failed.
  bool PurchaseProduct(const std::string& productId, Action success, Action fail);
  std::string GetFormattedPrice(const std::string& productId) const;  // also before the store has answered
  bool IsPurchasing() const;
  bool IsPurchasingDelay() const { return IsPurchasing(); }

  // Runs after the purchase of a product that offers sell. A purchase that a tile starts forgets it.
  void SetOnSuccessPromoPurchaseEvent(PromoAction action) { OnSuccessPromoPurchase = std::move(action); }

  // Purchases that were begun in the platform's store: this platform has none.
  bool IsPromotionalPurchase() const { return false; }
  void ContinuePromotionalPurchases() {}

 protected:
  void OnCreate() override;  // starts the store

 private:
  void UpdateSuccessPurchase(const std::string& productId);
  void UpdateFailPurchase(const std::string& productId);

  Ref<NorvelIapStrategy> _strategy;
  PromoAction OnSuccessPromoPurchase;
};
