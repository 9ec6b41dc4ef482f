/*
 * Runs a store in which purchases cost nothing but take the usual steps. InitiatePurchase asks the
 * player in a panel, Pay saves an open transaction, and Deliver hands it to the listener until it
 * is confirmed. Open transactions are kept in a file and delivered again after the next
 * initialization. Reports to the listener are posted to the main thread, and offers must be set
 * before the initialization is finished, because the products are built from them then.
 */
#include "services/store/store.h"

#include "engine/base/clock.h"
#include "engine/base/json.h"
#include "engine/base/random.h"
#include "engine/base/text.h"
#include "engine/storage/files.h"
#include "engine/time/main_thread.h"
#include "services/panels/panel.h"

namespace {

constexpr const char* kNoMoney =
    "Nothing is charged: this store takes no money, and the price of {0} is only for show.";

// A purchase that has been paid for, but not confirmed.
struct Transaction {
  std::string id, product, receipt;
  FIELDS(Transaction, id, product, receipt)
};

StoreController controller;
StoreExtensions extensions;
// Not owned. The listener's destructor clears it, so each posted task checks it again.
StoreListener* listener = nullptr;
bool isInitialized = false;
std::vector<StoreProduct> products;
// Matches store.json after each successful write. One entry stays here until its product is
// confirmed.
std::vector<Transaction> open;
std::unordered_map<std::string, Store::Offer> offers;
std::string asking;  // the product whose panel is open
std::optional<InitializationFailureReason> initializationFailure;
std::optional<PurchaseFailureReason> purchaseFailure;

Files::Path OpenFile() {
  return Files::PlayerFolder() / "store.json";
}

void ReadOpen() {
  open.clear();
  const auto text = Files::Read(OpenFile());
  if (!text) return;
  if (auto read = ReadJson<std::vector<Transaction>>(*text, "The store's open purchases")) {
    open = std::move(*read);
  } else {
    // An unreadable file is moved away, because the next WriteOpen would otherwise overwrite it.
    Files::SetAside(OpenFile());
  }
}

bool WriteOpen() {
  return Files::Write(OpenFile(), JsonText(Json(open)));
}

// The pointer is valid only until `open` changes.
const Transaction* OpenOf(std::string_view product) {
  const auto found =
      std::find_if(open.begin(), open.end(), [&](const Transaction& one) { return one.product == product; });
  return found == open.end() ? nullptr : &*found;
}

StoreProduct Registered(const Store::Registration& registration) {
  StoreProduct product;
  product.id = product.storeId = registration.id;
  product.type = registration.type;
  const auto offer = offers.find(product.id);
  // Without an offer the product keeps only its id and type, and InitiatePurchase then refuses it
  // unless it is available by default.
  if (offer == offers.end()) return product;
  product.available = true;
  product.title = Store::TitleOf(product.id), product.description = Panel::Say(offer->second.description);
  product.price = offer->second.price, product.currency = Store::kCurrency;
  // Two decimals, so a price of 4.5 is shown as "$4.50".
  product.priceText = Format("${0:F2}", product.price);
  return product;
}

// The product, with the receipt of its open purchase.
StoreProduct Current(const std::string& id) {
  const StoreProduct* known = controller.Product(id);
  // An id that wasn't registered still gets a product, so that its failure can be reported.
  StoreProduct product = known ? *known : Registered({id});
  if (const Transaction* transaction = OpenOf(id))
    product.receipt = transaction->receipt, product.transactionId = transaction->id;
  return product;
}

void Deliver(const std::string& id) {
  // Checked when the task runs, since the listener may be gone or an earlier delivery may have
  // been confirmed by then.
  if (!listener || !OpenOf(id)) return;
  // With any other result the purchase stays open, and is delivered again by the next
  // InitiatePurchase or initialization.
  if (listener->ProcessPurchase(Current(id)) == PurchaseProcessingResult::Complete)
    controller.ConfirmPendingPurchase(id);
}
void DeliverSoon(const std::string& id) {
  MainThread::Post([id] { Deliver(id); });
}

void Fail(const std::string& id, PurchaseFailureReason reason) {
  MainThread::Post([id, reason] {
    if (listener) listener->OnPurchaseFailed(Current(id), reason);
  });
}

// Saves the purchase before reporting it, so that nothing paid for is ever lost.
void Pay(const std::string& id) {
  const std::string transaction = Random::Shared().Guid();
  const Json receipt{{"product", id}, {"transaction", transaction}, {"time", Clock::Shared().Utc()}};
  open.push_back({transaction, id, JsonText(receipt)});
  if (WriteOpen()) return DeliverSoon(id);
  // Takes back the entry that couldn't be saved, so memory matches the file and the purchase
  // counts as declined.
  open.pop_back();
  Fail(id, PurchaseFailureReason::PaymentDeclined);
}

void AskPlayer(const StoreProduct& product) {
  // Blocks other purchases until the panel is answered.
  asking = product.id;
  const std::string price = Format(Panel::Say(kNoMoney), product.priceText);
  const std::string text = Panel::Say(offers[product.id].description) + "\n" + price;
  PanelContent content{
      Store::TitleOf(product.id), text, {Panel::Say("Get it for free"), Panel::Say("Cancel")}};
  content.costs = true;
  Panel::Show(std::move(content), [id = product.id](int button, const std::string&) {
    // Cleared for both answers; otherwise each later purchase would fail as pending.
    asking.clear();
    if (button == 0) return Pay(id);
    Fail(id, PurchaseFailureReason::UserCancelled);
  });
}

void FinishInitialization(const std::vector<Store::Registration>& registrations) {
  // The listener may have been destroyed between Initialize and this task.
  if (!listener) return;
  if (initializationFailure) return listener->OnInitializeFailed(*initializationFailure);
  if (registrations.empty())
    return listener->OnInitializeFailed(InitializationFailureReason::NoProductsAvailable);
  products.clear();
  for (const auto& registration : registrations) products.push_back(Registered(registration));
  ReadOpen();
  // Set before the listener is told, so that Store::Controller() already works inside
  // OnInitialized.
  isInitialized = true;
  listener->OnInitialized(controller, extensions);
  for (const Transaction& transaction : open) {
    // Only posted here, because a confirmation erases from `open` and would break this loop.
    // Purchases of products no longer registered stay saved.
    if (controller.Product(transaction.product)) DeliverSoon(transaction.product);
  }
}

}

