/*
 * Fills a popup from the pack in ShopItemsData and leaves the sale to BuyController. Enabling the
 * popup draws the pack and, for a luxury pack, raises a counter in AnalyticsManager; closing reads
 * that counter to decide whether a banner follows. The pack must be set before that, because
 * nothing redraws it later.
 */
#include "game/menu/paying/pack_info.h"

#include "engine/ui/image.h"
#include "engine/ui/scroll_view.h"
#include "game/account/analytics/analytics_manager.h"
#include "game/account/purchases/in_apps.h"
#include "game/framework/texts/localization_text.h"
#include "game/menu/paying/buy_controller.h"
#include "game/menu/paying/promo_iap_manager.h"

namespace {

const std::array kLuxuryPacks{"packquorlluxuryskins01", "packquorlpossession01", "packquorlcorranarmor01"};

// Items that the catalogue doesn't have are shown as missing. Only skins keep their description, which says
// what they belong to.
ShopItemsData RecordOf(const ItemsTypeCount& line) {
  ShopItemsData shown;
  if (const auto data = Describe(RewardOf(line))) {
    // Copies the record, so that clearing the description below doesn't change the one Describe
    // returned.
    shown = *data;
    if (!shown.itemSkinSprite) shown.itemDesc.clear();
  } else {
    shown.itemName = "title_not_fount";
  }
  return shown;
}

}

void PopupPackInfoView::WhenEnabled() {
  HidingPopupView::WhenEnabled();
  BuyController->View().OnBuyPendingEndEvent.Hear(this, &PopupPackInfoView::OnBought);
  Redraw();
  CountLuxuryPack();
}

void PopupPackInfoView::OnBought() {
  // Names the base class to bypass the override below, so this way of closing never leads to a
  // banner.
  HidingPopupView::Close();
}

void PopupPackInfoView::Redraw() {
  _title->SetLocalizationKey(ShopItemsData->itemName);
  _desc->SetLocalizationKey(ShopItemsData->itemDesc);
  _image->sprite = ShopItemsData->itemSprite;
  items.Fit(ShopItemsData->itemsType,
            [](RewardItemData& row, const ItemsTypeCount& line) { row.OnFillItem(RecordOf(line)); });
  _scroll->SetVerticalPosition(1);
  BuyController->CanBought = ShopItemsData->buyOneTime;
  BuyController->Offer(ShopItemsData);
}

void PopupPackInfoView::CountLuxuryPack() const {
  const std::string pack = InApps::ShortId(ShopItemsData->purchaseId);
  const bool isLuxury = std::ranges::count(kLuxuryPacks, pack) > 0;
  auto* analytics = AnalyticsManager::Instance();
  if (isLuxury) analytics->SetCheckQGVLuxuryPackCount(analytics->CheckQGVLuxuryPackCount() + 1);
}

// Now and then, players who have looked at luxury packs are offered some when they close the popup.
void PopupPackInfoView::Close() {
  HidingPopupView::Close();
  const int count = AnalyticsManager::Instance()->CheckQGVLuxuryPackCount();
  // Counts of 6, 7 and 10 pass, while 8 and 11 don't. Closing doesn't change the count, so it also
  // applies when the pack just closed isn't a luxury one.
  if (count % 10 == 0 || count % 3 == 0 || count % 7 == 0)
    PromoIapManager::Instance()->ShowBannerQuorlPacks012();
}
