// The right third of the equipment pages: two tabs, and below them all that one knows of the selected thing.
//
//   const auto panel = AddWeaponPanel(view.Owner(), false);
//   Button& equip = PlainButton(panel.actions, "btnEquip", kAction, "equipment_equip");
#pragma once

#include "content/menu/menu_look.h"
#include "game/menu/equipment/info_panel.h"

class ToggleButton;

// The place of each button in panel.actions, the column of the page's own buttons. The lowest one lies where
// the player always finds the main action; "Build" goes there when it is shown.
inline const Place kAction{Anchor::TopLeft, {0, 0}, {MenuLook::Columns(2) - 56, MenuLook::kFinger}};

template <class Info>
struct ItemPanel {
  Info& info;
  ToggleButton &valuesTab, &skinsTab;  // a click from code opens them, too
  SceneObject& actions;
};

ItemPanel<CurrentWeaponInfoPanel> AddWeaponPanel(SceneObject& page, bool isMelee);
ItemPanel<CurrentArmorInfoPanel> AddArmorPanel(SceneObject& page);

// The weapon's description and what the player has done with it, at the lower edge of the page's middle.
void AddDeeds(SceneObject& middle, CurrentWeaponInfoPanel& info, bool isMelee = false);
