// The loadout browser of the pause screen: one looks through the loadouts, one of each universe, and takes
// another one for the next life. The menu has screens of the same names.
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
class LocalizationTextUI;
class Text;
class WidgetAnimator;
struct CustomizationSet;
struct GunInitSettings;

namespace PauseLoadouts {

class EquipmentLoadoutController;

class EquipmentLoadoutView : public UIView {
 public:
  Event<> OnLoadoutsBtnApplyClickEvent;
  Ref<SceneObject> btnApply;  // shown while another loadout than the player's own is browsed
  // What he can buy more of, and the same for when he can't. One of the two states is shown.
  Ref<EquipmentLoadoutConsumableTile> ammoTile, medkitTile, unavailableAmmoTile, unavailableMedkitTile;
  Ref<EquipmentLoadoutTile> primaryWeaponTile, meleeTile, chestGearTile, legGearTile;
  Ref<EquipmentLoadoutCharacterTile> characterTile;
  Ref<SceneObject> medikitsGrenadesAvailableState, medikitsGrenadesUnavailableState;

  void OnLoadoutsBtnApplyClick() { OnLoadoutsBtnApplyClickEvent.Raise(); }
  void OnEquipmentBtnGrenadeClick();
  void OnEquipmentBtnMedikitClick();
  void UpdateConsumableTiles();  // in the next frame

 private:
  Routine RefreshConsumables();
};

class EquipmentLoadoutController : public UIController<EquipmentLoadoutView> {
 public:
  Ref<Customization> previewCustomization;  // the figure, beside a storage that only passes on the record
  Ref<Text> attackRatioText, defenseRatioText;
  Ref<CharacterSwipeForRotation> characterSwipeForRotation;
  Ref<SceneObject> characterTransform;  // what it turns

  int CurrentLoadout() const { return currentLoadout; }  // the browsed one; kept while the match lasts
  // Indexes without a loadout are passed over. Animated: the motion "Switch" updates the tiles.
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
  int currentLoadout = -1;  // none chosen yet
  int shownIn = -1;         // the frame
};

}
