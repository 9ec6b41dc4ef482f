// The size of the characters for which navigation meshes are baked, in metres.
#pragma once

namespace NavFigure {

inline constexpr float kRadius = 0.4f, kHeight = 1.8f;
inline constexpr float kStep = 0.3f;    // the highest step that they can climb
inline constexpr float kSteepest = 45;  // degrees

}
