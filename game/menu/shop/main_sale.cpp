/*
 * Keeps one page for each featured pack and one for the crates, and makes a single buy button
 * follow the current page. UpdateScroll matches the pages to the offers on enabling, after each
 * load of the player's data and after the purchase of a shown pack. EachFrame compares the current
 * page with `sold` and updates the button and the dots only if they differ. A timer turns the
 * pages.
 */
#include "game/menu/shop/main_sale.h"

#include "engine/base/text.h"
#include "engine/ui/look.h"
#include "engine/ui/page_strip.h"
#include "engine/ui/pointer.h"
#include "engine/ui/text.h"
#include "game/account/analytics/analytics_manager.h"
#include "game/account/catalogue/pictures.h"
#include "game/account/own.h"
#include "game/account/purchases/purchase_context.h"
#include "game/account/wallet.h"
#include "game/framework/core/popup_manager.h"
#include "game/framework/texts/localization_text.h"
#include "game/menu/paying/buy_controller.h"
#include "game/menu/paying/pack_info.h"
#include "game/menu/paying/pack_offers.h"
#include "game/menu/shop/store_main_page.h"

namespace {

// The key of the crates page in `pages`, where the other keys are pack ids. No pack may have this
// id.
constexpr const char* kCratesPage = "MainCratesItemController1";
constexpr const char* kTurning = "NextScreenAnimation";
constexpr float kFirstTurn = 3, kTurn = 5;  // seconds

}

void MainSaleItem::OnFillItem(const std::shared_ptr<::ShopItemsData>& pack) {
  ShopItemsData = pack;
  _title->SetLocalizationKey(pack->itemName);
  _desc->SetLocalizationKey(pack->itemDesc);
  _image->sprite = pack->itemSprite;
  // One of the two amounts is enough: a pack with 500 Golds and no Credits shows both texts, as
  // 500 and 0.
  money->SetActive(pack->GoldsCount > 0 || pack->CreditsCount > 0);
  _goldCount->text = ToText(pack->GoldsCount);
  _creditsCount->text = ToText(pack->CreditsCount);
}

void MainSaleController::_OnEnable() {
  View().OnShowInfoClickEvent.Hear(this, &MainSaleController::OnShowInfoClick);
  View().OnCratesClickEvent.Hear(this, &MainSaleController::OnCratesClick);
  Own::Store().OnGetCombinedInfoSuccess.Hear(this, &MainSaleController::UpdateScroll);
  OrvantaPurchaseContext::Instance()->OnSuccessPurchase.Hear(this, &MainSaleController::OnPackBuy);
  Own::Wallet().OnPackBuyEvent.Hear(this, &MainSaleController::OnPackBuy);
  UpdateScroll();
  StartTimer(kTurning, kFirstTurn, kTurn, &MainSaleController::NextScreenAnimation);
}

void MainSaleController::_OnDisable() {
  StopTimer(kTurning);
}

// --- the pages ---

MainSaleItem& MainSaleController::PageOf(const std::string& id) {
  // A known id gets its existing page back, so UpdateScroll can refill pages on each run without
  // adding duplicates.
  if (const Ref<MainSaleItem> known = pages.Get(id)) return *known;
  SceneObject& page = Instantiate(*View().page, &View().ScrollSnap->Owner());
  View().ScrollSnap->AddPage(page);
  return *pages.Set(id, page.Get<MainSaleItem>());
}

