// The next level of a weapon or a piece of armour, and what an upgrade or a finished building has brought.
#pragma once

#include "game/menu/shell/shell_popups.h"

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

template <class Gear>
class UpgradePopupView : public HidingPopupView {
 public:
  Ref<SceneObject> PreviousPage;

  void UpdateView(const PopupUpgradeData& data, ItemInfoPanel<Gear>& panel) {
    this->data = data;
    curInfoPanel = &panel;
  }

 private:
  PopupUpgradeData data;
  Ref<ItemInfoPanel<Gear>> curInfoPanel;
};
using PopupUpgradeWeaponView = UpgradePopupView<WeaponGear>;
using PopupUpgradeArmorView = UpgradePopupView<ArmorGear>;

// After the state has its new level. False: there is nothing to show.
class PopupNewUpgradeLevelView : public HidingPopupView {
 public:
  bool UpdateFor(const WeaponState&, const GunInitSettings&) { return false; }
  bool UpdateFor(const ItemState&, const BodyPartItem&) { return false; }
};

class PopupItemAssembledView : public HidingPopupView {
 public:
  void UpdateFor(const WeaponState&, const GunInitSettings&) {}
  void UpdateFor(const ItemState&, const BodyPartItem&) {}
};
