// The platform's store, where products are bought for real money. This one takes none: a panel names the
// product, and whoever agrees has bought it. Answers come on a later frame, never inside the call.
//
// A purchase is open from its payment until it is confirmed. An open one outlives the process: it is
// delivered again after the next initialization.
#pragma once

enum class ProductType { Consumable, NonConsumable, Subscription };

struct StoreProduct {
  std::string id, storeId;
  ProductType type = ProductType::Consumable;
  bool available = false;              // for purchase
  std::string receipt, transactionId;  // of its open purchase; empty without one
  double price = 0;
  std::string priceText, title, description;  // as the store shows them
  std::string currency;                       // its ISO code
};

enum class PurchaseFailureReason {
  PurchasingUnavailable,
  ExistingPurchasePending,
  ProductUnavailable,
  SignatureInvalid,
  UserCancelled,
  PaymentDeclined,
  DuplicateTransaction,
  Unknown
};
enum class InitializationFailureReason { PurchasingUnavailable, NoProductsAvailable, AppNotKnown };
enum class PurchaseProcessingResult { Complete, Pending };  // Pending: it stays open until it is confirmed

class StoreController {
 public:
  const std::vector<StoreProduct>& Products() const;       // those registered, in their order
  const StoreProduct* Product(std::string_view id) const;  // or none
  void InitiatePurchase(const std::string& id);            // an open one is delivered again instead
  void ConfirmPendingPurchase(const std::string& id);
};

class StoreExtensions {
 public:
  void ContinuePromotionalPurchases() {}  // none are held back here
};

// Who buys. The store forgets it with its end, and keeps what it would have delivered.
class StoreListener {
 public:
  virtual ~StoreListener();
  virtual void OnInitialized(StoreController& controller, StoreExtensions& extensions) = 0;
  virtual void OnInitializeFailed(InitializationFailureReason reason) = 0;
  virtual PurchaseProcessingResult ProcessPurchase(const StoreProduct& product) = 0;
  virtual void OnPurchaseFailed(const StoreProduct& product, PurchaseFailureReason reason) = 0;
};

namespace Store {

struct Registration {
  std::string id;
  ProductType type = ProductType::Consumable;
};
void Initialize(std::vector<Registration> products, StoreListener& listener);
StoreController* Controller();  // none until initialized

// What the store knows of a product; app/ sets it from the economy. One without an offer can't be bought.
struct Offer {
  std::string id, title, description;  // in English
  double price = 0;                    // in kCurrency
  int amount = 0;                      // of what the title names; 0: not counted
};
inline constexpr const char* kCurrency = "USD";
void SetOffers(std::vector<Offer> offers);
// Stands wherever prices do.
inline constexpr const char* kPricesAreForShow = "Prices in dollars are for show: this store takes no money.";
std::string TitleOf(const std::string& id);  // "400 Golds", in the player's language

// For tests: how the next initializations and purchases end. None: they work.
void FailInitialization(std::optional<InitializationFailureReason> reason);
void FailPurchases(std::optional<PurchaseFailureReason> reason);

}