const std::vector<StoreProduct>& StoreController::Products() const {
  return products;
}
const StoreProduct* StoreController::Product(std::string_view id) const {
  const auto found =
      std::find_if(products.begin(), products.end(), [&](const StoreProduct& one) { return one.id == id; });
  // Points into `products`, which the next initialization rebuilds.
  return found == products.end() ? nullptr : &*found;
}

void StoreController::InitiatePurchase(const std::string& id) {
  const StoreProduct* product = Product(id);
  if (!product || !product->available) return Fail(id, PurchaseFailureReason::ProductUnavailable);
  // A purchase already paid for is delivered again instead of being bought twice. This comes
  // before the forced failure and the check for an open panel.
  if (OpenOf(id)) return DeliverSoon(id);
  if (purchaseFailure) return Fail(id, *purchaseFailure);
  if (!asking.empty()) return Fail(id, PurchaseFailureReason::ExistingPurchasePending);
  AskPlayer(*product);
}

void StoreController::ConfirmPendingPurchase(const std::string& id) {
  // Writes the file only if something was erased, so confirming twice does no harm.
  if (std::erase_if(open, [&](const Transaction& one) { return one.product == id; }) > 0) WriteOpen();
}

StoreListener::~StoreListener() {
  // A newer listener may have taken over, and must stay registered when the old one is destroyed.
  if (listener == this) listener = nullptr;
}

void Store::Initialize(std::vector<Registration> registrations, StoreListener& newListener) {
  listener = &newListener;
  MainThread::Post([registrations = std::move(registrations)] { FinishInitialization(registrations); });
}
StoreController* Store::Controller() {
  return isInitialized ? &controller : nullptr;
}

void Store::SetOffers(std::vector<Offer> newOffers) {
  offers.clear();
  for (Offer& offer : newOffers) {
    const std::string id = offer.id;
    // If two offers share an id, the later one wins.
    offers[id] = std::move(offer);
  }
}
std::string Store::TitleOf(const std::string& id) {
  const auto offer = offers.find(id);
  if (offer == offers.end()) return id;
  const Offer& sold = offer->second;
  // The number is filled in after Panel::Say, so one text serves all amounts: with the title
  // "Coins" and 500, "{0} Coins" becomes "500 Coins" if left untranslated.
  if (sold.amount > 0) return Format(Panel::Say("{0} " + sold.title), sold.amount);
  const std::string title = Panel::Say(sold.title);
  return sold.wearer.empty() ? title : Panel::Say(sold.wearer) + ": " + title;
}
void Store::FailInitialization(std::optional<InitializationFailureReason> reason) {
  initializationFailure = reason;
}
void Store::FailPurchases(std::optional<PurchaseFailureReason> reason) {
  purchaseFailure = reason;
}
