/*
 * Remembers where glyphs are in the atlas, by face, glyph, size, slant and step. Find() asks
 * Draw() for those it doesn't know yet. The places hold for one atlas version only, so a new
 * version empties the list.
 */
#include "engine/window/text/glyphs.h"

const GlyphPicture* Glyphs::Find(const FontGlyph& glyph, float pixels, bool slanted, int step) {
  if (std::exchange(version_, atlas_.Version()) != atlas_.Version()) known_.clear();
  const auto size = static_cast<std::uint64_t>(std::lround(std::min(pixels, kLargest) * kSteps));
  const std::uint64_t key = static_cast<std::uint64_t>(glyph.face->Number()) << 48 |
                            std::uint64_t{glyph.glyph} << 24 | size << 8 | (slanted ? 16u : 0u) |
                            static_cast<unsigned>(step);
  if (const auto known = known_.find(key); known != known_.end()) return &known->second;
  const auto drawn = Draw(glyph, static_cast<float>(size) / kSteps, slanted, step);
  return drawn ? &known_.emplace(key, *drawn).first->second : nullptr;
}

std::optional<GlyphPicture> Glyphs::Draw(const FontGlyph& glyph, float pixels, bool slanted, int step) {
  const FontFace::Picture picture =
      glyph.face->Draw(glyph.glyph, pixels, slanted, static_cast<float>(step) / kSteps);
  // A glyph without pixels, such as a space, is remembered as an empty picture. A full atlas gives
  // nothing, so a later Find() tries again.
  if (picture.cover.empty()) return GlyphPicture();
  const auto place = atlas_.Reserve(picture.width, picture.height);
  if (!place) return {};
  pixels_.clear();
  // White multiplied by its opacity: 0x80 becomes 0x80808080.
  for (const std::uint8_t cover : picture.cover) pixels_.push_back(cover * 0x01010101u);
  atlas_.Fill(*place, pixels_.data());
  return GlyphPicture{*place, picture.left, picture.top};
}
