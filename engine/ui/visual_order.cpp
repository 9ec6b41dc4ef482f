#include "engine/ui/visual_order.h"

#include "engine/base/text.h"

namespace {

bool IsBetween(char32_t c, char32_t first, char32_t last) {
  return c >= first && c <= last;
}

bool IsLeftToRight(char32_t c) {
  if (c < 0xC0) return IsBetween(c, U'0', U'9') || IsBetween(c, U'A', U'Z') || IsBetween(c, U'a', U'z');
  const bool isSign = IsBetween(c, 0x2000, 0x2BFF) || IsBetween(c, 0x3000, 0x303F);
  return !isSign && !IsRightToLeft(c);
}

// Returns the end of the left-to-right part that starts here. It includes signs and spaces between such
// letters, as in "3.5 GB".
std::size_t EndOfPiece(std::u32string_view line, std::size_t start) {
  std::size_t end = start + 1;
  if (!IsLeftToRight(line[start])) return end;
  for (std::size_t next = end; next < line.size() && !IsRightToLeft(line[next]); ++next) {
    if (IsLeftToRight(line[next])) end = next + 1;
  }
  return end;
}

char32_t Mirrored(char32_t c) {
  constexpr std::u32string_view kPairs = U"()[]\u00AB\u00BB<>{}";
  const auto index = kPairs.find(c);
  return index == kPairs.npos ? c : kPairs[index ^ 1];
}

}

bool IsRightToLeft(char32_t c) {
  if (IsBetween(c, 0x0660, 0x0669) || IsBetween(c, 0x06F0, 0x06F9)) return false;  // digits
  return IsBetween(c, 0x0590, 0x08FF) || IsBetween(c, 0xFB1D, 0xFDFF) || IsBetween(c, 0xFE70, 0xFEFF);
}

bool BeginsAtRight(std::string_view text) {
  return std::ranges::any_of(ToCodePoints(text), IsRightToLeft);
}

std::vector<PlacedLetter> InVisualOrder(std::u32string_view line) {
  std::vector<PlacedLetter> order;
  order.reserve(line.size());
  // The whole line is reversed at the end. Reverse left-to-right parts here as well, so that they keep their
  // order.
  for (std::size_t start = 0; start < line.size();) {
    const std::size_t end = EndOfPiece(line, start);
    const bool single = end == start + 1;
    for (std::size_t i = end; i-- > start;) order.push_back({i, single ? Mirrored(line[i]) : line[i]});
    start = end;
  }
  std::reverse(order.begin(), order.end());
  return order;
}
