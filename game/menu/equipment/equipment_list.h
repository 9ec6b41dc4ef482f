// The pages on which the player chooses a weapon or a piece of armour. The list on the left shows what their
// character can use and, below a line, what only other characters of the same universe can. The selected item
// is shown in the middle, with its details and actions on the right.
//
// Weapons and armour have almost the same rules. Their pages derive from EquipmentListController and add the
// differences.
#pragma once

#include "engine/ui/button.h"
#include "game/menu/equipment/info_panel.h"
#include "game/menu/parts/rows.h"
#include "game/menu/shell/menu_page.h"
#include "services/backend/records/customization_records.h"

class EquipmentLoadoutController;
class PreviewIcon;
class ScrollView;
class ToggleButton;

// The common parts of all rows in these lists: a picture, a name, one mark below the name, and one sign at
// the end.
class EquipmentItem : public Component {
 public:
  Ref<LocalizationTextUI> titleText;
  Ref<PreviewIcon> icon;
  Ref<RarityView> rarityView;
  // Signs: equipped, needs blueprints, locked.
  Ref<SceneObject> readyTick, blueprintsTick, lockedTick;
  // Marks: new, can be built, on trial, can be upgraded, being upgraded.
  Ref<SceneObject> uplockedState, readyToCreateState, trialState, readyState, inProcessState;
  Ref<Text> trialCountDownText, countDownText;

  void ShowSign(const Ref<SceneObject>& sign);  // hides the other signs; null hides all
  void ShowMark(const Ref<SceneObject>& mark);  // hides the other marks; null hides all
  bool WithNotification() const;                // true if its mark asks the player to do something
  void SetSelected(bool isSelected);            // doesn't raise a click
};

// The row of a weapon or a piece of armour.
template <class Gear>
class GearItem : public EquipmentItem {
 public:
  using ItemPtr = std::shared_ptr<typename Gear::Item>;
  inline static Event<Ref<GearItem>> OnItemClick;

  const ItemPtr& DataItem() const { return item; }
  // Id of the character who can use the item; empty for the player's own character.
  const std::string& CharacterUid() const { return characterUid; }

  void UpdateView(ItemPtr item, const std::string& characterUid);
  void UpdateStates(bool isInUse, bool isSelected);  // reads the item's state from the profile

 protected:
  void WhenEnabled() override;
  void EachFrame() override;

 private:
  std::shared_ptr<typename Gear::State> State() const;
  Ref<SceneObject> SignFor(bool isInUse) const;
  Ref<SceneObject> MarkFor(const typename Gear::State& state, bool isSelected) const;
  void OnToggleButtonClick() { OnItemClick.Raise(this); }

  ItemPtr item;
  std::string characterUid;
};

class EquipmentListView : public MenuPageView {
 public:
  Event<> OnBtnEquipClickEvent, OnBtnTrialClickEvent, OnBtnUnlockClickEvent, OnBtnSwitchCharacterClickEvent,
      OnBtnPacksClickEvent;
  Ref<EquipmentLoadoutController> _loadOutController;  // the equipment's main page
  Ref<ScrollView> scrollRect;
  // Shown if there is something to do in rows above or below the visible part.
  Ref<SceneObject> topNotification, bottomNotification;
  Ref<ToggleButton> InfoToggleButton;  // the first tab of the info panel
  // Actions for the selected item. Only one of these is shown.
  Ref<SceneObject> btnReady, btnEquip, btnLocked, btnPacks, btnSwitchCharacter, btnTournament;
  Ref<Button> btnTrial;
  Ref<Text> TrialButtonPrice;
  Ref<SceneObject> trialHint;  // shows how much of the selected item's trial is left
  Ref<Text> trialHintCountdown;
  Ref<SceneObject> AvailableOnlyFor;  // shows which character can use the item
  Ref<PreviewIcon> AvailableOnlyFor_Image;
  Ref<LocalizationTextUI> AvailableOnlyFor_Text;

  void OnBtnEquipClick() { OnBtnEquipClickEvent.Raise(); }
  void OnBtnTrialClick() { OnBtnTrialClickEvent.Raise(); }
  void OnBtnUnlockClick() { OnBtnUnlockClickEvent.Raise(); }
  void OnBtnSwitchCharacterClick() { OnBtnSwitchCharacterClickEvent.Raise(); }
  void OnBtnPacksClick() { OnBtnPacksClickEvent.Raise(); }

  void ShowButton(const Ref<SceneObject>& button);  // hides the others; null hides all
  void OnScrollChanged();                           // also called when marks have changed
  Routine ScrollTo(Ref<SceneObject> row);

 protected:
  void WhenEnabled() override;
};

template <class Gear>
class EquipmentListController : public MenuPageController<EquipmentListView> {
 public:
  using Item = typename Gear::Item;
  using ItemPtr = std::shared_ptr<Item>;
  using Tile = GearItem<Gear>;

  Ref<ItemInfoPanel<Gear>> infoPanel;
  Rows<Tile> own, others;  // items for the player's own character, and items only for others
  Ref<SceneObject> itemSeparator;

 protected:
  // The differences between the pages. These are only called if a profile has loaded.
  virtual std::vector<ItemPtr> ItemsOf(const CustomizationCharacter& character) const = 0;
  virtual ItemPtr InUse() const = 0;  // the item in the loadout's slot; null if the catalogue doesn't have it
  virtual void Preview(const Tile& tile) = 0;  // shows the item in the middle
  // Puts the item into the loadout and saves that. If `isRemembered` is true, the replaced item returns when
  // this one can no longer be used.
  virtual void PutOn(const Item& item, bool isRemembered) = 0;

  virtual void OnChosen(const Item&) {}  // called after the player has equipped an item, but not for a trial

  void _OnEnable() override;  // overrides must call this one
  void OnBackBtn() override;
  void EachFrame() override;
  // The loadout's character; null if there is no catalogue.
  std::shared_ptr<CustomizationCharacter> Character() const;
  const ItemPtr& Selected() const { return selected; }

 private:
  struct Entry {
    ItemPtr item;
    std::string characterUid;
  };
  std::vector<Entry> FindOtherItems(const CustomizationCharacter& character) const;
  void FillContentWithItems();
  void SelectFirst();
  Ref<Tile> TileOf(const ItemPtr& item) const;
  void ShowSelected();
  void UpdateTiles();
  void SwitchBottomButtons();
  Ref<SceneObject> SuitableButton() const;
  void SwitchAvailableOnlyFor(const std::string& characterUid);
  void Equip();

  void OnItemClick(const Ref<Tile>& tile);
  void OnTrialEnded();
  void OnBuyPack();
  void OnEquipBtn();
  void OnTrialBtn();
  void OnUnlockBtn();
  void OnPacksBtn();
  void OnSwitchCharacterBtn();

  ItemPtr selected, beingTried;  // beingTried: the item whose trial is being bought
};
