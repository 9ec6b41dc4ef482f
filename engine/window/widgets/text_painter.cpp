/*
 * Lays out each text once and turns its letters into quads whenever it is painted. Layouts are
 * stored by key and made again only when the look changes. BeginFrame() must come before the first
 * Paint(), because a layout that was used in frame 0 counts as new and would be made again.
 */
#include "engine/window/widgets/text_painter.h"

namespace {

constexpr int kForgottenAfter = 300;  // frames without being drawn
// The shadow's offset to the right and down, as a share of the text's size, and its limit in units.
constexpr float kShadowWay = 0.06f, kLongestShadow = 3;

bool IsUpright(const ScreenSpace& space) {
  return space.right.y == 0 && space.up.x == 0 && space.right.x > 0 && Near(space.right.x, space.up.y);
}

}

void TextPainter::BeginFrame() {
  if (++frame_ % kForgottenAfter != 0) return;
  // This runs in frames 300, 600 and so on, so a text stays for 301 to 600 frames after its last
  // use: one last drawn in frame 300 is kept at 600 and removed at 900.
  std::erase_if(known_, [&](const auto& one) { return one.second.usedIn < frame_ - kForgottenAfter; });
}

const LaidText& TextPainter::Laid(const void* key, const TextLook& look) {
  Known& known = known_[key];
  if (known.usedIn == 0 || known.look != look) {
    known.text = look.text;
    // The stored look must refer to the stored text, since the caller's text may be gone by the
    // next comparison.
    known.look = look, known.look.text = known.text;
    known.laid = LayOut(look);
  }
  known.usedIn = frame_;
  return known.laid;
}

const LaidText& TextPainter::Paint(const void* key, const TextLook& look, const Spot& spot,
                                   const Color& shadow) {
  const LaidText& laid = Laid(key, look);
  if (shadow.a > 0) PaintGlyphs(laid, spot, &shadow);
  PaintGlyphs(laid, spot, nullptr);
  return laid;
}

void TextPainter::PaintGlyphs(const LaidText& text, const Spot& spot, const Color* shadow) {
  for (const LaidGlyph& glyph : text.glyphs) {
    // A size of 20 moves the shadow by 1.2 units; from 50 on, it stays at 3.
    const float way = shadow ? std::min(glyph.size * kShadowWay, kLongestShadow) : 0;
    const Vec2 pen{spot.rect.x + glyph.pen.x + way, spot.rect.y + spot.rect.height - glyph.pen.y - way};
    const Color color = shadow ? shadow->WithAlpha(shadow->a * glyph.color.a) : glyph.color;
    PaintGlyph(glyph, spot, spot.space.ToScreen(pen), color.WithAlpha(color.a * spot.opacity));
  }
}

// Aligns upright letters with whole rows of pixels, so that they are sharp.
void TextPainter::PaintGlyph(const LaidGlyph& glyph, const Spot& spot, Vec2 pen, const Color& color) {
  const float scale = glm::length(spot.space.up), pixels = glyph.size * scale;
  if (!(pixels >= 1) || color.a <= 0) return;
  int step = 0;
  if (IsUpright(spot.space)) {
    // Rounding down keeps the step from becoming negative. If there are four steps, a pen at -0.3
    // gives -2 quarters, which is pixel -1 and step 2.
    const float quarters = std::floor(pen.x * Glyphs::kSteps), whole = std::floor(quarters / Glyphs::kSteps);
    step = static_cast<int>(quarters - whole * Glyphs::kSteps);
    pen = {whole, std::round(pen.y)};
    const bool seen = pen.x - pixels < spot.clip.Max().x && pen.x + 2 * pixels > spot.clip.x &&
                      pen.y - pixels < spot.clip.Max().y && pen.y + 2 * pixels > spot.clip.y;
    if (!seen) return;
  }
  const GlyphPicture* picture = glyphs_.Find(glyph.glyph, pixels, glyph.slanted, step);
  if (!picture || picture->place.width == 0) return;
  // Letters above kLargest are stretched: twice that size gives 2.
  const float stretch = std::max(pixels / Glyphs::kLargest, 1.0f);
  const Vec2 right = spot.space.right / scale * stretch, up = spot.space.up / scale * stretch;
  const auto width = static_cast<float>(picture->place.width),
             height = static_cast<float>(picture->place.height);
  Quad quad;
  quad.corner =
      pen + right * static_cast<float>(picture->left) + up * (static_cast<float>(picture->top) - height);
  quad.right = right * width, quad.up = up * height;
  quad.source = picture->place.Source();
  quad.layer = static_cast<float>(picture->place.layer);
  quad.top = quad.bottom = color;
  quad.clip = {spot.clip.Min(), spot.clip.Max()};
  // The glyph's picture has its own edges, so the quad must not fade or grow.
  quad.softness = 0;
  quads_.Add(quad);
}
