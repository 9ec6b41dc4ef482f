// Arabic and Hebrew are read from right to left, but lines are drawn from left to right.
#pragma once

struct PlacedLetter {
  std::size_t index = 0;  // in the line, in reading order
  char32_t letter = 0;    // brackets are mirrored
};

bool IsRightToLeft(char32_t letter);
bool BeginsAtRight(std::string_view text);  // true if it contains any right-to-left letter

// Returns the letters of a line from left to right. The line must belong to a right-to-left text. Numbers and
// words in other alphabets keep their own order.
std::vector<PlacedLetter> InVisualOrder(std::u32string_view line);
