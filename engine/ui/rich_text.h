// Texts with marks: <color=orange>, <color=#FF8800>, <size=20>, <b> and <i>, each with its end mark. All else
// is shown as written.
#pragma once

#include "engine/base/math.h"

struct TextRun {
  std::string text;
  Color color;
  float size = 0;
  bool bold = false, italic = false;
};

std::vector<TextRun> ReadRichText(std::string_view text, Color color, float size);

// Makes the marks in a stranger's text harmless: it is shown as he wrote it.
std::string Literal(std::string_view text);
