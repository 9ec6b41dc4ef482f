// The equipment's main page: an overview of the player's loadout, with buttons that lead to its parts.
#pragma once

#include "game/menu/shell/menu_page.h"
#include "game/menu/upgrades/item_progress.h"

class CharacterSwipeForRotation;
class Customization;
class EquipmentArmorController;
class EquipmentCustomizationController;
class EquipmentLoadoutConsumableTile;
class EquipmentLoadoutTile;
class EquipmentUniverseController;
class EquipmentWeaponController;
class LocalizationTextUI;
class Text;
class WidgetAnimator;
struct CustomizationSet;

class EquipmentLoadoutView : public MenuPageView {
 public:
  Event<> OnEquipmentBtnWeaponClickEvent, OnEquipmentBtnMeleeClickEvent, OnEquipmentBtnArmorClickEvent,
      OnEquipmentBtnShoesClickEvent, OnEquipmentBtnCustomizationClickEvent;
  Ref<EquipmentUniverseController> _universeController;
  // The pages for the parts of the loadout; null if the menu doesn't have them.
  Ref<EquipmentWeaponController> _weaponController, _meleeController;
  Ref<EquipmentArmorController> _armorController, _shoesController;
  Ref<EquipmentCustomizationController> _customizationController;
  std::vector<Ref<EquipmentLoadoutTile>> tiles;  // one for each slot
  Ref<EquipmentLoadoutConsumableTile> ammoTile, medkitTile;
  Ref<LocalizationTextUI> characterName;

  void OnEquipmentBtnBackClick() { OnBtnBackClick(); }
  void OnEquipmentBtnWeaponClick() { OnEquipmentBtnWeaponClickEvent.Raise(); }
  void OnEquipmentBtnMeleeClick() { OnEquipmentBtnMeleeClickEvent.Raise(); }
  void OnEquipmentBtnArmorClick() { OnEquipmentBtnArmorClickEvent.Raise(); }
  void OnEquipmentBtnShoesClick() { OnEquipmentBtnShoesClickEvent.Raise(); }
  void OnEquipmentBtnCustomizationClick() { OnEquipmentBtnCustomizationClickEvent.Raise(); }
  void OnEquipmentBtnGrenadeClick();
  void OnEquipmentBtnMedikitClick();
  void UpdateConsumableTiles();
};

class EquipmentLoadoutController : public MenuPageController<EquipmentLoadoutView> {
 public:
  // The character that the pages share, and the one in the yard.
  Ref<::Customization> Customization, CustomizationOnLevel;
  Ref<CharacterSwipeForRotation> characterSwipeForRotation;
  Ref<Text> attackRatioText, defenseRatioText;

  // Selects a loadout; if `id` is below 0, keeps the current one. If `network` is true, the backend stores
  // the choice.
  void UpdateCurrentLoadoutValue(int id, const std::string& universe, bool network);
  // Index of the selected loadout, which the other equipment pages change; -1 if there is none.
  int CurrentLoadout() const;
  std::shared_ptr<CustomizationSet> CurrentSet() const;  // the look of the character on the pages
  void UpdateCharacter();                                // call this after changing the loadout
  static void TakeWeapon(::Customization& figure);       // gives the character the loadout's weapon
  void UpdateTiles();

 protected:
  void OnCreate() override;
  void _OnEnable() override;
  void _OnDisable() override;

 private:
  void ShowLoadout();
  void PlaceFigure();
  void OnItemEnded(const ItemProgress::Id& id);
  void OnEquipmentWeaponBtn();
  void OnEquipmentMeleeBtn();
  void OnEquipmentArmorBtn();
  void OnEquipmentShoesBtn();
  void OnEquipmentCustomizationBtn();

  Ref<WidgetAnimator> animator;
};
