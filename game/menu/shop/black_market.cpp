#include "game/menu/shop/black_market.h"

#include "engine/base/random.h"
#include "engine/ui/button.h"
#include "game/account/analytics/analytics_manager.h"
#include "game/account/catalogue/find_item.h"
#include "game/account/goods.h"
#include "game/account/own.h"
#include "game/account/wallet.h"
#include "game/framework/texts/localization_text.h"
#include "game/menu/equipment/info_panel.h"
#include "game/menu/hub/main_scene_connection.h"
#include "game/menu/parts/countdown.h"
#include "game/menu/parts/reward_item_data.h"
#include "game/menu/paying/buy_controller.h"
#include "game/menu/paying/can_pay.h"
#include "game/menu/upgrades/item_progress.h"
#include "game/widgets/item_widgets.h"
#include "game/widgets/rewarded_video.h"

namespace {

constexpr float kLookAgainSeconds = 5;

// --- the items ---

bool IsBuilt(const ItemProgress::Id& id) {
  const auto state = ItemProgress::StateOf(id);
  return state && state->Assembled;
}

bool IsOwned(const std::string& itemId) {
  if (Own::Store().HasItemInInventoty(itemId)) return true;
  const auto gun = FindItem<GunInitSettings>(itemId);
  return gun ? IsBuilt(gun->GunID) : IsBuilt(itemId);
}

// True for guns and armour that require a higher level than the player's.
bool ComesTooEarly(const std::string& itemId) {
  if (const auto gun = FindItem<GunInitSettings>(itemId)) return CurrentWeaponInfoPanel::IsLocked(*gun);
  const auto piece = FindItem<BodyPartItem>(itemId);
  return piece && CurrentArmorInfoPanel::IsLocked(*piece);
}

// Null if the catalogue doesn't have the item.
std::shared_ptr<ShopItemsData> GoodOf(const std::string& id) {
  const std::string blueprint = id == "blueprints" ? Own::Wallet().GetActualBlueprintId() : "";
  const bool isBlueprint = !blueprint.empty();
  const std::string offered = id == "blueprints" && !isBlueprint ? "parts_pack_tiny" : id;
  const CatalogItem* item = Own::Store().GetItemFromCatalog(offered);
  auto good = Describe({isBlueprint ? blueprint : offered, "",
                        isBlueprint ? CratesSlotTypes::Blueprint : CratesSlotTypes::None, 1});
  if (!item || !good) return nullptr;
  good->type = isBlueprint ? "Blueprint" : FindItem<GunInitSettings>(offered) ? "Weapon" : item->ItemClass;
  good->Tag = "BlackMarket";
  good->marketItem = id;
  good->CurrencyPrices = item->VirtualCurrencyPrices;
  if (const auto pack = FindItem<ConsumableInitSettings>(offered)) {
    good->packItemID = pack->packItemID;
    good->packItemCount = pack->packItemCount;
  }
  return good;
}

int GoldsFor(const std::string& containerId) {
  const CatalogItem* container = Own::Store().GetItemFromCatalog(containerId);
  return container ? static_cast<int>(container->VirtualCurrencyPrices.Get(PlayerCurrencyType::Golds)) : 0;
}

// The player's current selection of items.
std::shared_ptr<ContainerInitSettings> HeldContainer() {
  for (const InventoryItem& item : Own::Store().UserInventory()) {
    const bool isOver = item.Expiration && *item.Expiration <= Own::Store().UtcNow();
    const auto container = isOver ? nullptr : FindItem<ContainerInitSettings>(item.ItemId);
    if (container && container->isBlackMarket) return container;
  }
  return nullptr;
}

}

void BlackMarketItem::OnFillItem(const std::string& id, bool isBought) {
  if (_buyController->IsPending()) return;  // keep showing what is being bought; a load follows
  // Keep showing a bought item. It can no longer be looked up by its id if it was the last blueprint of a
  // gun.
  const auto& shown = _buyController->View().ItemData;
  if (isBought && shown && shown->marketItem == id) return _buyController->SetIsBought(true);
  const auto good = GoodOf(id);
  Owner().SetActive(bool(good));
  if (!good) return;
  look->OnFillItem(*good);
  if (good->type == "Blueprint") NameBoth(*look->Title, "Blueprint", good->itemName);
  _buyController->Offer(good);
  _buyController->SetIsBought(isBought || IsOwned(good->itemID));
}

// --- the selection of items ---

void BlackMarketController::_OnEnable() {
  View().OnBlackMarketBtnRefreshClickEvent.Hear(this, &BlackMarketController::OnBlackMarketRefreshBtn);
  View().OnBlackMarketBtnAdsClickEvent.Hear(this, &BlackMarketController::OnBlackMarketAdsBtn);
  Own::Store().OnGetCombinedInfoSuccess.Hear(this, &BlackMarketController::Refill);
  GetLoadedData();
}

// The answer uncovers the menu only while the tab is open.
void BlackMarketController::_OnDisable() {
  if (isAdding) CoverMenu(false);
}

// Updates the items after a purchase: once the player has bought a gun, its blueprints are replaced with
// others.
void BlackMarketController::Refill() {
  if (HeldContainer()) GetLoadedData();
}

