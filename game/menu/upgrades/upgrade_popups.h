// The next level of a weapon or a piece of armour, and what an upgrade or a finished building has brought.
#pragma once

#include "game/menu/shell/shell_popups.h"

class Button;
class Image;
class LocalizationTextUI;
class PreviewIcon;
class RarityView;
class Widget;
struct ArmorGear;
struct BodyPartItem;
struct GunInitSettings;
struct ItemState;
struct WeaponGear;
struct WeaponState;
template <class Gear>
class ItemInfoPanel;

// What the next level needs, takes and brings.
struct PopupUpgradeData {
  int CurrentScore = 0, MaxScore = 0;  // skill, of weapons alone
  int NumSets = 0, MaxSets = 0;        // kits: those that he has, up to the need, and the need
  int NumParts = 0, MaxParts = 0;
  std::int64_t Time = 0;    // minutes
  int ValueTo = 0;          // what it adds to the rating
  int UpgradeNowPrice = 0;  // Golds
};

// One thing that the next level needs.
struct UpgradeNeed {
  Ref<Text> count;  // "2 / 3"
  Ref<Image> bar;
  Ref<LocalizationTextUI> total;  // all that he has; skill has none

  bool Show(int have, int need) const;  // true: there is enough
};

template <class Gear>
class UpgradePopupView : public HidingPopupView {
 public:
  UpgradeNeed Mastery;  // of weapons alone
  UpgradeNeed Sets, Details;
  Ref<LocalizationTextUI> TimeText_H, TimeText_M;
  Ref<LocalizationTextUI> CurrentUpgradeLevel, NextUpgradeLevel;
  Ref<Text> RatioDiffValue, UpgradeNowButtonPrice;
  Ref<Button> UpgradeButton;                     // when all is there
  Ref<Button> UpgradeNowButton, FindMoreButton;  // when something is missing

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
  std::function<void()> whenTimeIsKnown;  // runs once, whatever becomes of the question
};
using PopupUpgradeWeaponView = UpgradePopupView<WeaponGear>;
using PopupUpgradeArmorView = UpgradePopupView<ArmorGear>;

// A thing comes from the side to the middle, weapons also grow. Closing takes it back.
class ItemResultPopupView : public HidingPopupView {
 public:
  Ref<LocalizationTextUI> itemName, currentLevel;
  Ref<RarityView> rarityView;
  Ref<SceneObject> attackTitle, defenseTitle;  // what the ratings mean
  Ref<Text> currentRatio;
  Ref<PreviewIcon> previewIcon;
  Ref<Widget> container;  // moves with the picture

  void Close() override;

 protected:
  explicit ItemResultPopupView(float restsFor) : restsFor(restsFor) {}
  template <class Item, class State>
  void ShowItem(const Item& item, const State& state);
  void EachFrame() override;

 private:
  void MoveItem(float share);

  const float restsFor;  // the share of the opening that has passed before it moves
  float alpha = 1;       // how far opening or closing has come
  bool closingAnim = false;
  float scale = 1;
  std::optional<Vec2> originalItemPosition;
};

// After the state has its new level. False: there is nothing to show.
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
  Ref<Text> maxRatio;  // with all upgrades

  PopupItemAssembledView() : ItemResultPopupView(0.5f) {}
  void UpdateFor(const WeaponState& state, const GunInitSettings& gun);
  void UpdateFor(const ItemState& state, const BodyPartItem& piece);

 private:
  template <class Item, class State>
  void Update(const Item& item, const State& state);
};
