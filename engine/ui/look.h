// The colours and sizes of the game's style. Pages are built with them, and the window uses them to draw
// everything that has no picture of its own.
#pragma once

#include "engine/base/math.h"

namespace Look {

// Backgrounds, from back to front.
inline constexpr Color kGround{0.055f, 0.071f, 0.102f, 1};  // behind everything
inline constexpr Color kPanel{0.102f, 0.129f, 0.176f, 1};
inline constexpr Color kCard{0.149f, 0.188f, 0.251f, 1};   // on a panel
inline constexpr Color kInset{0.039f, 0.051f, 0.075f, 1};  // text fields, and bars that are filled
inline constexpr Color kVeil{0.02f, 0.03f, 0.05f, 0.72f};  // over the page behind a popup

// Controls.
inline constexpr Color kButton{0.216f, 0.278f, 0.373f, 1};
// The most important control, and whatever is selected.
inline constexpr Color kAccent{0.906f, 0.365f, 0.122f, 1};
inline constexpr Color kHandle{0.93f, 0.95f, 0.98f, 1};

inline constexpr Color kText{0.945f, 0.957f, 0.976f, 1};
inline constexpr Color kFaintText{0.604f, 0.667f, 0.757f, 1};
inline constexpr Color kGood{0.286f, 0.733f, 0.424f, 1};
inline constexpr Color kBad{0.886f, 0.263f, 0.267f, 1};
inline constexpr Color kGold{1, 0.776f, 0.282f, 1};

// In the units of a canvas whose reference is 1920 x 1080.
inline constexpr float kTitle = 56, kHeading = 40, kBody = 30, kSmall = 24;  // sizes of texts
inline constexpr float kGap = 24;                                            // between neighbours
inline constexpr float kCorner = 10;                                         // the radius of corners

}
