// The universes that the player has a loadout for, and who fights in them. The menu's hub and the pause of a
// match show them.
#pragma once

#include "game/framework/core/ui_controller.h"

class LocalizationTextUI;
class UniverseItem;
struct BaseCustomizationSet;

class EquipmentUniverseView : public UIView {
 public:
  std::function<int()> shown;                       // the loadout whose entry is marked
  std::function<void(int id)> choose;               // a press on the marked one also comes here
  Ref<SceneObject> multiUniverses, singleUniverse;  // the second one for tournaments in a single universe
};

class EquipmentUniverseController : public UIController<EquipmentUniverseView> {
 public:
  std::vector<Ref<UniverseItem>> items;  // by loadout

  std::string GetUniverseName(int loadoutID) const;  // empty: it has no entry
  int AvailableUniversesNumber() const { return static_cast<int>(items.size()); }

 protected:
  void _OnEnable() override;

 private:
  Routine FillItems();
  void CheckForTournament(bool tournamentMode);
};

// Who fights in a loadout, and where he comes from.
class EquipmentLoadoutCharacterTile : public Component {
 public:
  Ref<LocalizationTextUI> universeTitle, characterName;
  Ref<EquipmentUniverseController> universeController;

  void UpdateView(const BaseCustomizationSet& look, int loadoutID);
};
