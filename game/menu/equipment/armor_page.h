// The pages for body and leg armour. They show how much each piece protects, and let the player choose one.
#pragma once

#include "game/menu/equipment/equipment_list.h"

class CharacterSwipeForRotation;
class Customization;

using EquipmentArmorView = EquipmentListView;

class EquipmentArmorController : public EquipmentListController<ArmorGear> {
 public:
  enum class Type { BodyArmor, LegsArmor };
  Type type = Type::BodyArmor;
  Ref<::Customization> Customization;                       // the character that the pages share
  std::string previewContainerName = "CharacterBodyArmor";  // the place where the character is shown
  Ref<CharacterSwipeForRotation> characterSwipeForRotation;
  Ref<SceneObject> notices;  // hidden while the page is open, since they would cover the character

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

  std::string triedCharacter;  // id of the character who wears the selected piece; empty for the player's own
  std::optional<std::string> triedSkin;  // shown instead of the skin that the player has chosen for the piece
};