// Removes packs that the player has bought in the meantime, perhaps on another device.
void MainSaleController::UpdateScroll() {
  const auto offers = FeaturedPacks();
  // Collected first, because erasing from `pages` inside the loop over it would disturb the
  // iteration.
  std::vector<std::string> gone;
  for (const auto& [id, page] : pages) {
    if (id != kCratesPage &&
        std::ranges::find(offers, id, [](const auto& one) { return one->itemID; }) == offers.end())
      gone.push_back(id);
  }
  for (const std::string& id : gone) {
    // The strip has to let go of the page first, since the entry in `pages` is what leads to it.
    View().ScrollSnap->RemovePage(pages.Get(id)->Owner());
    pages.Erase(id);
  }
  for (const auto& offer : offers) PageOf(offer->itemID).OnFillItem(offer);
  // Made once and then kept, as the removal above skips it. Its ShopItemsData stays null, which is
  // how UpdateButton and OnShowInfoClick recognize it.
  if (!pages.Contains(kCratesPage)) {
    MainSaleItem& crates = PageOf(kCratesPage);
    crates._title->SetLocalizationKey("store_crates");
    crates._desc->SetLocalizationKey("store_crates_hint");
    crates._image->sprite = PictureOf("image_crate_weapon_2");
    crates.money->SetActive(false);
  }
  sold = nullptr;  // updates the button, since the page may have a new offer
}

MainSaleItem* MainSaleController::CurrentPage() const {
  SceneObject* page = View().ScrollSnap->CurrentPage();
  return page ? page->Get<MainSaleItem>() : nullptr;
}

void MainSaleController::EachFrame() {
  const bool isLookedAt = Pointer::IsOver(Owner()) || PopupManager::Instance()->GetUpper();
  // Starting the timer again in each frame keeps the next turn 5 seconds away. So the pages stay
  // put under the pointer or while a popup is open, and turn 5 seconds after that ends at the
  // earliest.
  if (isLookedAt) StartTimer(kTurning, kTurn, kTurn, &MainSaleController::NextScreenAnimation);
  UpdateButton();
}

void MainSaleController::UpdateButton() {
  MainSaleItem* page = CurrentPage();
  // During a purchase the button keeps its pack even if the page changes. `sold` stays as it was,
  // so a later frame catches up once the purchase is over.
  if (!page || sold == page || View().BuyController->IsPending()) return;
  sold = page;
  const auto& offer = page->ShopItemsData;
  View().toCrates->SetActive(!offer);
  View().BuyController->Owner().SetActive(bool(offer));
  View().moreInfo->SetActive(offer && offer->IsSoldForMoney());
  if (offer) {
    View().BuyController->CanBought = offer->buyOneTime;
    View().BuyController->Offer(offer);
  }
  const int current = View().ScrollSnap->CurrentIndex();
  // The dots are filled from the page indices. With 4 pages and the third one open, the numbers
  // are 0 to 3 and the dot for 2 gets the full colour.
  std::vector<int> numbers(View().ScrollSnap->PageCount());
  std::iota(numbers.begin(), numbers.end(), 0);
  View().dots.Fit(numbers, [&](PaginatorItem& dot, int number) {
    dot.look->tint = number == current ? Look::kText : Look::kFaintText.WithAlpha(0.4f);
  });
}

void MainSaleController::NextScreenAnimation() {
  PageStrip& strip = *View().ScrollSnap;
  const int count = strip.PageCount();
  // Wraps around: with 4 pages, index 3 leads to (3 + 1) % 4 = 0. A single page has nowhere to
  // turn.
  if (count > 1 && !View().BuyController->IsPending()) strip.GoTo((strip.CurrentIndex() + 1) % count);
}

// --- buttons ---

void MainSaleController::OnShowInfoClick() {
  if (const MainSaleItem* page = CurrentPage(); page && page->ShopItemsData)
    ShowPopup<PopupPackInfoView>(
        [&](PopupPackInfoView& popup) { popup.ShopItemsData = page->ShopItemsData; });
}

void MainSaleController::OnCratesClick() {
  storePage->ShowSection(ShopTab::Crates);
}

void MainSaleController::OnPackBuy(const std::string& id) {
  // Purchases of packs that have no page here are ignored.
  const Ref<MainSaleItem> page = pages.Get(id);
  if (!page) return;
  // Must come before UpdateScroll, which asks for the featured packs again and may remove this
  // page.
  if (page->ShopItemsData->buyOneTime) Own::Store().ForgetPack(id);
  AnalyticsManager::Instance()->TrackPurchase("Ad Banner Main");
  UpdateScroll();
}
