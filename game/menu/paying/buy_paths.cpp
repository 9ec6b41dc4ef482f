// How the buy button buys: all steps from the press to the reward.
#include "game/account/analytics/analytics_manager.h"
#include "game/account/goods.h"
#include "game/account/own.h"
#include "game/account/purchases/purchase_context.h"
#include "game/account/wallet.h"
#include "game/menu/hub/main_scene_connection.h"
#include "game/menu/paying/buy_controller.h"
#include "game/menu/paying/can_pay.h"
#include "game/menu/paying/crate_roll.h"
#include "game/menu/paying/store_popups.h"
#include "game/widgets/rewarded_video.h"

namespace {

// The order of the tests matters: a skin has a packItemID too, so it must be caught before the
// general branch passes it to RewardOfGoods. A skin's skinID goes into the field where AddSkins in
// crate_roll.cpp puts the owner, and its itemID into the field for the skin.
CrateOptionItem RewardOf(const ShopItemsData& item) {
  if (item.type == "Blueprint") return {item.itemID, "", CratesSlotTypes::Blueprint, 1};
  if (item.packItemID == "Skin") return {item.skinID, item.itemID, CratesSlotTypes::Skin, 1};
  if (!item.packItemID.empty()) return RewardOfGoods(item.packItemID, item.packItemCount);
  return {item.itemID, "", item.type == "Weapon" ? CratesSlotTypes::Weapon : CratesSlotTypes::None, 1};
}

}

// Chooses the path by currency. Real money goes to the store and a wallet currency must pass
// CanPay first. Of the free items, a pack is requested at once, a crate is left alone here, and
// the others cost a video.
void BuyController::OnBuyBtnBuyClick() {
  const BuyView& view = View();
  if (!view.ItemData || CurrentState() != State::ForSale) return;
  if (view.CurrencyType == CurrencyType::Real) return BuyForMoney();
  if (view.CurrencyType != CurrencyType::Free) {
    // When CanPay returns false, it has already offered the missing amount, so there is nothing
    // left to do for this press.
    if (CanPay(static_cast<int>(view.CurrencyCount), "OnBuyBtnBuyClick()", view.CurrencyType)) Buy();
    return;
  }
  if (view.ItemData->type == "Pack") return Buy();
  if (view.ItemData->type != "Crate") ShowVideo();
}

// The black market may change during the video. The button then sells another item, which the video doesn't
// pay for.
void BuyController::ShowVideo() {
  PayByVideo(IfAlive(this, [this, itemId = View().ItemData->itemID] {
    if (View().ItemData->itemID != itemId) return TellRefusal({}, "reward_fail");
    const bool isCrate = View().ItemData->type == "Crate";
    AnalyticsManager::Instance()->TrackAdWatch(isCrate ? "free crate" : "bm free item");
    Buy();
  }));
}

// Sends the request for anything not sold for real money. Begin() has to run first, because the
// answer arrives later and is handled from the state that it records. Both outcomes end in
// OnAnswer().
void BuyController::Buy() {
  Begin();
  const ShopItemsData& item = *View().ItemData;
  const bool isFree = View().CurrencyType == CurrencyType::Free;
  const std::function<void()> granted = IfAlive(this, [this] { OnAnswer(true); });
  const std::function<void()> failed = IfAlive(this, [this] { OnAnswer(false); });
  const Else refused = isFree ? Refused(failed, "reward_fail") : Refused(failed);
  if (item.type == "Pack") {
    Own::Store().GetFreePack(item.itemID, [granted](const std::string&) { granted(); }, refused);
  } else if (item.type == "Crate") {
    // Rolled once and kept: the same rows go to the wallet now and to OpenCrate() after the
    // answer. A second roll there would show the player other items than those requested.
    DropedItems = RollCrate(*item.crateSettings);
    Own::Wallet().AddCrateItems(item.itemID, DropedItems, isFree, granted, refused);
  } else {
    Own::Wallet().AddItem(item.type, item.itemID, 1, item.Tag, granted, refused);
  }
}

// OrvantaPurchaseContext reloads the player's data and reports failures itself. If a previous purchase of
// this product is still open, the next press completes it.
void BuyController::BuyForMoney() {
  Begin();
  const auto bought = IfAlive(this, [this] { OnSuccess(); });
  const auto failed = IfAlive(this, [this] { End(); });
  if (!OrvantaPurchaseContext::Instance()->PurchaseProduct(View().ItemData->purchaseId, bought, failed))
    End();
}

