// Where the letters of a text stand. It needs no window, so the texts' true measure comes from here, too.
#pragma once

#include "engine/ui/text.h"
#include "engine/window/font_faces.h"

struct LaidGlyph {
  FontGlyph glyph;
  float size = 0;
  bool slanted = false;
  Color color;
  Vec2 pen{0};  // in units, from the upper left corner of the text's area, y downwards
};

struct LaidText {
  std::vector<LaidGlyph> glyphs;
  Vec2 size{0};
  Vec2 end{0};        // the pen behind the last letter
  float endSize = 0;  // of the text there
};

// What a text's layout follows from.
struct TextLook {
  std::string_view text;
  const Font* font = nullptr;
  float size = 32;
  Color color;
  Anchor alignment = Anchor::Center;
  bool rich = true, wraps = false;
  // A text that is too large for its area becomes smaller: down to half, one without marks as far as it must.
  bool shrinks = true;
  Vec2 area{0};
  bool operator==(const TextLook&) const = default;
};

LaidText LayOut(const TextLook& look);
Vec2 MeasureText(const Text& text, float widest);  // for Text::SetMeasure
