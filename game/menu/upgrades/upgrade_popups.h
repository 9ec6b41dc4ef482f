// The popup that starts a weapon's or armour's upgrade, and those that show a finished upgrade or a newly
// built item.
#pragma once

#include "game/framework/core/popup_manager.h"

class Button;
class Image;
class LocalizationTextUI;
class PreviewIcon;
class RarityView;
class Text;
class Widget;
struct ArmorGear;
struct BodyPartItem;
struct GunInitSettings;
struct ItemState;
struct WeaponGear;
struct WeaponState;
template <class Gear>
class ItemInfoPanel;

// What the next level requires, how long the upgrade takes, and what it adds.
struct PopupUpgradeData {
  int CurrentScore = 0, MaxScore = 0;  // skill; only weapons need it
  int NumSets = 0, MaxSets = 0;  // kits: how many the player has, up to MaxSets, and how many are needed
  int NumParts = 0, MaxParts = 0;
  std::int64_t Time = 0;    // in minutes
  int ValueTo = 0;          // how much it adds to the rating
  int UpgradeNowPrice = 0;  // in Golds
};

// One requirement of the next level.
struct UpgradeNeed {
  Ref<Text> count;  // "2 / 3"
  Ref<Image> bar;
  Ref<LocalizationTextUI> total;  // how many the player has in total; null for skill

  bool Show(int have, int need) const;  // returns true if there are enough
};

template <class Gear>
class UpgradePopupView : public HidingPopupView {
 public:
  UpgradeNeed Mastery;  // skill; only weapons need it
  UpgradeNeed Sets, Details;
  Ref<LocalizationTextUI> TimeText_H, TimeText_M;
  Ref<LocalizationTextUI> CurrentUpgradeLevel, NextUpgradeLevel;
  Ref<Text> RatioDiffValue, UpgradeNowButtonPrice;
  Ref<Button> UpgradeButton;                     // shown if nothing is missing
  Ref<Button> UpgradeNowButton, FindMoreButton;  // shown if something is missing

  void UpdateView(const PopupUpgradeData& data, ItemInfoPanel<Gear>& panel);
  void OnUpgradeButtonClick();
  void OnUpgradeNowButtonClick();
  void OnFindMoreButtonClick();

 protected:
  void WhenCreated() override;

 private:
  bool ShowNeeds();
  void ShowLevels(bool couldBegin);
  void Wait(bool waits);
  void GoOn();
  void Begin();

  PopupUpgradeData data;
  Ref<ItemInfoPanel<Gear>> curInfoPanel;
  std::function<void()> whenTimeIsKnown;  // called once, whether or not the server's time could be loaded
};
using PopupUpgradeWeaponView = UpgradePopupView<WeaponGear>;
using PopupUpgradeArmorView = UpgradePopupView<ArmorGear>;

// Shows an item that moves from the side to the middle. Weapons also grow. Closing plays the animation
// backwards.
class ItemResultPopupView : public HidingPopupView {
 public:
  Ref<LocalizationTextUI> itemName, currentLevel;
  Ref<RarityView> rarityView;
  Ref<SceneObject> attackTitle, defenseTitle;  // the rating's title: attack for weapons, defence for armour
  Ref<Text> currentRatio;
  Ref<PreviewIcon> previewIcon;
  Ref<Widget> container;  // contains the picture, and moves with it

  void Close() override;

 protected:
  explicit ItemResultPopupView(float restsFor) : restsFor(restsFor) {}
  template <class Item, class State>
  void ShowItem(const Item& item, const State& state);
  void EachFrame() override;

 private:
  void MoveItem(float share);

  const float restsFor;  // the part of the opening animation (0 to 1) before the item moves
  float alpha = 1;       // progress of opening or closing, from 0 to 1
  bool closingAnim = false;
  float scale = 1;
  std::optional<Vec2> originalItemPosition;
};

// Call UpdateFor once the item's state has its new level. It returns false if there is nothing to show.
class PopupNewUpgradeLevelView : public ItemResultPopupView {
 public:
  Ref<Text> benefitRatio;

  PopupNewUpgradeLevelView() : ItemResultPopupView(0) {}
  bool UpdateFor(const WeaponState& state, const GunInitSettings& gun);
  bool UpdateFor(const ItemState& state, const BodyPartItem& piece);

 private:
  template <class Item, class State>
  bool Update(const Item& item, const State& state);
};

class PopupItemAssembledView : public ItemResultPopupView {
 public:
  Ref<Text> maxRatio;  // the rating with all upgrades

  PopupItemAssembledView() : ItemResultPopupView(0.5f) {}
  void UpdateFor(const WeaponState& state, const GunInitSettings& gun);
  void UpdateFor(const ItemState& state, const BodyPartItem& piece);

 private:
  template <class Item, class State>
  void Update(const Item& item, const State& state);
};
