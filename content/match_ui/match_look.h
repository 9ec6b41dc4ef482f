// The shared look of all that lies over a match: plates, texts and pictures that can be read over sky and
// sand, on a phone too, and that leave the pointer to the look pad behind them.
//
// Only what is pressed catches pointers, and what a finger presses is at least kFinger wide and high.
// Children are found again by name, so what is made in a loop needs names of its own.
#pragma once

#include "content/pieces.h"

class GameplayTimer;
class RarityView;

namespace MatchLook {

// Units of a screen of 1920 x 1080.
inline constexpr float kMargin = 24;      // from the edges of the screen
inline constexpr float kSmallest = 30;    // texts: 1.9 mm on a phone
inline constexpr float kColumnHead = 24;  // the one exception: headings of a table's columns
inline constexpr float kFigure = 44;      // health, rounds, time and score, at least
inline constexpr float kFinger = 110;

constexpr Color WithOpacity(Color color, float opacity) {
  color.a = opacity;
  return color;
}
inline constexpr Color kPlate = WithOpacity(Look::kInset, 0.66f);      // below figures
inline constexpr Color kNamePlate = WithOpacity(Look::kInset, 0.85f);  // below the teams' colours: 4 to 1
inline constexpr Color kOwnRow = WithOpacity(Look::kAccent, 0.5f);     // over the plate of one's own row
inline constexpr Color kArmor{0.4f, 0.7f, 1, 1};

Image& Plate(SceneObject& parent, const std::string& name, const Place& place, Color color = kPlate);

// With a shadow. Smaller sizes become kSmallest.
Text& Caption(SceneObject& parent, const std::string& name, const Place& place, std::string text,
              float size = kSmallest, Anchor alignment = Anchor::Center);
// For what other players have chosen: marks in it are shown as they were written.
Text& PlayerName(SceneObject& parent, const std::string& name, const Place& place, float size = kSmallest,
                 Anchor alignment = Anchor::Left);
// In the player's language.
Text& Localized(SceneObject& parent, const std::string& name, const Place& place, const std::string& key,
                float size = kSmallest, Anchor alignment = Anchor::Center);

// A button with a text of the player's language. With a control's name, it presses that one, too.
Button& PlainButton(SceneObject& parent, const std::string& name, const Place& place, const std::string& key,
                    Color color = Look::kButton, const std::string& control = {});

// One of "Textures/GUI/": "Sprites/heart", "Images_Items/image_grenade".
Image& Picture(SceneObject& parent, const std::string& name, const Place& place, const std::string& path,
               Color tint = Color::White);
// A groove with a bar that fills it from the left; the bar is returned.
Image& Bar(SceneObject& parent, const std::string& name, const Place& place, Color color = Look::kText);
// A stripe in the colour of a thing's rarity, common to epic.
RarityView& Rarity(SceneObject& parent, const std::string& name, const Place& place);

// A ring that drains, hidden until it is needed.
GameplayTimer& RingTimer(SceneObject& parent, const std::string& name, const Place& place, int seconds,
                         Color color = Look::kAccent);

}
