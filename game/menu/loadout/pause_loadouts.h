// The loadouts on the pause screen. Players can look through them (there is one per universe) and choose one
// for their next life. In a namespace, because the menu has classes with the same names.
#pragma once

#include "engine/base/event.h"
#include "game/framework/core/ui_controller.h"
#include "services/backend/records/player_settings_data.h"

class CanvasGroup;
class CharacterSwipeForRotation;
class Customization;
class EquipmentLoadoutCharacterTile;
class EquipmentLoadoutConsumableTile;
class EquipmentLoadoutTile;
class Text;
class WidgetAnimator;

namespace PauseLoadouts {

class EquipmentLoadoutController;

class EquipmentLoadoutView : public UIView {
 public:
  Event<> OnLoadoutsBtnApplyClickEvent;
  Ref<SceneObject> btnApply;  // shown while the player looks at a loadout other than the current one
  // Grenades and medikits: the tiles for when the player can buy more, and for when they can't. One of the
  // two states is shown.
  Ref<EquipmentLoadoutConsumableTile> ammoTile, medkitTile, unavailableAmmoTile, unavailableMedkitTile;
  Ref<EquipmentLoadoutTile> primaryWeaponTile, meleeTile, chestGearTile, legGearTile;
  Ref<EquipmentLoadoutCharacterTile> characterTile;
  Ref<SceneObject> medikitsGrenadesAvailableState, medikitsGrenadesUnavailableState;

  void OnLoadoutsBtnApplyClick() { OnLoadoutsBtnApplyClickEvent.Raise(); }
  void OnEquipmentBtnGrenadeClick();
  void OnEquipmentBtnMedikitClick();
  void UpdateConsumableTiles();  // updates them in the next frame

 private:
  Routine RefreshConsumables();
};

class EquipmentLoadoutController : public UIController<EquipmentLoadoutView> {
 public:
  // The figure; on the same object as a PlayerSettingsStorage that notifies it of changes.
  Ref<Customization> previewCustomization;
  Ref<Text> attackRatioText, defenseRatioText;
  Ref<CharacterSwipeForRotation> characterSwipeForRotation;
  Ref<SceneObject> characterTransform;  // turned by characterSwipeForRotation

  // The loadout being shown; kept until the end of the match.
  int CurrentLoadout() const { return currentLoadout; }
  // Ignores an index without a loadout. With `animate`, the animation "Switch" updates the tiles.
  void UpdateLoadoutView(int index, bool animate);
  void UpdateTiles();
  void Switch();
  void OnEquipmentApplyBtn();

 protected:
  void OnCreate() override;
  void _OnEnable() override;
  void _OnDisable() override;

 private:
  Routine ShowFirst();
  void UpdateCharacter();
  void UpdateAttackDefenseRatio();

  Ref<WidgetAnimator> animator;
  Ref<CanvasGroup> group;
  int currentLoadout = -1;  // -1: none chosen yet
  int shownIn = -1;         // the frame of the last update
};

}
