// The pages on which a player chooses a weapon or a piece of armour. At the left is what his character can
// have, and below a line what only others of the same universe can; in the middle the selected thing; at the
// right what one knows of it and does with it.
//
// Weapons and armour share all but a few rules, which their pages add: see EquipmentListController.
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

// What all rows of the equipment lists show: picture and name, one mark below the name, one sign at the end.
class EquipmentItem : public Component {
 public:
  Ref<LocalizationTextUI> titleText;
  Ref<PreviewIcon> icon;
  Ref<RarityView> rarityView;
  // Signs: in use, to be built from blueprints, locked.
  Ref<SceneObject> readyTick, blueprintsTick, lockedTick;
  // Marks: new, can be built, on trial, can be raised, being raised.
  Ref<SceneObject> uplockedState, readyToCreateState, trialState, readyState, inProcessState;
  Ref<Text> trialCountDownText, countDownText;

  void ShowSign(const Ref<SceneObject>& sign);  // alone; or none
  void ShowMark(const Ref<SceneObject>& mark);  // likewise
  bool WithNotification() const;                // its mark is something to do
  void SetSelected(bool isSelected);            // without a click
};

// A weapon's or an armour's row.
template <class Gear>
class GearItem : public EquipmentItem {
 public:
  using ItemPtr = std::shared_ptr<typename Gear::Item>;
  inline static Event<Ref<GearItem>> OnItemClick;

  const ItemPtr& DataItem() const { return item; }
  const std::string& CharacterUid() const { return characterUid; }  // empty: the player's own can have it

  void UpdateView(ItemPtr item, const std::string& characterUid);
  void UpdateStates(bool isInUse, bool isSelected);  // from the profile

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
  Ref<EquipmentLoadoutController> _loadOutController;  // the page behind this one
  Ref<ScrollView> scrollRect;
  Ref<SceneObject> topNotification, bottomNotification;  // something to do is hidden there
  Ref<ToggleButton> InfoToggleButton;                    // the panel's first tab
  // What can be done with the selected thing. One of them is shown.
  Ref<SceneObject> btnReady, btnEquip, btnLocked, btnPacks, btnSwitchCharacter, btnTournament;
  Ref<Button> btnTrial;
  Ref<Text> TrialButtonPrice;
  Ref<SceneObject> trialHint;  // it is on trial, and for how long
  Ref<Text> trialHintCountdown;
  Ref<SceneObject> AvailableOnlyFor;  // the character who can have it
  Ref<PreviewIcon> AvailableOnlyFor_Image;
  Ref<LocalizationTextUI> AvailableOnlyFor_Text;

  void OnBtnEquipClick() { OnBtnEquipClickEvent.Raise(); }
  void OnBtnTrialClick() { OnBtnTrialClickEvent.Raise(); }
  void OnBtnUnlockClick() { OnBtnUnlockClickEvent.Raise(); }
  void OnBtnSwitchCharacterClick() { OnBtnSwitchCharacterClickEvent.Raise(); }
  void OnBtnPacksClick() { OnBtnPacksClickEvent.Raise(); }

  void ShowButton(const Ref<SceneObject>& button);  // alone
  void OnScrollChanged();                           // also after marks have changed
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
  Rows<Tile> own, others;  // what his character can have, and what only others can
  Ref<SceneObject> itemSeparator;

 protected:
  // What a page adds. Nothing of it is called without a profile.
  virtual std::vector<ItemPtr> ItemsOf(const CustomizationCharacter& character) const = 0;
  virtual ItemPtr InUse() const = 0;  // what the loadout has in this place; none: nothing that is known
  virtual void Preview(const Tile& tile) = 0;  // shows it in the middle
  // Puts it into the loadout, and stores that. `isRemembered`: what it replaces comes back later.
  virtual void PutOn(const Item& item, bool isRemembered) = 0;

  virtual void OnChosen(const Item&) {}  // he has taken it along, and not for a trial

  void _OnEnable() override;  // an override calls this one, too
  void OnBackBtn() override;
  void EachFrame() override;
  std::shared_ptr<CustomizationCharacter> Character() const;  // of the loadout; none: no catalogue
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

  ItemPtr selected, beingTried;  // the latter is being paid for
};
