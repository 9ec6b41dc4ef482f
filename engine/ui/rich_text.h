// Texts with markup: <color=orange>, <color=#FF8800>, <size=20>, <b> and <i>, each with a closing tag.
// Everything else is shown as written.
#pragma once

#include "engine/base/math.h"

struct TextRun {
  std::string text;
  Color color;
  float size = 0;
  bool bold = false, italic = false;
};

std::vector<TextRun> ReadRichText(std::string_view text, Color color, float size);

// Disables the markup in a text from another player, so that it is shown as written.
std::string Literal(std::string_view text);
