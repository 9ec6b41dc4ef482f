// The font files, read with FreeType: which one has a character, and how wide it is.
#pragma once

#include "engine/picture/text_mesh.h"

struct FT_FaceRec_;

class FontFace {
 public:
  FontFace(const std::string& file, int place);  // several faces may lie in one file
  ~FontFace();
  FontFace(const FontFace&) = delete;
  FontFace& operator=(const FontFace&) = delete;

  std::uint32_t GlyphOf(char32_t character) const;  // 0: it lacks the character
  float Advance(std::uint32_t glyph) const;         // as a share of the text's size
  float Kerning(std::uint32_t left, std::uint32_t right) const;

  // What a glyph covers at this size, row by row from the top; each byte is a share of a pixel.
  struct Picture {
    int width = 0, height = 0;
    int left = 0, top = 0;  // of its upper left corner from the pen, upwards
    std::vector<std::uint8_t> cover;
  };
  Picture Draw(std::uint32_t glyph, float pixels, bool slanted, float shift) const;

  int Number() const { return number_; }  // counts the faces

 private:
  FT_FaceRec_* face_ = nullptr;  // none: the file can't be read
  int number_;
};

struct FontGlyph {
  const FontFace* face = nullptr;
  std::uint32_t glyph = 0;
};

// From the text's own font if there is one, else from the first of the standard fonts that has the character.
FontGlyph FindGlyph(const Font* font, bool bold, char32_t character);
