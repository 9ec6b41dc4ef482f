// The pages for guns and melee weapons. They show what each weapon can do, and let the player choose one.
#pragma once

#include "game/menu/equipment/equipment_list.h"

class DragWeaponPreview;

using WeaponItem = GearItem<WeaponGear>;
using EquipmentWeaponView = EquipmentListView;

class EquipmentWeaponController : public EquipmentListController<WeaponGear> {
 public:
  enum class Type { PrimaryWeapon, Melee };
  Type type = Type::PrimaryWeapon;
  Ref<DragWeaponPreview> dragWeaponPreview;  // contains the selected weapon

 protected:
  void _OnEnable() override;
  void _OnDisable() override { RemovePreview(); }
  std::vector<ItemPtr> ItemsOf(const CustomizationCharacter& character) const override;
  ItemPtr InUse() const override;
  void Preview(const Tile& tile) override;
  void PutOn(const Item& gun, bool isRemembered) override;
  void OnChosen(const Item& gun) override;

 private:
  void RemovePreview();
};
