// Converts colours to and from six hexadecimal digits.
#pragma once

#include "engine/base/math.h"

class kv_ColorHelper {
 public:
  static std::string ColorToHex(const Color& color);  // without opacity
  static Color HexToColor(std::string_view text);  // white if invalid, because other players send such texts
};