// Records what is being bought, because the view may show another item by the time the answer
// comes. hadBefore must be filled before the request: afterwards the new items would count as
// owned too, and Rewards() would leave them out.
void BuyController::Begin() {
  purchase = View().ItemData;
  hadBefore.clear();
  for (const ItemsTypeCount& line : purchase->itemsType) {
    // Boosts are never recorded, so a bundle's boost is shown as a reward even if the player
    // already has some. A weapon that they already own is not.
    if (line.itemType != "Boost" && Own::Store().HasItemInInventoty(line.itemId))
      hadBefore.insert(line.itemId);
  }
  isPending = true;
  if (auto* hub = MainSceneConnection()) hub->ShowPending(true);
  CurrencyRedraw();
}

// Reloads the player's data after a refusal as well as after a grant. The reload's own bool is
// ignored, so only `granted` decides between OnSuccess() and End().
void BuyController::OnAnswer(bool granted) {
  Own::Store().GetCombinedInfo(IfAlive(this, [this, granted](bool) { granted ? OnSuccess() : End(); }));
}

void BuyController::OnSuccess() {
  const auto item = purchase;
  // Compares pointers: if the view has moved on to another item, that one must not be marked as
  // bought. Crates and boosts stay for sale, as do buttons with CanBought off, such as the
  // currency tiles.
  isBought = CanBought && View().ItemData == item && item->type != "Crate" && item->type != "Boost";
  TakeFromBlackMarket();
  TrackPurchase();
  End();
  if (item->type == "Crate") {
    OpenCrate(*item->crateSettings, DropedItems);
  } else {
    ShowRewards(Rewards());
  }
  if (item->type == "Pack" && item->buyOneTime) Own::Wallet().PackBuy(item->itemID);
}

// Closes a purchase whether it succeeded or not, so listeners to OnBuyPendingEndEvent can't tell
// which. After a success it runs before the rewards are shown.
void BuyController::End() {
  isPending = false;
  if (auto* hub = MainSceneConnection()) hub->ShowPending(false);
  Own::Wallet().SendBuyEvent();  // updates all buy buttons, since other offers may be sold out now, too
  View().OnBuyPendingEndEvent.Raise();
}

void BuyController::TakeFromBlackMarket() {
  const ShopItemsData& item = *purchase;
  auto* progress = Own::Wallet().Progress();
  if (item.Tag != "BlackMarket" || !progress) return;
  progress->CurBMContainer.RemoveItem(item.marketItem.empty() ? item.itemID : item.marketItem);
  // Save this immediately, because the next purchase reloads the saved profile.
  PlayFabManager::Instance()->SetUserData("Progress", JsonText(*progress), true);
}

void BuyController::TrackPurchase() const {
  const ShopItemsData& item = *purchase;
  // The tag is tested before the type, so a crate from the black market counts as "BM item" and
  // not as "Crate". Items that match no case are not tracked here.
  const char* what = item.Tag == "BlackMarket"              ? IsFindMore ? "Find More BM" : "BM item"
                     : item.Tag == "PopupNotEnoughCurrency" ? "Not Enough Currency"
                     : item.type == "Crate"                 ? IsFindMore ? "Find More Crates" : "Crate"
                     : item.type == "Boost"                 ? "Boost"
                                                            : nullptr;
  if (what) AnalyticsManager::Instance()->TrackPurchase(what);
  const auto skin = std::ranges::find(DropedItems, CratesSlotTypes::Skin, &CrateOptionItem::ItemType);
  // The type must be checked too, because DropedItems may still hold the roll of an earlier crate
  // while something else is bought.
  if (item.type == "Crate" && skin != DropedItems.end())
    AnalyticsManager::Instance()->TrackActionSkin(skin->SkinID, SkinActionType::Unlock, true);
}

std::vector<CrateOptionItem> BuyController::Rewards() const {
  const ShopItemsData& item = *purchase;
  if (item.type == "Crate") return DropedItems;
  std::vector<CrateOptionItem> rewards;
  for (const ItemsTypeCount& line : item.itemsType) {
    const bool isMoney = line.itemType == "Golds" || line.itemType == "Credits";
    // Money lines are skipped here because the sums in GoldsCount and CreditsCount get their own
    // rows below.
    if (!isMoney && !hadBefore.contains(line.itemId)) rewards.push_back(RewardOf(line));
  }
  // A pack or a real-money product is only a wrapper, so its contents are listed without it. A
  // weapon bought for Golds is itself the reward.
  if (item.type != "Pack" && !item.IsSoldForMoney()) rewards.push_back(RewardOf(item));
  if (item.GoldsCount > 0) rewards.push_back({"GD", "", CratesSlotTypes::Golds, item.GoldsCount});
  if (item.CreditsCount > 0) rewards.push_back({"CS", "", CratesSlotTypes::Credits, item.CreditsCount});
  return rewards;
}
