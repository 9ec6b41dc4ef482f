// Pictures of glyphs in the atlas. Each glyph is drawn once for each size in which it appears.
#pragma once

#include "engine/window/text/atlas.h"
#include "engine/window/text/font_faces.h"

struct GlyphPicture {
  AtlasPlace place;       // width 0: a space
  int left = 0, top = 0;  // from the pen to the upper left corner, in pixels; `top` points upwards
};

class Glyphs {
 public:
  // For each quarter of a pixel in size and position, there is a separate picture.
  static constexpr int kSteps = 4;
  static constexpr float kLargest = 400;  // pixels; larger letters are stretched

  explicit Glyphs(Atlas& atlas) : atlas_(atlas) {}
  // Null while the atlas is full. `step` is the distance of the pen from a whole pixel, in quarters of a
  // pixel.
  const GlyphPicture* Find(const FontGlyph& glyph, float pixels, bool slanted, int step);

 private:
  std::optional<GlyphPicture> Draw(const FontGlyph& glyph, float pixels, bool slanted, int step);

  Atlas& atlas_;
  int version_ = 0;  // version of the atlas that contains them
  std::unordered_map<std::uint64_t, GlyphPicture> known_;
  std::vector<std::uint32_t> pixels_;
};
