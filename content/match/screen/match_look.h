// The common look of everything drawn over a match: plates, texts and pictures. They are readable in front of
// sky and sand, even on a phone, and don't catch pointers, so that the look pad behind them keeps working.
#pragma once

#include "content/keys.h"

class GameplayTimer;

namespace MatchLook {

using namespace Pieces;

// In units of a screen of 1920 x 1080:
inline constexpr float kMargin = 24;  // distance to the edges of the screen
// The strip at the bottom has health, rounds, medikits and grenades.
inline constexpr float kStripHeight = 124;
inline constexpr float kFigure = 44;  // smallest text size for health, rounds, time and score

constexpr Color WithOpacity(Color color, float opacity) {
  color.a = opacity;
  return color;
}
inline constexpr Color kPlate = WithOpacity(Look::kInset, 0.66f);  // behind numbers
// Behind texts in team colours. Gives them a contrast of at least 4 to 1.
inline constexpr Color kNamePlate = WithOpacity(Look::kInset, 0.85f);
inline constexpr Color kOwnRow = WithOpacity(Look::kAccent, 0.5f);  // over the plate of the player's own row
inline constexpr Color kArmor{0.4f, 0.7f, 1, 1};

Image& Plate(SceneObject& parent, const std::string& name, const Place& place, Color color = kPlate);

// A ring that empties over `seconds`. It is hidden until it is started.
GameplayTimer& RingTimer(SceneObject& parent, const std::string& name, const Place& place, int seconds,
                         Color color = Look::kAccent);

}
