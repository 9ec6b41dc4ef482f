/*
 * Paints a level from above, keeping for each pixel the highest top found so far, so the order of
 * blocks matters only where tops are equally high. SolidArea first sets the limits of the picture,
 * and MapPainter derives its scale from them. For each block, the painter visits the pixels under
 * its bounds and asks Box for the exact height there. That height decides both whether the block
 * is seen and, unless it is water or glass, its colour.
 */
#include "engine/level/map_picture.h"

#include "engine/picture/material.h"

namespace {

constexpr float kPixels = 8;       // per metre; fewer if the level is very large
constexpr float kThinnest = 0.3f;  // metres; thinner blocks, such as panes and fences, are drawn this wide
constexpr Color kDeep{0.05f, 0.07f, 0.1f}, kHigh{0.72f, 0.78f, 0.86f};
// Height in metres at which a block is halfway to the lightest colour; the main ground is at 0.
constexpr float kHalfLighter = 3;
constexpr float kGround = 0.3f;  // how light the main ground is, from 0 to 1

Color ColorAt(float height) {
  // The share stays between -1 and 1 at any height. At 3 m it is 0.5, which gives a lightness of
  // 0.3 + 0.5 * 0.7 = 0.65; at -3 m it is -0.5, which gives 0.15.
  const float share = height / (std::abs(height) + kHalfLighter);
  return Lerp(kDeep, kHigh, kGround + share * (share > 0 ? 1 - kGround : kGround));
}

// Finds where vertical lines hit a block.
class Box {
 public:
  explicit Box(const LevelBlock& block)
      : centre_(block.at),
        half_(glm::max(block.size, Vec3(kThinnest, 0, kThinnest)) / 2.0f),
        turn_(glm::mat3_cast(Euler(block.turn))),
        toLocal_(glm::transpose(turn_)) {}

  Rect Ground() const {
    Vec3 reach{0};
    // Adds up how far each turned axis reaches: a block of 4 by 2 m with a quarter turn covers 2
    // by 4 m.
    for (int axis = 0; axis < 3; ++axis) reach += glm::abs(turn_[axis]) * half_[axis];
    return {centre_.x - reach.x, centre_.z - reach.z, 2 * reach.x, 2 * reach.z};
  }

  // The height of its top at this place, or minus infinity if the line misses it.
  float TopAt(float x, float z) const {
    // Works in the block's own axes, where the vertical line is `from` + `up` * t and t is the
    // height above the centre. Each axis narrows the range of t that lies between its two faces.
    const Vec3 from = toLocal_ * Vec3(x - centre_.x, 0, z - centre_.z), up = toLocal_[1];
    float lowest = -kInfinity, highest = kInfinity;
    for (int axis = 0; axis < 3; ++axis) {
      // The line runs parallel to these faces, so it is between them everywhere or nowhere.
      // Dividing by `up` here could give infinities.
      if (std::abs(up[axis]) < 1e-5f) {
        if (std::abs(from[axis]) > half_[axis]) return -kInfinity;
        continue;
      }
      const float one = (-half_[axis] - from[axis]) / up[axis], other = (half_[axis] - from[axis]) / up[axis];
      lowest = std::max(lowest, std::min(one, other));
      highest = std::min(highest, std::max(one, other));
    }
    // Equality counts as a hit, so that a block without any height is still drawn.
    return lowest <= highest ? centre_.y + highest : -kInfinity;
  }

