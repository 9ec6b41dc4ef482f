/*
 * Sells packs of consumables and a second slot for Golds, and leads players to battles or to a tab
 * of the shop. A click passes CanPay, sets a flag that blocks repeated clicks, and sends the
 * purchase through Buy. The answer clears the flag, refreshes the view and, if the purchase
 * succeeded, calls OnCloseEvent so that the opener can update itself. Whether the scene has a
 * MainSceneConnection decides between the behaviour for the menu and that for a match.
 */
#include "game/menu/upgrades/get_more_popups.h"

#include "engine/base/names.h"
#include "engine/base/text.h"
#include "engine/ui/button.h"
#include "engine/ui/text.h"
#include "game/account/analytics/analytics_manager.h"
#include "game/account/catalogue/find_item.h"
#include "game/account/character/customization.h"
#include "game/account/goods.h"
#include "game/account/own.h"
#include "game/framework/rooms/player_properties.h"
#include "game/match/event_handler.h"
#include "game/match/player/slots.h"
#include "game/menu/hub/main_scene_connection.h"
#include "game/menu/paying/can_pay.h"
#include "game/menu/shell/menu_pages.h"
#include "game/menu/shop/shop.h"

MainSceneConnection* PopupGetMoreConsumablesView::Hub() const {
  return Owner().Root().Get<MainSceneConnection>();
}

// In a match there is no hub to show the wait, so there it shows only in the disabled buttons.
// UpdateView reads the two pressed flags, so callers must change them before calling this.
void PopupGetMoreConsumablesView::ShowPending(bool state) {
  if (auto* hub = Hub()) hub->ShowPending(state);
  UpdateView();
}

std::optional<CustomizationCharacterData::Consumable> PopupGetMoreConsumablesView::GetConsumableData() const {
  const auto pack = FindItem<ConsumableInitSettings>(type == ConsumableItemType::MedKit ? "medkit_pack_big"
                                                                                        : "grenade_pack_big");
  // The slot's price is part of the same pack, so without the pack neither can be sold.
  if (!pack) return {};
  return {{.Amount = pack->packItemCount,
           .Price = static_cast<int>(pack->VirtualCurrencyPrices.Get(PlayerCurrencyType::Golds)),
           .SlotPrice = pack->slotPrice}};
}

bool PopupGetMoreConsumablesView::CanBuy() const {
  const auto offer = GetConsumableData();
  return Own::Profile() && Customization::CharacterData() && offer &&
         BalanceOf(CurrencyType::Gold) >= offer->Price;
}

void PopupGetMoreConsumablesView::WhenEnabled() {
  HidingPopupView::WhenEnabled();
  UpdateView();
}

void PopupGetMoreConsumablesView::UpdateView() {
  const auto offer = GetConsumableData();
  // An answer can arrive after the popup has closed. Nothing is drawn then; WhenEnabled catches up
  // at the next opening.
  if (!offer || !Owner().Active()) return;
  const int amount = EquipmentLoadoutConsumableTile::GetAmount(type);
  priceText->text = ToText(offer->Price);
  slotPriceText->text = ToText(offer->SlotPrice);
  priceAmountText->text = "+ " + ToText(offer->Amount);
  amountText->text = ToText(amount);
  emptyState->SetActive(amount == 0);
  activeState->SetActive(amount > 0);
  const auto profile = Own::Profile();
  // Without a profile, the view shows one slot and leaves the buttons as they are.
  if (!profile) return SwitchSlots(1);
  int places = 0;
  // Takes the smallest count, where 0 means that none has been read yet. Counts of 2 and 1 give 1,
  // so the second slot is still offered; 2 and 2 give 2.
  for (const auto& [name, count] : profile->Slots) places = places ? std::min(places, count) : count;
  SwitchSlots(IsMonsterMatch() ? 0 : places);  // against monsters, players can use all they have
  if (Hub()) return;  // in the menu, the buttons stay enabled, because they offer more Golds
  // Either purchase blocks both buttons until it is answered.
  const bool isWaiting = getMoreButtonPressed || getMoreSlotsButtonPressed;
  const int golds = BalanceOf(CurrencyType::Gold);
  btnGetMore->interactable = !isWaiting && golds >= offer->Price;
  btnAddSecondSlot->interactable = !isWaiting && golds >= offer->SlotPrice;
}

