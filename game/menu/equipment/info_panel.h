// What one knows of the thing that is selected in a list: its values beside those of what is in use, and
// below them what unlocks it, what it is built from, or how it gets better.
//
// Weapons and armour have the same panel. It asks the profile for the thing's state each time, since a load
// of the profile makes all states anew.
#pragma once

#include "game/menu/equipment/gear.h"
#include "game/menu/parts/item_progress.h"

template <class Gear>
class BlueprintsPanel;
template <class Gear>
class UpgradePanel;
class DragWeaponPreview;
class EquipmentSkinsController;
class Image;
class ItemRatioView;
class LocalizationTextUI;
class RarityView;
class Text;

// A bar with the value of what is in use in white; what the shown thing has more is green, what it has less
// red.
class ItemParameter : public Component {
 public:
  Ref<Text> valueText;
  std::string format = "{0}";  // or the key of one, as "{0} m"
  float maxValue = 50;
  Ref<Image> progressImage, progressImagePlus, progressImageMinus;

  void UpdateView(float value, float inUse);
};

// Why it can't be used yet. One of the three reasons is shown.
class GeneralInfoLockedPanel : public Component {
 public:
  Ref<LocalizationTextUI> RequiredText, CurrentLevelText;  // with the level as {0}
  Ref<SceneObject> NeedMoreEXP, GetInPack, TournamentReward;

  void UpdateView(int level, int needed, bool inPack, bool tournamentReward);
};

template <class Gear>
class ItemInfoPanel : public Component {
 public:
  using Item = typename Gear::Item;
  using State = typename Gear::State;
  using ItemPtr = std::shared_ptr<Item>;

  Ref<LocalizationTextUI> itemName, description;  // the description may stand elsewhere on the page
  Ref<Text> upgradeLevelText;
  Ref<SceneObject> states;  // holds the next five, one of which is shown
  Ref<SceneObject> defaultState, trialState, readyState, inProgressState, lockedState;
  Ref<RarityView> rarityView;
  Ref<ItemRatioView> ratioView;
  std::vector<Ref<ItemParameter>> parameters;  // in the order of Gear::Values; blades have only the first
  Ref<SceneObject> tournamentHint;             // upgrades don't count there
  Ref<GeneralInfoLockedPanel> infoLocked;
  Ref<BlueprintsPanel<Gear>> infoBlueprints;
  Ref<UpgradePanel<Gear>> infoUpgrade;
  Ref<EquipmentSkinsController> skinsController;
  Ref<SceneObject> skinsAvailableState, skinsBadgeNew;  // the way to them, and its dot
  Ref<DragWeaponPreview> preview;  // wears the skins that are looked at; none: the player's figure does

  Event<bool> OnViewUpdated;  // after each change; true: other things of the list may have changed, too

  // `inUse` is what the loadout has in this place, or none.
  void UpdateView(ItemPtr item, ItemPtr inUse, bool updateItems = false);
  void Refresh(bool updateItems = false) { UpdateView(shown_, inUse_, updateItems); }

  const ItemPtr& Shown() const { return shown_; }
  std::shared_ptr<State> CurrentState() const;  // good for one call; none: the player doesn't have it
  bool Locked() const { return locked_; }       // by level, pack or tournament
  bool LockedInPack() const { return lockedInPack_; }
  bool TournamentOnly() const { return tournamentOnly_; }
  bool CanUseTrial() const;  // it can be built, but isn't, and is not on trial either
  static bool IsTournament();
  static bool IsLocked(const Item& item);

 protected:
  void WhenEnabled() override;

 private:
  void UpdateLocks();
  void KeepToLastLevel(State& state) const;
  void UpdateValues(const State& state);
  void UpdateGeneralInfo(const State& state);
  void UpdateStates(const State& state);
  void UpdateSkins();
  virtual void UpdateDeeds(const State&) {}
  bool Shows(const ItemProgress::Id& id) const;
  void OnUpgradeEnded(const ItemProgress::Id& id);
  void OnTrialEnded(const ItemProgress::Id& id);

  ItemPtr shown_, inUse_;
  bool locked_ = false, lockedInPack_ = false, tournamentOnly_ = false;
};

class CurrentArmorInfoPanel : public ItemInfoPanel<ArmorGear> {};

class CurrentWeaponInfoPanel : public ItemInfoPanel<WeaponGear> {
 public:
  struct WeaponParams {
    int damage = 0, effectiveRange = 0, bulletsPerClip = 0;
    float reloadTime = 0;  // seconds
  };

  Ref<SceneObject> deeds;  // what the player has done with it; not shown in tournaments
  Ref<Text> killsNumberText, shotsNumberText, accuracyValueText;

  // With its upgrades, or the tournament's values while he is in one. Nothing for an unknown gun.
  static std::optional<WeaponParams> GetWeaponParams(const GunInitSettings* sett, const WeaponState* state);
  static int GetAttackRatio(const GunInitSettings* sett, const WeaponState* state);  // likewise 0
  static int GetAttackRatio(const PlayerSettingsData::LoadoutData& loadout);         // of both its weapons

 private:
  void UpdateDeeds(const WeaponState& state) override;
};
