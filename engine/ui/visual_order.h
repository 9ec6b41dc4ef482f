// Arabic and Hebrew run from the right, but the screen's lines are filled from the left.
#pragma once

struct PlacedLetter {
  std::size_t place = 0;  // in the line as it is read
  char32_t letter = 0;    // brackets turn round
};

bool IsRightToLeft(char32_t letter);
bool BeginsAtRight(std::string_view text);  // one such letter is enough

// The letters of a line from left to right. The line belongs to a text that runs from the right; words in
// other letters and numbers keep their own order in it.
std::vector<PlacedLetter> InVisualOrder(std::u32string_view line);
