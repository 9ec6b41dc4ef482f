// Colours as six hexadecimal digits.
#pragma once

#include "engine/base/math.h"

class kv_ColorHelper {
 public:
  static std::string ColorToHex(const Color& color);  // without opacity
  static Color HexToColor(std::string_view text);     // white for what is no colour: other players send these
};
