/*
 * Fills the rows of tiles from the catalogue whenever a tab is enabled. A tab selects and sorts
 * the entries, and Fit pairs them with tiles. The tiles for boosts, crates and packs turn their
 * entry into a ShopItemsData, show its texts and picture and hand it to their buy controller. The
 * packs are also filled again after data loads and pack purchases, whereas a crate tile only
 * updates its blueprints after a purchase.
 */
#include "game/menu/shop/shop_tabs.h"

#include "engine/base/text.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "game/account/analytics/analytics_manager.h"
#include "game/account/catalogue/find_item.h"
#include "game/account/catalogue/pictures.h"
#include "game/account/own.h"
#include "game/account/wallet.h"
#include "game/framework/texts/localization_text.h"
#include "game/menu/paying/buy_controller.h"
#include "game/menu/paying/crate_roll.h"
#include "game/menu/paying/pack_info.h"
#include "game/menu/paying/pack_offers.h"
#include "game/widgets/item_widgets.h"

// --- money ---

void CurrencyTab::WhenEnabled() {
  const auto fill = [](CurrencyItem& tile, const auto& product) { tile.OnFillItem(*product, false); };
  golds.Fit(InApps::GOLD_INAPPS(), fill);
  credits.Fit(InApps::CREDITS_INAPPS(), fill);
}

// --- boosts ---

void BoostsItem::OnFillItem(const BoostInitSettings& boost) {
  constexpr std::uint32_t kHour = 3600, kPackHours = 5 * 24;
  auto offer = std::make_shared<ShopItemsData>();
  offer->itemID = boost.ItemID;
  offer->itemName = boost.DisplayName;
  offer->itemDesc = boost.Description;
  offer->itemSprite = PictureOf(boost.PreviewIcon);
  offer->purchaseId = boost.PurchaseId;
  offer->boostType = boost.BoostType;
  offer->type = "Boost";
  offer->CurrencyPrices = boost.VirtualCurrencyPrices;
  // A Temp boost gets a fixed 5 * 24 = 120 hours, whatever its own UsagePeriod says. Other kinds
  // keep theirs.
  offer->usagePeriod = boost.BoostType == BoostTypes::Temp ? kPackHours * kHour : boost.UsagePeriod;

  _title->SetLocalizationKey(offer->itemName);
  if (_description) _description->SetLocalizationKey(offer->itemDesc);
  // The period is in seconds, so 7200 shows as 2. A missing or zero period leaves the text empty.
  _time->text = offer->usagePeriod.value_or(0) ? ToText(*offer->usagePeriod / kHour) : "";
  _image->sprite = offer->itemSprite;
  // Has to stay last, since the offer is moved away here.
  _buyController->Offer(std::move(offer));
}

void BoostsTab::WhenEnabled() {
  const auto boostsOf = [](BoostTypes type) {
    std::vector<std::shared_ptr<BoostInitSettings>> found;
    for (const auto& boost : AllItems<BoostInitSettings>()) {
      if (boost->BoostType == type) found.push_back(boost);
    }
    return found;
  };
  const auto fill = [](BoostsItem& tile, const auto& boost) { tile.OnFillItem(*boost); };
  ExpRow.Fit(boostsOf(BoostTypes::Exp), fill);
  DmgRow.Fit(boostsOf(BoostTypes::Dmg), fill);
  const auto packs = boostsOf(BoostTypes::Temp);
  // There is one tile for this kind, so only the first such boost in the catalogue is shown.
  // Without any, the tile is hidden.
  _boostsItemPack->Owner().SetActive(!packs.empty());
  if (!packs.empty()) _boostsItemPack->OnFillItem(*packs.front());
}

// --- crates ---

namespace {

// Each price must be zero: 0 Golds and 50 Credits isn't free. A crate without any prices counts as
// free.
bool IsFree(const std::shared_ptr<CrateInitSettings>& crate) {
  return std::ranges::all_of(crate->VirtualCurrencyPrices,
                             [](const auto& price) { return price.second == 0; });
}

}

void CrateItem::OnFillItem(const std::shared_ptr<CrateInitSettings>& crate) {
  containerType = crate->ContainerType;
  auto offer = std::make_shared<ShopItemsData>();
  offer->itemID = crate->ItemID;
  offer->itemName = crate->DisplayName;
  offer->itemDesc = crate->Description;
  offer->itemSprite = PictureOf(crate->PreviewIcon);
  offer->type = "Crate";
  offer->Rarity = crate->Rank;
  offer->CurrencyPrices = crate->VirtualCurrencyPrices;
  offer->crateSettings = crate;

  _title->SetLocalizationKey(offer->itemName);
  if (_description) _description->SetLocalizationKey(offer->itemDesc);
  _image->sprite = offer->itemSprite;
  if (rarityView) rarityView->UpdateView(offer->Rarity);
  const bool isSold = containerType != CratesContainerType::Features;
  if (comingSoon) comingSoon->SetActive(!isSold);
  // A crate of the Features type keeps its tile but has no buy button. It still gets its offer,
  // because ShowBlueprints needs the crate's settings.
  _buyController->Owner().SetActive(isSold);
  _buyController->Offer(std::move(offer));
  // Reads the offer back from the buy controller's view, so it must come after Offer.
  ShowBlueprints();
}

