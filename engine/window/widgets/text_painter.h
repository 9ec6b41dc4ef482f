// Draws texts. Stores the positions of their letters for as long as nothing about them changes.
#pragma once

#include "engine/window/text/glyphs.h"
#include "engine/window/text/text_layout.h"
#include "engine/window/widgets/brush.h"

class TextPainter {
 public:
  TextPainter(Atlas& atlas, Quads& quads) : glyphs_(atlas), quads_(quads) {}

  // `key` distinguishes the texts that are drawn in the same frame.
  const LaidText& Paint(const void* key, const TextLook& look, const Spot& spot, const Color& shadow);
  void BeginFrame();

 private:
  struct Known {
    std::string text;  // `look` refers to this copy
    TextLook look;
    LaidText laid;
    int usedIn = 0;
  };
  const LaidText& Laid(const void* key, const TextLook& look);
  void PaintGlyphs(const LaidText& text, const Spot& spot, const Color* shadow);
  void PaintGlyph(const LaidGlyph& glyph, const Spot& spot, Vec2 pen, const Color& color);

  Glyphs glyphs_;
  Quads& quads_;
  int frame_ = 0;
  std::unordered_map<const void*, Known> known_;
};
