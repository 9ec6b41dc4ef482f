// Lets the player choose a universe, and shows the character who fights for it. Used in the menu and on the
// pause screen of a match.
#pragma once

#include "game/framework/core/ui_controller.h"

class LocalizationTextUI;
class UniverseItem;
struct BaseCustomizationSet;

class EquipmentUniverseView : public UIView {
 public:
  std::function<int()> shown;          // returns the index of the selected loadout
  std::function<void(int id)> choose;  // selects a loadout; also called if it is already selected
  Ref<SceneObject> multiUniverses, singleUniverse;  // singleUniverse: for tournaments in only one universe
};

class EquipmentUniverseController : public UIController<EquipmentUniverseView> {
 public:
  std::vector<Ref<UniverseItem>> items;  // indexed by loadout

  std::string GetUniverseName(int loadoutID) const;  // empty if the loadout has no button
  int AvailableUniversesNumber() const { return static_cast<int>(items.size()); }

 protected:
  void _OnEnable() override;

 private:
  Routine FillItems();
  void CheckForTournament();
};

// Shows a loadout's character and their universe.
class EquipmentLoadoutCharacterTile : public Component {
 public:
  Ref<LocalizationTextUI> universeTitle, characterName;
  Ref<EquipmentUniverseController> universeController;

  void UpdateView(const BaseCustomizationSet& look, int loadoutID);
};
