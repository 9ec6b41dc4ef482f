// The platform's store, which sells products for real money. This one takes no money: a panel names the
// product, and the player gets it by agreeing. Answers arrive in a later frame, never during the call.
//
// A purchase is open from its payment until it is confirmed. Open purchases survive the end of the process,
// and are delivered again after the next initialization.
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
enum class PurchaseProcessingResult { Complete, Pending };  // Pending: stays open until confirmed

class StoreController {
 public:
  const std::vector<StoreProduct>& Products() const;       // the registered ones, in order
  const StoreProduct* Product(std::string_view id) const;  // null if unknown
  void InitiatePurchase(const std::string& id);            // if it is already open, delivers it again
  void ConfirmPendingPurchase(const std::string& id);
};

class StoreExtensions {
 public:
  void ContinuePromotionalPurchases() {}  // this store never delays them
};

// Receives the store's events. After it is destroyed, undelivered purchases wait for the next listener.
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
StoreController* Controller();  // null until initialized

// What the store knows about a product; app/ sets this from the economy. Products without an offer can't be
// bought.
struct Offer {
  std::string id, title, description;  // in English
  double price = 0;                    // in kCurrency
  int amount = 0;                      // number shown with the title; 0: none
  std::string wearer = {};             // for skins: the weapon's name
};
inline constexpr const char* kCurrency = "USD";
void SetOffers(std::vector<Offer> offers);
// Shown wherever there are prices.
inline constexpr const char* kPricesAreForShow = "Prices in dollars are for show: this store takes no money.";
std::string TitleOf(const std::string& id);  // "400 Golds", "Ranger: Flames", in the player's language

// For tests: let the next initializations and purchases fail. Empty: they succeed again.
void FailInitialization(std::optional<InitializationFailureReason> reason);
void FailPurchases(std::optional<PurchaseFailureReason> reason);

}