void PopupGetMoreConsumablesView::SwitchSlots(int count) {
  // A count of 1 shows the first object and the offer of a second slot, 2 shows just the second
  // object, and 0 hides them all.
  for (int i = 0; i < std::ssize(slots); ++i) slots[i]->SetActive(count == i + 1);
  secondSlot->SetActive(count == 1);
}

void PopupGetMoreConsumablesView::Buy(bool slot, std::function<void(bool isBought)> then) {
  const auto bought = [this, then](int) {
    // Runs first, so that the flags and the view are up to date when the opener hears of the
    // purchase.
    then(true);
    if (OnCloseEvent) OnCloseEvent();  // the popup may have closed before the answer
  };
  Own::Store().BuyConsumablesPack(std::string(EnumName(type)), slot, IfAlive(this, bought), true,
                                  Refused(IfAlive(this, [then] { then(false); })));
}

void PopupGetMoreConsumablesView::OnGetMoreButtonClick() {
  const auto offer = GetConsumableData();
  if (!offer || !CanPay(offer->Price, "OnGetMoreButtonClick()")) return;
  // Returns the old value, so a second click during the wait ends here without buying again.
  if (std::exchange(getMoreButtonPressed, true)) return;
  ShowPending(true);
  const auto answered = [this](bool isBought) {
    // Cleared before ShowPending, whose UpdateView would otherwise leave the buttons disabled in a
    // match.
    getMoreButtonPressed = false;
    ShowPending(false);
    if (isBought && IsMonsterMatch())
      kv_EventHandler::UpdateSlotEvent(std::string(EnumName(type)),
                                       EquipmentLoadoutConsumableTile::GetAmount(type));
  };
  Buy(false, answered);
}

// One purchase adds a second slot for both grenades and medikits.
void PopupGetMoreConsumablesView::OnGetMoreSlotsButtonClick() {
  const auto offer = GetConsumableData();
  if (!offer || !CanPay(offer->SlotPrice, "OnGetMoreButtonClick()")) return;
  if (std::exchange(getMoreSlotsButtonPressed, true)) return;
  ShowPending(true);
  const auto answered = [this](bool isBought) {
    getMoreSlotsButtonPressed = false;
    ShowPending(false);
    if (!isBought) return;
    for (const char* kind : {"Grenade", "MedKit"}) AnalyticsManager::Instance()->Track2ndSlot(kind);
  };
  Buy(true, answered);
}

void PopupGetMoreConsumablesView::Close() {
  HidingPopupView::Close();
  if (OnCloseEvent) OnCloseEvent();
}

void PopupGetMoreExperienceView::OnBattlesButtonClick() {
  if (auto* hub = Owner().Root().Get<MainSceneConnection>()) hub->BattleNow();
}

// --- where to get more ---

void PopupFindMoreConsumesView::OnBattlesButtonClick() {
  if (auto* hub = Owner().Root().Get<MainSceneConnection>()) hub->BattleNow();
}
void PopupFindMoreConsumesView::OnCratesButtonClick() {
  ShowShop(&ShopView::OnShopBtnCratesClick);
}
void PopupFindMoreConsumesView::OnBlackMarketButtonClick() {
  ShowShop(&ShopView::OnShopBtnBlackMarketClick);
}

void PopupFindMoreConsumesView::ShowShop(void (ShopView::*openTab)()) {
  auto* shop = MenuPages::Of(*this)->Find<ShopController>();
  // Checked before the popups are closed, so a scene without a shop keeps them open.
  if (!shop) return;
  PopupManager::Instance()->CloseAllPopups();
  shop->Owner().SetActive(true);
  (shop->View().*openTab)();
}
