// Popups that sell grenades and medikits for Golds, and a second slot for both, or say where to get more of
// what can't be bought here. Used in the menu and on the pause screen of a match.
#pragma once

#include "game/framework/core/popup_manager.h"
#include "game/menu/loadout/consumable_tile.h"
#include "services/backend/records/customization_records.h"

class Button;
class MainSceneConnection;
class ShopView;

class PopupGetMoreConsumablesView : public HidingPopupView {
 public:
  ConsumableItemType type = ConsumableItemType::MedKit;
  std::vector<Ref<SceneObject>> slots;  // shown for one slot and for two slots; neither against monsters
  Ref<SceneObject> secondSlot;          // offers the second slot to players who have one
  Ref<Text> amountText, priceText, priceAmountText, slotPriceText;
  Ref<Button> btnGetMore, btnAddSecondSlot;
  Ref<SceneObject> emptyState, activeState;  // shown if the player has none, or some
  std::function<void()> OnCloseEvent;

  void UpdateView();
  std::optional<CustomizationCharacterData::Consumable> GetConsumableData() const;  // empty if it isn't sold
  bool CanBuy() const;  // true if the player has enough Golds for the pack
  void OnGetMoreButtonClick();
  void OnGetMoreSlotsButtonClick();
  void Close() override;

 protected:
  void WhenEnabled() override;

 private:
  MainSceneConnection* Hub() const;  // null in a match
  void Buy(bool slot, std::function<void(bool isBought)> then);
  void ShowPending(bool state);
  void SwitchSlots(int count);

  bool getMoreButtonPressed = false, getMoreSlotsButtonPressed = false;  // true until the backend answers
};
class PopupGetMoreAmmoView : public PopupGetMoreConsumablesView {};      // for grenades
class PopupGetMoreMedikitsView : public PopupGetMoreConsumablesView {};  // for medikits

// Says that an item needs a higher level, which the player reaches by fighting.
class PopupGetMoreExperienceView : public HidingPopupView {
 public:
  void OnBattlesButtonClick();
};

// Shows where to get more kits, parts and blueprints. Leaving the shop leads back to the page that was open.
class PopupFindMoreConsumesView : public HidingPopupView {
 public:
  void OnBattlesButtonClick();
  void OnCratesButtonClick();
  void OnBlackMarketButtonClick();

 private:
  void ShowShop(void (ShopView::*openTab)());
};

// Opens the popup, if the scene has it. `then` is called after each purchase and when the popup closes.
template <std::derived_from<PopupGetMoreConsumablesView> Popup>
void ShowGetMore(std::function<void()> then) {
  if (auto* popup = ShowPopup<Popup>()) popup->OnCloseEvent = std::move(then);
}
