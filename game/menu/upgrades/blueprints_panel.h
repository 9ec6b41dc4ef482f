// Shows how many blueprints of an item the player has, and builds the item.
#pragma once

#include "game/menu/equipment/info_panel.h"

class Button;

template <class Gear>
class BlueprintsPanel : public Component {
 public:
  Ref<Text> progressText;                      // blueprints owned and needed, such as "3 / 10"
  Ref<SceneObject> readyState, notReadyState;  // only one of them is shown
  Ref<Text> accelerateNowPriceText;
  Ref<Button> accelerateNowButton;
  Ref<SceneObject> findMoreButton;  // only shown in scenes from which the store can be opened

  using Id = std::decay_t<decltype(Gear::Id(std::declval<const typename Gear::Item&>()))>;
  std::optional<Id> LastAssembled;  // the last item built with this panel

  void UpdateView(ItemInfoPanel<Gear>& panel);

  void OnAssembleButtonClick();
  void OnAccelerateNowButtonClick();
  void OnFindInCratesButtonClick();

 private:
  Ref<ItemInfoPanel<Gear>> curInfoPanel;
};

using WeaponGeneralInfoBlueprintsPanel = BlueprintsPanel<WeaponGear>;
using ArmorGeneralInfoBlueprintsPanel = BlueprintsPanel<ArmorGear>;