void CrateItem::WhenEnabled() {
  _buyController->View().OnBuyBtnBuyClickEvent.Hear(this, &CrateItem::OnBtnBuyClick);
  // The player may have received the last blueprints.
  Own::Wallet().OnBuyEvent.Hear(this, &CrateItem::ShowBlueprints);
}

void CrateItem::ShowBlueprints() {
  const auto& offer = _buyController->View().ItemData;
  // Tiles may lack the blueprint display, and a purchase may be reported before the tile has been
  // filled.
  if (!_blueprintItem || !offer) return;
  const int blueprints = MostBlueprints(*offer->crateSettings);
  _blueprintItem->SetActive(blueprints > 0);
  blueprintCount->text = ToText(blueprints);
}

void CrateItem::OnBtnBuyClick() {
  const bool isFree = _buyController->View().CurrencyType == CurrencyType::Free;
  AnalyticsManager::Instance()->TrackCrateTap(containerType, isFree);
}

void CratesTab::WhenEnabled() {
  const auto all = AllItems<CrateInitSettings>();
  std::vector crates(all.begin(), all.end());
  // Crates of equal rank keep their order from the catalogue.
  std::ranges::stable_sort(crates, {}, &CrateInitSettings::Rank);
  std::vector<std::shared_ptr<CrateInitSettings>> lines[2];
  bool hasFree = false;  // only the first free crate is offered; any others are left out
  for (const auto& crate : crates) {
    // A free crate of the Features type isn't offered for a video. It goes into the rows like the
    // others.
    if (IsFree(crate) && crate->ContainerType != CratesContainerType::Features) {
      if (!std::exchange(hasFree, true)) free->OnFillItem(crate);
    } else {
      // The comparison gives 1, the lower row, only while that row is shorter. Four crates A, B, C
      // and D therefore end up as A and C above, B and D below.
      lines[lines[1].size() < lines[0].size()].push_back(crate);
    }
  }
  const auto fill = [](CrateItem& tile, const auto& crate) { tile.OnFillItem(crate); };
  upper.Fit(lines[0], fill);
  lower.Fit(lines[1], fill);
}

// --- packs ---

void PacksItem::OnFillItem(const PackInitSettings& pack) {
  // Kept in the tile, because OnShowInfoClick passes the same offer to the popup later.
  offer = OfferOf(pack);
  _title->SetLocalizationKey(offer->itemName);
  _desc->SetLocalizationKey(offer->itemDesc);
  _image->sprite = offer->itemSprite;
  money->SetActive(offer->GoldsCount > 0 || offer->CreditsCount > 0);
  golds->text = ToText(offer->GoldsCount);
  credits->text = ToText(offer->CreditsCount);
  _buyController->CanBought = offer->buyOneTime;
  _buyController->Offer(offer);
}

void PacksItem::OnShowInfoClick() {
  ShowPopup<PopupPackInfoView>([this](PopupPackInfoView& popup) { popup.ShopItemsData = offer; });
}

void PacksTab::WhenEnabled() {
  Own::Store().OnGetCombinedInfoSuccess.Hear(this, &PacksTab::Fill);
  Own::Wallet().OnPackBuyEvent.Hear(this, &PacksTab::Fill);
  Fill();
}

// Leaves out packs that can only be bought once and are already owned.
void PacksTab::Fill() {
  std::vector<std::shared_ptr<PackInitSettings>> offered;
  for (const auto& pack : AllItems<PackInitSettings>()) {
    const bool isOwned = Own::Store().HasItemInInventoty(pack->ItemId);
    // MainMenuInFocus is the list that InFocusController goes through, not something to sell here.
    // MainMenuPack is left out in the same way.
    const bool isPageList = pack->ItemId == "MainMenuPack" || pack->ItemId == "MainMenuInFocus";
    // An owned pack stays in the list if it can be bought repeatedly.
    if (!isPageList && !(isOwned && pack->BuyOneTime)) offered.push_back(pack);
  }
  // Packs with the same IndexNumber keep their order from the catalogue.
  std::ranges::stable_sort(offered, {}, &PackInitSettings::IndexNumber);
  packs.Fit(offered, [](PacksItem& tile, const auto& pack) { tile.OnFillItem(*pack); });
}
