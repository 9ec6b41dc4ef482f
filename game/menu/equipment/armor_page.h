// Armour for the chest, and for the legs: what each piece is worth, and which one he wears.
#pragma once

#include "game/menu/equipment/equipment_list.h"

class CharacterSwipeForRotation;
class Customization;

using EquipmentArmorView = EquipmentListView;

class EquipmentArmorController : public EquipmentListController<ArmorGear> {
 public:
  enum class Type { BodyArmor, LegsArmor };
  Type type = Type::BodyArmor;
  Ref<::Customization> Customization;                       // the figure that the pages share
  std::string previewContainerName = "CharacterBodyArmor";  // where the pages' figure stands
  Ref<CharacterSwipeForRotation> characterSwipeForRotation;
  Ref<SceneObject> notices;  // would cover the figure, and are hidden meanwhile

 protected:
  void _OnEnable() override;
  void _OnDisable() override;
  std::vector<ItemPtr> ItemsOf(const CustomizationCharacter& character) const override;
  ItemPtr InUse() const override;
  void Preview(const Tile& tile) override;
  void PutOn(const Item& piece, bool isRemembered) override;
  void OnChosen(const Item& piece) override;

 private:
  std::string Slot() const { return std::string(EnumName(type)); }
  void TryOn();
  void OnSkinPreviewChanged(const std::string& skinUid);
  void OnSkinChanged();

  std::string triedCharacter;            // who wears it; empty: his own
  std::optional<std::string> triedSkin;  // in place of the piece's own
};
