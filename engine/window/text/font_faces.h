// Font files, read with FreeType. Finds the font that has a character, and the character's width.
#pragma once

#include "engine/picture/text_mesh.h"

struct FT_FaceRec_;

class FontFace {
 public:
  // `index`: which face of the file, because there can be several.
  FontFace(const std::string& file, int index);
  ~FontFace();
  FontFace(const FontFace&) = delete;
  FontFace& operator=(const FontFace&) = delete;

  std::uint32_t GlyphOf(char32_t character) const;  // 0 if there is none
  float Advance(std::uint32_t glyph) const;         // relative to the text's size
  float Kerning(std::uint32_t left, std::uint32_t right) const;

  // The pixels that a glyph covers at this size, in rows from the top. Each byte is the covered share of a
  // pixel.
  struct Picture {
    int width = 0, height = 0;
    int left = 0, top = 0;  // from the pen to the upper left corner; `top` points upwards
    std::vector<std::uint8_t> cover;
  };
  Picture Draw(std::uint32_t glyph, float pixels, bool slanted, float shift) const;

  int Number() const { return number_; }  // unique for each face

 private:
  FT_FaceRec_* face_ = nullptr;  // null: the file can't be read
  int number_;
};

struct FontGlyph {
  const FontFace* face = nullptr;
  std::uint32_t glyph = 0;
};

// Uses the text's own font if it has the character, else the first standard font that has it.
FontGlyph FindGlyph(const Font* font, bool bold, char32_t character);
