/*
 * Plays the part of an advertising network with panels. Show either refuses in a later frame or
 * marks an advert as running and opens a video panel or an offer. Both ways end in Finish, which
 * clears the mark and reports the result. The state is shared by all placements, so one advert can
 * run at a time.
 */
#include "services/adverts/adverts.h"

#include "engine/base/ordered_map.h"
#include "engine/time/main_thread.h"
#include "services/panels/panel.h"

namespace {

constexpr double kVideoSeconds = 5;

bool isSupported = true, isInitialized = false, isShowing = false, failsNext = false;
OrderedMap<std::string, std::vector<std::string>> offers;
Adverts::OfferScreen offerScreen;

using Then = std::function<void(ShowResult)>;

// Clears the mark before the callback, so that the callback can show the next advert.
void Finish(const Then& then, ShowResult result) {
  isShowing = false;
  if (then) then(result);
}

// Leaves out products that the store doesn't know or doesn't have available. The result is empty
// until there is a store controller.
std::vector<StoreProduct> ProductsOf(std::string_view placement) {
  std::vector<StoreProduct> found;
  const auto* ids = offers.Find(placement);
  const StoreController* store = Store::Controller();
  if (!ids || !store) return found;
  for (const std::string& id : *ids) {
    const StoreProduct* product = store->Product(id);
    if (product && product->available) found.push_back(*product);
  }
  return found;
}

void PlayVideo(Then then) {
  PanelContent content{
      Panel::Say("Advert"), Panel::Say("You get your reward when the time is up."), {Panel::Say("Skip")}};
  content.countdown = kVideoSeconds;
  content.costs = true;  // skipping costs the reward
  Panel::Show(content, [then = std::move(then)](int button, const std::string&) {
    Finish(then, button == Panel::kRanOut ? ShowResult::Finished : ShowResult::Skipped);
  });
}

void ListProducts(const std::vector<StoreProduct>& products, const Adverts::Choice& choose) {
  PanelContent content{Panel::Say("Special offer"), Panel::Say(Store::kPricesAreForShow), {}};
  for (const StoreProduct& product : products)
    content.buttons.push_back(Store::TitleOf(product.id) + "  " + product.priceText);
  // Must stay the last button: with two products, it is button 2, which is past the end of the
  // list and so chooses nothing.
  content.buttons.push_back(Panel::Say("Close"));
  Panel::Show(content, [products, choose](int button, const std::string&) {
    choose(button < std::ssize(products) ? products[button].id : "");
  });
}

void ShowOffer(const std::vector<StoreProduct>& products, Then then) {
  const auto choose = [then = std::move(then)](const std::string& id) {
    // The result is reported before the purchase begins, so Finished means that a product was
    // chosen, not that it was paid for.
    Finish(then, id.empty() ? ShowResult::Skipped : ShowResult::Finished);
    if (!id.empty()) Store::Controller()->InitiatePurchase(id);
  };
  if (!offerScreen || !offerScreen(products, choose)) ListProducts(products, choose);
}

}

bool Adverts::Supported() {
  return isSupported;
}
void Adverts::Initialize(const std::string&) {
  MainThread::Post([] { isInitialized = isSupported; });
}
bool Adverts::Initialized() {
  return isInitialized;
}

PlacementState Adverts::State(std::string_view placement) {
  if (!isInitialized) return PlacementState::NotAvailable;
  // The video needs no products. Other placements are ready only while at least one of their
  // products can be bought.
  const bool hasContent = placement == kRewardedVideo || !ProductsOf(placement).empty();
  return hasContent ? PlacementState::Ready : PlacementState::NotAvailable;
}

void Adverts::Show(const std::string& placement, std::function<void(ShowResult)> then) {
  // The exchange comes first, so a requested failure is used up by this call even if the advert
  // would have failed anyway.
  const bool fails = std::exchange(failsNext, false) || isShowing || !IsReady(placement);
  if (fails) {
    MainThread::Post([then = std::move(then)] {
      if (then) then(ShowResult::Failed);
    });
    return;
  }
  // Set before the panel opens, so that a second call fails until Finish has run.
  isShowing = true;
  if (placement == kRewardedVideo) return PlayVideo(std::move(then));
  ShowOffer(ProductsOf(placement), std::move(then));
}

void Adverts::SetOffers(OrderedMap<std::string, std::vector<std::string>> productsByPlacement) {
  offers = std::move(productsByPlacement);
}
void Adverts::SetOfferScreen(OfferScreen screen) {
  offerScreen = std::move(screen);
}
// Takes effect with the next Initialize. Until then, the placements keep their state.
void Adverts::SetSupported(bool supported) {
  isSupported = supported;
}
void Adverts::FailNext() {
  failsNext = true;
}
