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

class EquipmentLoadoutController : public UIController<EquipmentLoadoutView> {};
