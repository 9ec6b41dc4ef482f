/*
 * Converts shapes and pictures from a widget's own space into quads in pixels and adds them to
 * `quads_`, which draws them later in one go. Fill and both kinds of Stretch get position, colours
 * and clip from QuadOf and then add what differs, such as corners or the part of the picture to
 * show. A framed picture becomes up to nine quads, so that its frame keeps its proportions while
 * the middle stretches.
 */
#include "engine/window/widgets/brush.h"

#include "engine/ui/canvas.h"

bool Spot::CoversScreen() const {
  const Rect pixels = space.Around(rect);
  const Vec2 screen = Screen::Size();
  return pixels.x <= 1 && pixels.y <= 1 && pixels.Max().x >= screen.x - 1 && pixels.Max().y >= screen.y - 1;
}

// `right` and `up` are whole edges in pixels, so scaled or rotated spaces need no special case.
// The spot's opacity is already multiplied in here; callers must not apply it again.
Quad Brush::QuadOf(const Spot& spot, const Rect& rect, const Color& top, const Color& bottom) {
  Quad quad;
  quad.corner = spot.space.ToScreen(rect.Min());
  quad.right = spot.space.right * rect.width;
  quad.up = spot.space.up * rect.height;
  quad.top = top.WithAlpha(top.a * spot.opacity);
  quad.bottom = bottom.WithAlpha(bottom.a * spot.opacity);
  quad.clip = {spot.clip.Min(), spot.clip.Max()};
  return quad;
}

void Brush::Fill(const Spot& spot, const Rect& rect, const Color& top, const Color& bottom,
                 const Shape& shape) {
  if (rect.width <= 0 || rect.height <= 0 || std::max(top.a, bottom.a) * spot.opacity <= 0) return;
  const float scale = glm::length(spot.space.up);
  Quad quad = QuadOf(spot, rect, top, bottom);
  // A radius can't exceed half the shorter side: 30 on a 100 by 20 area becomes 10, before scaling
  // to pixels.
  quad.radius = std::min({shape.radius, rect.width / 2, rect.height / 2}) * scale;
  quad.softness = 1 + shape.softness * scale;
  // An outline never gets thinner than a pixel, but 0 must stay 0, because it means filled.
  quad.border = shape.border > 0 ? std::max(shape.border * scale, 1.0f) : 0;
  quad.turn = shape.turn;
  quads_.Add(quad);
}

namespace {

// One axis of a picture, divided at the edges of its frame: in units of the widget, and in pixels of the
// picture.
struct Cuts {
  std::array<float, 4> units, pixels;
  int count = 4;

  Cuts(float start, float length, int first, int size, int frameLow, int frameHigh) {
    const auto low = static_cast<float>(frameLow), high = static_cast<float>(frameHigh);
    const auto from = static_cast<float>(first), to = static_cast<float>(first + size);
    if (frameLow + frameHigh == 0) {
      units = {start, start + length}, pixels = {from, to}, count = 2;
      return;
    }
    // Shrinks a frame that is larger than the widget.
    const float share = std::min(1.0f, length / (low + high));
    // With length 30 and frames of 20 and 20, the share is 0.75 and the cuts are 0, 15, 15 and 30.
    // The empty middle is skipped in Stretch.
    units = {start, start + low * share, start + length - high * share, start + length};
    pixels = {from, from + low, to - high, to};
  }
};

}

void Brush::Stretch(const Spot& spot, const Rect& rect, const AtlasPlace& picture, const Color& tint,
                    float turn) {
  const Cuts across(rect.x, rect.width, picture.x, picture.width, picture.frameLeft, picture.frameRight);
  const Cuts down(rect.y, rect.height, picture.y, picture.height, picture.frameTop, picture.frameBottom);
  // For y 10 and height 40 this is 60, so a first row from 10 to 20 lands at 40 to 50, the upper
  // end.
  const float top = 2 * rect.y + rect.height;  // rows are counted from the top, units from the bottom
  for (int row = 0; row + 1 < down.count; ++row) {
    for (int column = 0; column + 1 < across.count; ++column) {
      const auto x = static_cast<std::size_t>(column), y = static_cast<std::size_t>(row);
      const Rect part{across.units[x], top - down.units[y + 1], across.units[x + 1] - across.units[x],
                      down.units[y + 1] - down.units[y]};
      if (part.width <= 0 || part.height <= 0) continue;
      Quad quad = QuadOf(spot, part, tint, tint);
      quad.source = Vec4(across.pixels[x], down.pixels[y + 1], across.pixels[x + 1], down.pixels[y]) /
                    static_cast<float>(Atlas::kSide);
      quad.layer = static_cast<float>(picture.layer);
      quad.turn = turn;
      // A picture without a frame has 2 * 2 cuts and is a single quad, which keeps its smooth
      // edges.
      if (down.count * across.count > 4) quad.softness = 0;  // smooth edges would be visible as seams
      quads_.Add(quad);
    }
  }
}

void Brush::Stretch(const Spot& spot, const Rect& rect, const GpuTexture& picture, bool isOpaque,
                    const Color& tint, float turn) {
  Quad quad = QuadOf(spot, rect, tint, tint);
  // The whole picture, with its rows turned over as above.
  quad.source = {0, 1, 1, 0};
  quad.layer = Quad::kOwnTexture;
  quad.hasOpaquePicture = isOpaque;
  quad.turn = turn;
  quads_.Add(quad, &picture);
}
