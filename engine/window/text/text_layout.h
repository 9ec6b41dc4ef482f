// Calculates the positions of letters in a text. It doesn't need a window, and is also used to measure texts.
#pragma once

#include "engine/ui/text.h"
#include "engine/window/text/font_faces.h"

struct LaidGlyph {
  FontGlyph glyph;
  float size = 0;
  bool slanted = false;
  Color color;
  Vec2 pen{0};  // in units from the upper left corner of the text's area; y points down
};

struct LaidText {
  std::vector<LaidGlyph> glyphs;
  Vec2 size{0};
  Vec2 end{0};        // the pen after the last letter
  float endSize = 0;  // the size of the text there
};

// Everything that affects the layout of a text.
struct TextLook {
  std::string_view text;
  const Font* font = nullptr;
  float size = 32;
  Color color;
  Anchor alignment = Anchor::Center;
  bool rich = true, wraps = false;
  // Makes a text smaller if it is too large for its area: down to half its size, or as far as necessary if it
  // has no markup.
  bool shrinks = true;
  Vec2 area{0};
  bool operator==(const TextLook&) const = default;
};

LaidText LayOut(const TextLook& look);
Vec2 MeasureText(const Text& text, float widest);  // for Text::SetMeasure
