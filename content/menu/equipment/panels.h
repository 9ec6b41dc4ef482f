// The right third of the equipment pages: two tabs, and below them everything about the selected item.
//
//   const auto panel = AddWeaponPanel(view.Owner(), false);
//   Button& equip = PlainButton(panel.actions, "btnEquip", kAction, "equipment_equip");
#pragma once

#include "content/menu/menu_look.h"
#include "game/menu/equipment/info_panel.h"

class ToggleButton;

// The position of every button in panel.actions, which holds the page's own buttons. The bottom one is always
// where the player expects the main action. When "Build" is shown, it takes that place.
inline const Place kAction{Anchor::TopLeft, {0, 0}, {MenuLook::Columns(2) - 56, MenuLook::kFinger}};

template <class Info>
struct ItemPanel {
  Info& info;
  ToggleButton &valuesTab, &skinsTab;  // calling their Click() opens the tab, too
  SceneObject& actions;
};

ItemPanel<CurrentWeaponInfoPanel> AddWeaponPanel(SceneObject& page, bool isMelee);
ItemPanel<CurrentArmorInfoPanel> AddArmorPanel(SceneObject& page);

// Adds the weapon's description and the player's statistics with it, at the bottom of the page's middle part.
void AddDeeds(SceneObject& middle, CurrentWeaponInfoPanel& info, bool isMelee = false);
