// More of what a match uses up, for Golds, and a second place for each kind. The menu and the pause of a
// match show them.
#pragma once

#include "game/menu/loadout/consumable_tile.h"
#include "game/menu/shell/shell_popups.h"
#include "services/backend/records/customization_records.h"

class Button;
class MainSceneConnection;

class PopupGetMoreConsumablesView : public HidingPopupView {
 public:
  ConsumableItemType type = ConsumableItemType::MedKit;
  std::vector<Ref<SceneObject>> slots;  // for one place, for two
  Ref<Text> amountText, priceText, priceAmountText, slotPriceText;
  Ref<Button> btnGetMore, btnAddSecondSlot;
  Ref<SceneObject> emptyState, activeState;  // he has none; he has some
  std::function<void()> OnCloseEvent;

  void UpdateView();
  std::optional<CustomizationCharacterData::Consumable> GetConsumableData() const;  // none: not offered
  bool CanBuy() const;  // the player's Golds cover the price of the pack
  void OnGetMoreButtonClick();
  void OnGetMoreSlotsButtonClick();
  void Close() override;

 protected:
  void WhenEnabled() override;

 private:
  MainSceneConnection* Hub() const;  // none in a match
  void Buy(bool slot, std::function<void(bool isBought)> then);
  void ShowPending(bool state);
  void SwitchSlots(int count);

  bool getMoreButtonPressed = false, getMoreSlotsButtonPressed = false;  // until the answer
};
class PopupGetMoreAmmoView : public PopupGetMoreConsumablesView {};      // grenades
class PopupGetMoreMedikitsView : public PopupGetMoreConsumablesView {};  // medikits

// A higher level opens the thing: that comes by fighting.
class PopupGetMoreExperienceView : public HidingPopupView {
 public:
  void OnBattlesButtonClick();
};

// Sells more of one kind, where the scene has that popup; `then` runs after a purchase and when it closes.
template <std::derived_from<PopupGetMoreConsumablesView> Popup>
void ShowGetMore(std::function<void()> then) {
  if (auto* popup = ShowPopup<Popup>()) popup->OnCloseEvent = std::move(then);
}
