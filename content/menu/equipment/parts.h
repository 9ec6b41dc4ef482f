// What the parts of the equipment pages share.
#pragma once

#include "content/menu/menu_look.h"

class EquipmentSkinsController;

inline constexpr Color kOpenTab{0.54f, 0.24f, 0.11f, 1};  // orange itself is for what to do next

// A price below the words that tell what it buys.
struct PricedButton {
  Button& button;
  Text& price;
};
PricedButton NamedPrice(SceneObject& parent, const std::string& name, const Place& place, CurrencyType type,
                        const std::string& key);

// What stands in a button's place when there is nothing to press.
SceneObject& AddNote(SceneObject& parent, const std::string& name, const Place& place,
                     const std::string& icon, Color color, const std::string& key);

EquipmentSkinsController& AddSkins(SceneObject& part);
