// How many blueprints of a thing the player has, and building it.
#pragma once

#include "game/menu/equipment/info_panel.h"

class Button;

template <class Gear>
class BlueprintsPanel : public Component {
 public:
  Ref<Text> progressText;                      // "3 / 10"
  Ref<SceneObject> readyState, notReadyState;  // one of them is shown
  Ref<Text> accelerateNowPriceText;
  Ref<Button> accelerateNowButton;
  Ref<SceneObject> findMoreButton;  // while the store can be reached

  using Id = std::decay_t<decltype(Gear::Id(std::declval<const typename Gear::Item&>()))>;
  std::optional<Id> LastAssembled;  // here

  void UpdateView(ItemInfoPanel<Gear>& panel);

  void OnAssembleButtonClick();
  void OnAccelerateNowButtonClick();
  void OnFindInCratesButtonClick();

 private:
  Ref<ItemInfoPanel<Gear>> curInfoPanel;
};

using WeaponGeneralInfoBlueprintsPanel = BlueprintsPanel<WeaponGear>;
using ArmorGeneralInfoBlueprintsPanel = BlueprintsPanel<ArmorGear>;
