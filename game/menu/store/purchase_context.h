// Purchases for real money.
#pragma once

#include "engine/base/event.h"
#include "game/framework/core/singletons.h"

class OrvantaPurchaseContext : public DontDestroyMonoSingleton<OrvantaPurchaseContext> {
 public:
  Event<std::string> OnSuccessPurchase, OnFailPurchase;  // the product's id

  bool IsPurchasingDelay() const { return isPurchasingDelay; }
  bool IsPurchasing() const { return isPurchasing; }
  bool IsPromotionalPurchase() const { return isPromotionalPurchase; }  // begun in the platform's store
  void ContinuePromotionalPurchases() {}

 private:
  bool isPurchasingDelay = false, isPurchasing = false, isPromotionalPurchase = false;
};
