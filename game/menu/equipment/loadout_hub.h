// Where the player arms and dresses himself: his loadout at a glance, and the way to each of its parts.
#pragma once

#include "game/menu/shell/menu_page.h"

class EquipmentArmorController;
class EquipmentCustomizationController;
class EquipmentWeaponController;

class EquipmentLoadoutView : public UIView {
 public:
  Event<> OnEquipmentBtnBackClickEvent;
  Ref<EquipmentWeaponController> _weaponController, _meleeController;
  Ref<EquipmentArmorController> _armorController, _shoesController;
  Ref<EquipmentCustomizationController> _customizationController;

  void OnEquipmentBtnBackClick() { OnEquipmentBtnBackClickEvent.Raise(); }
};

class EquipmentLoadoutController : public UIController<EquipmentLoadoutView> {
 public:
  // Chooses a loadout; below 0: the player's own. With `network` the service keeps the choice.
  void UpdateCurrentLoadoutValue(int id, const std::string& universe, bool network) {
    (void)id, (void)universe, (void)network;
  }
};
