// Parts that several equipment pages share.
#pragma once

#include "content/menu/menu_look.h"

class EquipmentSkinsController;

// Darker than the usual orange, which is reserved for the next thing to do.
inline constexpr Color kOpenTab{0.54f, 0.24f, 0.11f, 1};

// A button that names what it buys, with the price below.
struct PricedButton {
  Button& button;
  Text& price;
};
PricedButton NamedPrice(SceneObject& parent, const std::string& name, const Place& place, CurrencyType type,
                        const std::string& key);

// Text with an icon, shown in place of a button that isn't available.
SceneObject& AddNote(SceneObject& parent, const std::string& name, const Place& place,
                     const std::string& icon, Color color, const std::string& key);

EquipmentSkinsController& AddSkins(SceneObject& part);
