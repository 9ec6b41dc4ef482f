// Glyphs in the atlas, each drawn once for the size in which it is seen.
#pragma once

#include "engine/window/atlas.h"
#include "engine/window/font_faces.h"

struct GlyphPicture {
  AtlasPlace place;       // of no width: a blank
  int left = 0, top = 0;  // of its upper left corner from the pen, in pixels upwards
};

class Glyphs {
 public:
  static constexpr int kSteps = 4;        // sizes and places are kept apart by quarters of a pixel
  static constexpr float kLargest = 400;  // pixels; larger letters must be stretched

  explicit Glyphs(Atlas& atlas) : atlas_(atlas) {}
  // None while the atlas is full. The step says how far right of a whole pixel the pen stands.
  const GlyphPicture* Find(const FontGlyph& glyph, float pixels, bool slanted, int step);

 private:
  std::optional<GlyphPicture> Draw(const FontGlyph& glyph, float pixels, bool slanted, int step);

  Atlas& atlas_;
  int version_ = 0;  // of the atlas that holds them
  std::unordered_map<std::uint64_t, GlyphPicture> known_;
  std::vector<std::uint32_t> pixels_;
};
