// Where the player arms and dresses himself: his loadout at a glance, and the way to each of its parts.
#pragma once

#include "game/menu/parts/item_progress.h"
#include "game/menu/shell/menu_page.h"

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
  // The pages of the parts; none: the menu lacks it.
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
  Ref<::Customization> Customization, CustomizationOnLevel;  // the pages' figure, and the one in the yard
  Ref<CharacterSwipeForRotation> characterSwipeForRotation;
  Ref<Text> attackRatioText, defenseRatioText;

  // Chooses a loadout; below 0: the player's own. With `network` the service keeps the choice.
  void UpdateCurrentLoadoutValue(int id, const std::string& universe, bool network);
  int CurrentLoadout() const;                            // which the pages of its parts change
  std::shared_ptr<CustomizationSet> CurrentSet() const;  // the look that the pages' figure has
  void UpdateCharacter();                                // after anything of the loadout has changed
  static void TakeWeapon(::Customization& figure);       // the one that the loadout names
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
