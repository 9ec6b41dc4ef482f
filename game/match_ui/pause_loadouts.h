// The loadout browser of the pause screen: one looks through the loadouts, one of each universe, and takes
// another one for the next life. The menu has screens of the same names.
#pragma once

#include "engine/base/event.h"
#include "game/backend/account/player_settings_data.h"
#include "game/framework/core/ui_controller.h"

class CanvasGroup;
class CharacterSwipeForRotation;
class Customization;
class EquipmentLoadoutConsumableTile;
class EquipmentLoadoutTile;
class LocalizationTextUI;
class Text;
class UniverseItem;
class WidgetAnimator;
struct CustomizationSet;
struct GunInitSettings;

namespace PauseLoadouts {

class EquipmentLoadoutCharacterTile;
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
  template <class Popup>
  void ShowGetMoreConsumablesPopup();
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
  int GetGetAttackRatioByGunID(int gunId) const;

  Ref<WidgetAnimator> animator;
  Ref<CanvasGroup> group;
  std::vector<std::shared_ptr<GunInitSettings>> gunData;
  int currentLoadout = -1;  // none chosen yet
  int shownIn = -1;         // the frame
};

class EquipmentUniverseView : public UIView {
 public:
  Ref<::PauseLoadouts::EquipmentLoadoutController> _loadOutController;
  Ref<SceneObject> multiUniverses, singleUniverse;  // the second one for tournaments in a single universe
};

class EquipmentUniverseController : public UIController<EquipmentUniverseView> {
 public:
  std::vector<Ref<UniverseItem>> items;  // by loadout; empty: those below this object

  std::string GetUniverseName(int loadoutID) const;  // empty: it has no entry
  int AvailableUniversesNumber() const { return static_cast<int>(items.size()); }
  void OnUniverseItemClick(int loadoutID, const std::string& name);

 protected:
  void OnCreate() override;
  void _OnEnable() override;

 private:
  Routine FillItems(int browsed);
  void CheckForTournament(bool tournamentMode);
};

// Who fights in a loadout, and where he comes from.
class EquipmentLoadoutCharacterTile : public Component {
 public:
  Ref<LocalizationTextUI> universeTitle, characterName;
  Ref<EquipmentUniverseController> universeController;

  void UpdateView(const CustomizationSet& look, int loadoutID);
};

}
