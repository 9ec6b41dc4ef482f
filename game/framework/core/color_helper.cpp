/*
 * Converts colours to hexadecimal text and back. Reading takes the first three pairs of characters
 * and ignores the rest; a single unreadable pair makes the whole colour white, as does a leading
 * "#".
 */
#include "game/framework/core/color_helper.h"

#include "engine/base/text.h"
#include "game/framework/console/console_message.h"

namespace {

// Allows blanks around the digits.
std::optional<int> Byte(std::string_view pair) {
  const std::string digits = Trim(pair);
  int value = 0;
  const auto [end, error] = std::from_chars(digits.data(), digits.data() + digits.size(), value, 16);
  // Parsing stops at the first character that isn't a digit, so "1g" is caught by comparing `end`.
  // The minus sign needs its own check, because from_chars accepts it.
  const bool isWhole = error == std::errc() && end == digits.data() + digits.size() && digits[0] != '-';
  return isWhole ? std::optional(value) : std::nullopt;
}

}

std::string kv_ColorHelper::ColorToHex(const Color& color) {
  return ::ColorToHex(color);
}

Color kv_ColorHelper::HexToColor(std::string_view text) {
  if (text.size() < 6) return Color::White;
  const auto red = Byte(text.substr(0, 2)), green = Byte(text.substr(2, 2)), blue = Byte(text.substr(4, 2));
  if (!red || !green || !blue) return Color::White;
  // For example, "ff8000" gives 1, about 0.502 and 0.
  return {static_cast<float>(*red) / 255, static_cast<float>(*green) / 255, static_cast<float>(*blue) / 255,
          1};
}
