// The details of the item that is selected in a list. It compares the item's values with those of the
// equipped one. Below, it shows how to unlock, build or upgrade the item.
//
// Weapons and armour have the same panel. It gets the item's state from the profile each time, because
// loading the profile creates new state objects.
#pragma once

#include "game/menu/equipment/gear.h"
#include "game/menu/upgrades/item_progress.h"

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

// A bar that compares a value with that of the equipped item. What both have in common is white, a higher
// value is green, and a lower one red.
class ItemParameter : public Component {
 public:
  Ref<Text> valueText;
  std::string format = "{0}";  // or the text key of a format such as "{0} m"
  float maxValue = 50;
  Ref<Image> progressImage, progressImagePlus, progressImageMinus;

  void UpdateView(float value, float inUse);
};

// Says why an item can't be used yet. Only one of the three reasons is shown.
class GeneralInfoLockedPanel : public Component {
 public:
  Ref<LocalizationTextUI> RequiredText, CurrentLevelText;  // their texts contain the level as {0}
  Ref<SceneObject> NeedMoreEXP, GetInPack, TournamentReward;

  void UpdateView(int level, int needed, bool inPack, bool tournamentReward);
};

template <class Gear>
class ItemInfoPanel : public Component {
 public:
  using Item = typename Gear::Item;
  using State = typename Gear::State;
  using ItemPtr = std::shared_ptr<Item>;

  Ref<LocalizationTextUI> itemName, description;  // the description may be elsewhere on the page, or null
  Ref<Text> upgradeLevelText;
  Ref<SceneObject> states;  // parent of the next five, of which only one is shown
  Ref<SceneObject> defaultState, trialState, readyState, inProgressState, lockedState;
  Ref<RarityView> rarityView;
  Ref<ItemRatioView> ratioView;
  // In the order of Gear::Values; melee weapons have only the first.
  std::vector<Ref<ItemParameter>> parameters;
  Ref<SceneObject> tournamentHint;  // says that upgrades have no effect in tournaments
  Ref<GeneralInfoLockedPanel> infoLocked;
  Ref<BlueprintsPanel<Gear>> infoBlueprints;
  Ref<UpgradePanel<Gear>> infoUpgrade;
  Ref<EquipmentSkinsController> skinsController;
  // The button that leads to the skins, and its mark for new ones.
  Ref<SceneObject> skinsAvailableState, skinsBadgeNew;
  // Shows the weapon with the selected skin. Null for armour, which is shown on the character instead.
  Ref<DragWeaponPreview> preview;

  // Raised after each change; true if other items in the list may have changed, too.
  Event<bool> OnViewUpdated;

  // `inUse` is the item in the loadout's slot, or null.
  void UpdateView(ItemPtr item, ItemPtr inUse, bool updateItems = false);
  void Refresh(bool updateItems = false) { UpdateView(shown_, inUse_, updateItems); }

  const ItemPtr& Shown() const { return shown_; }
  // Returns null if the player doesn't have the item. Don't keep the state beyond the current call.
  std::shared_ptr<State> CurrentState() const;
  bool Locked() const { return locked_; }  // true if the item needs a higher level, a pack or a tournament
  bool LockedInPack() const { return lockedInPack_; }
  bool TournamentOnly() const { return tournamentOnly_; }
  bool CanUseTrial() const;  // true if the item is unlocked, but neither built nor on trial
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
    float reloadTime = 0;  // in seconds
  };

  Ref<SceneObject> deeds;  // the player's statistics with this weapon; hidden in tournaments
  Ref<Text> killsNumberText, shotsNumberText, accuracyValueText;

  // Includes the weapon's upgrades or, in a tournament, uses the tournament's values. Empty if the gun or its
  // state is null.
  static std::optional<WeaponParams> GetWeaponParams(const GunInitSettings* sett, const WeaponState* state);
  static int GetAttackRatio(const GunInitSettings* sett, const WeaponState* state);  // 0 if either is null
  static int GetAttackRatio(const PlayerSettingsData::LoadoutData& loadout);  // the sum for both weapons

 private:
  void UpdateDeeds(const WeaponState& state) override;
};