 private:
  Vec3 centre_, half_;
  glm::mat3 turn_, toLocal_;
};

Rect Join(const Rect& one, const Rect& other) {
  const Vec2 low = glm::min(one.Min(), other.Min()), high = glm::max(one.Max(), other.Max());
  return {low.x, low.y, high.x - low.x, high.y - low.y};
}

Rect SolidArea(const Level& level) {
  // Starts without a value, because joining with an empty rectangle would stretch the area to the
  // origin.
  std::optional<Rect> area;
  for (const LevelBlock& block : level.blocks) {
    if (!block.visible || block.castsOnly) continue;
    const Rect ground = Box(block).Ground();
    area = area ? Join(*area, ground) : ground;
  }
  return area.value_or(Rect());
}

std::optional<Color> OwnColor(const LevelBlock& block) {
  const auto material = Resources::Load<Material>(block.material);
  if (!material || (material->shader != "Water" && material->shader != "Glass")) return std::nullopt;
  return material->GetColor("_Color");
}

class MapPainter {
 public:
  explicit MapPainter(const Rect& area)
      : area_(area),
        scale_(std::min(kPixels, Texture::kLargestSide / std::max(area.width, area.height))),
        width_(std::max(1, static_cast<int>(area.width * scale_))),
        height_(std::max(1, static_cast<int>(area.height * scale_))),
        texture_(std::make_shared<Texture>(width_, height_)),
        tops_(static_cast<std::size_t>(width_) * static_cast<std::size_t>(height_), -kInfinity) {}

  void Add(const LevelBlock& block) {
    const Box box(block);
    const auto color = OwnColor(block);
    // Blocks with castsOnly are painted but didn't count towards the area, so they may extend
    // beyond it.
    const Rect part = box.Ground().Intersection(area_);
    const int left = Pixel(part.x - area_.x, width_), right = Pixel(part.Max().x - area_.x, width_);
    const int low = Pixel(part.y - area_.y, height_), high = Pixel(part.Max().y - area_.y, height_);
    for (int row = low; row <= high; ++row) {
      for (int column = left; column <= right; ++column) {
        const float top = box.TopAt(area_.x + Metres(column), area_.y + Metres(row));
        const std::size_t index = Index(column, row);
        // Also skips misses, since minus infinity is never above the stored height.
        if (top <= tops_[index]) continue;
        tops_[index] = top;
        Put(index, color ? *color : ColorAt(top));
      }
    }
  }
  std::shared_ptr<Texture> Result() const { return texture_; }

 private:
  int Pixel(float metres, int count) const {
    // The far edge of the area falls just outside: 10 m at 8 pixels per metre is 80, but the last
    // pixel is 79.
    return std::clamp(static_cast<int>(metres * scale_), 0, count - 1);
  }
  // Measures at the middle of the pixel.
  float Metres(int pixel) const { return (static_cast<float>(pixel) + 0.5f) / scale_; }
  std::size_t Index(int column, int row) const {
    // Rows are stored from the highest z down.
    return static_cast<std::size_t>(height_ - 1 - row) * static_cast<std::size_t>(width_) +
           static_cast<std::size_t>(column);
  }
  void Put(std::size_t index, const Color& color) {
    const auto byte = [](float part) { return static_cast<std::uint8_t>(Clamp01(part) * 255 + 0.5f); };
    // Four bytes per pixel. The alpha is always full, so water and glass hide what is below them.
    std::uint8_t* const pixel = &texture_->Pixels()[index * 4];
    pixel[0] = byte(color.r), pixel[1] = byte(color.g), pixel[2] = byte(color.b), pixel[3] = 255;
  }

  // The constructor needs this order of fields: the scale comes from the area, the size from the
  // scale, and the buffers from the size.
  Rect area_;
  float scale_;  // pixels per metre
  int width_, height_;
  std::shared_ptr<Texture> texture_;
  std::vector<float> tops_;  // for each pixel: the height in metres of what it shows
};

}

MapPicture PaintMap(const Level& level) {
  const Rect area = SolidArea(level);
  // Also keeps the painter from dividing by zero when it computes the scale.
  if (area.width <= 0 || area.height <= 0) return {};
  MapPainter painter(area);
  for (const LevelBlock& block : level.blocks) {
    if (block.visible) painter.Add(block);
  }
  return {painter.Result(), area};
}
