// The shared look of all that lies over a match: plates, texts and pictures that can be read over sky and
// sand, on a phone too, and that leave the pointer to the look pad behind them.
#pragma once

#include "content/keys.h"

class GameplayTimer;

namespace MatchLook {

using namespace Pieces;

// Units of a screen of 1920 x 1080.
inline constexpr float kMargin = 24;        // from the edges of the screen
inline constexpr float kStripHeight = 124;  // of the gauges at its lower edge
inline constexpr float kFigure = 44;        // health, rounds, time and score, at least

constexpr Color WithOpacity(Color color, float opacity) {
  color.a = opacity;
  return color;
}
inline constexpr Color kPlate = WithOpacity(Look::kInset, 0.66f);      // below figures
inline constexpr Color kNamePlate = WithOpacity(Look::kInset, 0.85f);  // below the teams' colours: 4 to 1
inline constexpr Color kOwnRow = WithOpacity(Look::kAccent, 0.5f);     // over the plate of one's own row
inline constexpr Color kArmor{0.4f, 0.7f, 1, 1};

Image& Plate(SceneObject& parent, const std::string& name, const Place& place, Color color = kPlate);

// A ring that drains, hidden until it is needed.
GameplayTimer& RingTimer(SceneObject& parent, const std::string& name, const Place& place, int seconds,
                         Color color = Look::kAccent);

}
