/*
 * Builds two small widgets from the general menu parts: a note made of icon and text in one
 * colour, and a price button that also carries a name.
 */
#include "content/menu/equipment/parts.h"

using namespace MenuLook;

SceneObject& AddNote(SceneObject& parent, const std::string& name, const Place& place,
                     const std::string& icon, Color color, const std::string& key) {
  SceneObject& note = Ground(parent, name, place, Look::kInset).Owner();
  Picture(note, "Sign", {Anchor::Left, {32, 0}, {46, 46}}, icon, color);
  Beside(note, "Words", Place::Fill({.left = 94, .right = 24}), key, 34).color = color;
  return note;
}

PricedButton NamedPrice(SceneObject& parent, const std::string& name, const Place& place, CurrencyType type,
                        const std::string& key) {
  Button& button = PriceButton(parent, name, place, type, "");
  // The button is made without a label. Its price line, found by the name "Words", moves down 20
  // to make room for the name along the upper edge.
  PlaceOf(*button.Owner().FindChild("Words")).position = {0, -20};
  Text& words = Localized(button.Owner(), "Name", {{0, 1}, {1, 1}, {0.5f, 1}, {0, -8}, {-20, 40}}, key);
  words.color = kDark;
  words.shadow = Color::Clear;
  return {button, PriceOf(button)};
}