void BlackMarketController::GetLoadedData() {
  const auto container = HeldContainer();
  const auto profile = Own::Profile();
  if (!profile) return;
  if (!container) return AddNewContainer(false);
  profile->Progress.CurBMContainer.AddContainer(container->ItemId, *container->Items);
  Own::Wallet().PushProgress();
  CreateContainerItems(container->ItemId);
  const BlackMarketView& view = View();
  view.containerName->SetLocalizationKey(container->DisplayName);
  view.refreshPrice->text = ToText(GoldsFor(container->ItemId));  // all selections cost the same
  view.BtnFreeUnlock->SetActive(profile->Progress.FreeBMRefreshTime <= Own::Store().UtcNow());
  const auto* held = Own::Store().GetItemFromInventory(container->ItemId);
  StopRoutines();
  if (ActiveAndEnabled() && held->Expiration)
    StartRoutine(
        CountDown(view.TimeTextRemain, *held->Expiration, IfAlive(this, [this] { GetLoadedData(); })));
}

void BlackMarketController::CreateContainerItems(const std::string& containerId) {
  auto ids = *FindItem<ContainerInitSettings>(containerId)->Items;
  std::erase_if(ids, ComesTooEarly);
  const auto& left = Own::Profile()->Progress.CurBMContainer.Items;
  const auto isBought = [&](const std::string& id) {
    return !left || std::ranges::find(*left, id) == left->end();
  };
  std::vector<std::vector<std::string>> lines(View().lines.size());
  for (std::size_t i = 0; i < ids.size(); ++i)
    lines[std::min(i / HorizontalItems, lines.size() - 1)].push_back(ids[i]);
  for (std::size_t i = 0; i < lines.size(); ++i) {
    View().lines[i].Fit(
        lines[i], [&](BlackMarketItem& tile, const std::string& id) { tile.OnFillItem(id, isBought(id)); });
  }
}

std::string BlackMarketController::AnotherContainer() const {
  const std::string& last = Own::Profile()->Progress.CurBMContainer.ContainerId;
  std::vector<std::string> others;
  for (const auto& container : AllItems<ContainerInitSettings>()) {
    if (container->isBlackMarket && container->ItemId != last) others.push_back(container->ItemId);
  }
  return others.empty() ? "" : Random::Shared().Pick(others);
}

// --- replacing the selection ---

void BlackMarketController::SetWaiting(bool waits) {
  isAdding = waits;
  View().btnRefresh->interactable = !waits;
  if (ActiveAndEnabled()) CoverMenu(waits);
}

void BlackMarketController::CoverMenu(bool covers) {
  if (auto* hub = Owner().Root().Get<MainSceneConnection>()) hub->ShowPending(covers);
}

void BlackMarketController::AddNewContainer(bool replaces) {
  if (isAdding) return SetWaiting(true);  // the tab may have opened after the request was sent
  const std::string next = AnotherContainer();
  if (next.empty()) return;
  SetWaiting(true);
  const Else answered = IfAlive(this, [this, replaces](const BackendError& error) {
    OnAnswer(error, "alert_add_new_fail_title", replaces);
  });
  Own::Store().BlackMarketAddNew(next, [answered] { answered({}); }, answered, replaces);
}

// An error whose code is 0 means success. The service also refuses new items if it has already given some,
// but its answer was lost. If the player didn't ask for them, that needs no message.
void BlackMarketController::OnAnswer(const BackendError& error, const char* failureKey, bool isByPlayer) {
  Own::Store().GetCombinedInfo(IfAlive(this, [=, this](bool isLoaded) {
    SetWaiting(false);
    const bool hasFailed = error.code != 0 && (isByPlayer || !HeldContainer());
    if (hasFailed && ActiveAndEnabled()) TellRefusal(error, failureKey);
    if (!isLoaded || HeldContainer() || error.code == BackendError::kNoAnswer) Look(isLoaded);
  }));
}

// Repeats the request until the service answers, since the items may have changed in the meantime.
void BlackMarketController::Look(bool isLoaded) {
  if (isLoaded) return GetLoadedData();
  if (ActiveAndEnabled()) StartRoutine(LookAgain());
}
Routine BlackMarketController::LookAgain() {
  co_await Seconds(kLookAgainSeconds);
  Own::Store().GetCombinedInfo(IfAlive(this, [this](bool isLoaded) { Look(isLoaded); }));
}

void BlackMarketController::OnBlackMarketRefreshBtn() {
  const std::string next = AnotherContainer();
  const int price = GoldsFor(next);
  if (isAdding || next.empty() || !CanPay(price, "OnBlackMarketRefreshBtn()")) return;
  SetWaiting(true);
  const Else answered =
      IfAlive(this, [this](const BackendError& error) { OnAnswer(error, "alert_refresh_fail_title", true); });
  PlayFabManager::Instance()->BuyItem(
      next, PlayerCurrencyType::Golds, price, [answered] { answered({}); }, answered);
  AnalyticsManager::Instance()->TrackPurchase("BM refresh");
}

void BlackMarketController::OnBlackMarketAdsBtn() {
  if (!isAdding) PayByVideo(IfAlive(this, [this] { AddNewContainer(true); }));
}
