#include "game/menu/paying/offer.h"

#include "engine/time/main_thread.h"
#include "engine/ui/button.h"
#include "engine/ui/text.h"
#include "game/account/own.h"
#include "game/menu/parts/reward_item_data.h"
#include "game/menu/paying/placements_manager.h"

namespace {

// The product's contents as text, for comparison, or its id if it has none.
std::string InsideOf(const StoreProduct& product) {
  const CatalogItem* item = Own::Store().GetItemFromCatalog(product.id);
  if (!item || (!item->Bundle && !item->Container)) return product.id;
  return JsonText(item->Bundle ? *item->Bundle : *item->Container);
}

// If several products have the same contents, keeps only the cheapest.
std::vector<StoreProduct> WithoutDoubles(const std::vector<StoreProduct>& products) {
  std::vector<StoreProduct> offered;
  for (const StoreProduct& product : products) {
    const auto same = std::ranges::find(offered, InsideOf(product), InsideOf);
    if (same == offered.end()) {
      offered.push_back(product);
    } else if (product.price < same->price) {
      *same = product;
    }
  }
  return offered;
}

// Shows a skin together with its weapon, and anything else as the product itself.
ShopItemsData LookOf(const StoreProduct& product) {
  const auto contents = ContentsOf(GetAllItemsInContainer(product.id));
  const bool isSkin = contents.size() == 1 && contents[0].itemType == "Skin";
  const CrateOptionItem shown =
      isSkin ? RewardOf(contents[0]) : CrateOptionItem{product.id, "", CratesSlotTypes::None, 1};
  if (const auto look = Describe(shown)) return *look;
  ShopItemsData unknown;
  unknown.itemName = product.title;
  return unknown;
}

}

bool ShowOffer(const std::vector<StoreProduct>& products, const Adverts::Choice& choose) {
  auto* popup = PopupManager::Instance()->GetRegisteredPopup<PopupOfferView>();
  if (popup) popup->Show(products, choose);
  return popup;
}

void PopupOfferView::Show(const std::vector<StoreProduct>& products, Adverts::Choice choose) {
  choose_ = std::move(choose);
  items.Fit(WithoutDoubles(products), [this](OfferItem& item, const StoreProduct& product) {
    item.product->OnFillItem(LookOf(product));
    item.price->text = product.priceText;
    item.buy->OnClick.Clear();
    item.buy->OnClick.Add(this, &PopupOfferView::Choose, product.id);
  });
  HidingPopupView::Show();
}

void PopupOfferView::Choose(std::string productId) {
  const auto choose = std::exchange(choose_, {});
  Close();
  if (choose) choose(productId);
}

// Calls `choose` in the next frame, because the scene or the whole game may be closing at this moment.
void PopupOfferView::WhenDisabled() {
  HidingPopupView::WhenDisabled();
  if (choose_) MainThread::Post([choose = std::exchange(choose_, {})] { choose({}); });
}
