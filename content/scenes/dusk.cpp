#include "content/scenes/dusk.h"

#include "content/covering.h"
#include "content/pieces.h"
#include "engine/base/random.h"
#include "engine/storage/picture.h"

namespace {

constexpr int kPictureWidth = 1680, kPictureHeight = 720;  // for the widest screens; others see its middle
constexpr Color kNight{0.03f, 0.045f, 0.085f};             // its upper edge

// Heights and widths are shares of the picture; heights count from below.
struct Ridge {
  Color color;
  float lowest, highest;   // of its towers
  float thinnest, widest;  // likewise
  float merlon;            // the width of a tooth on a tower
  std::uint64_t seed;
};

constexpr Color kHigh{0.115f, 0.13f, 0.22f}, kLow{0.56f, 0.25f, 0.17f}, kHorizon{0.96f, 0.55f, 0.25f};
constexpr float kHighAt = 0.72f, kLowAt = 0.36f, kHorizonAt = 0.2f;
constexpr Color kSun{1, 0.83f, 0.56f};
constexpr Vec2 kSunAt{0.655f, 0.47f};
constexpr float kSunRadius = 0.085f, kSunGlow = 0.45f;  // shares of the height
constexpr float kToothHeight = 1.6f;                    // in merlons
constexpr Color kHaze{0.9f, 0.48f, 0.24f};

const std::array kRidges{
    Ridge{{0.33f, 0.18f, 0.18f}, 0.24f, 0.5f, 0.015f, 0.035f, 0.0045f, 11},
    Ridge{{0.16f, 0.1f, 0.13f}, 0.21f, 0.44f, 0.027f, 0.055f, 0.0076f, 23},
    Ridge{{0.055f, 0.055f, 0.08f}, 0.17f, 0.33f, 0.045f, 0.09f, 0.013f, 40},
};

Color SkyAt(float height) {
  if (height > kHighAt) return Lerp(kHigh, kNight, InverseLerp(kHighAt, 1, height));
  if (height > kLowAt) return Lerp(kLow, kHigh, InverseLerp(kLowAt, kHighAt, height));
  return Lerp(kHorizon, kLow, InverseLerp(kHorizonAt, kLowAt, height));
}

Color WithSun(const Color& sky, Vec2 fromSun) {
  const float away = glm::length(fromSun);
  const float glow = std::max(0.0f, 1 - away / kSunGlow);
  const Color lit = Lerp(sky, kSun, glow * glow * 0.5f);
  return Lerp(kSun, lit, InverseLerp(kSunRadius - 0.002f, kSunRadius + 0.002f, away));
}

// How high the ridge stands in each column: towers and walls in turn, each with a crown of teeth that begins
// and ends with one.
std::vector<float> Outline(const Ridge& ridge, int width) {
  Random dice(ridge.seed);
  std::vector<float> heights(static_cast<std::size_t>(width));
  bool isTower = false;
  for (std::size_t from = 0; from < heights.size(); isTower = !isTower) {
    const float middle = (ridge.lowest + ridge.highest) / 2;
    const float top = isTower ? dice.Between(middle, ridge.highest) : ridge.lowest;
    const int teeth = 1 + static_cast<int>(dice.Between(ridge.thinnest, ridge.widest) / ridge.merlon / 2);
    const auto tooth = static_cast<std::size_t>(std::max(1.0f, ridge.merlon * static_cast<float>(width)));
    const std::size_t end = std::min(heights.size(), from + tooth * static_cast<std::size_t>(2 * teeth - 1));
    for (std::size_t column = from; column < end; ++column) {
      const bool isGap = (column - from) / tooth % 2 == 1;
      heights[column] = top - (isGap ? ridge.merlon * kToothHeight : 0);
    }
    from = end;
  }
  return heights;
}

std::uint8_t ToByte(float part) {
  return static_cast<std::uint8_t>(std::lround(Clamp01(part) * 255));
}

std::vector<std::uint8_t> PaintDusk() {
  constexpr int width = kPictureWidth, height = kPictureHeight;
  std::vector<std::uint8_t> pixels;
  pixels.reserve(4 * width * height);
  std::array<std::vector<float>, kRidges.size()> outlines;
  std::transform(kRidges.begin(), kRidges.end(), outlines.begin(),
                 [](const Ridge& ridge) { return Outline(ridge, width); });
  constexpr float aspect = static_cast<float>(width) / static_cast<float>(height);

  for (int row = 0; row < height; ++row) {
    const float up = 1 - (static_cast<float>(row) + 0.5f) / static_cast<float>(height);
    const Color sky = SkyAt(up);
    for (int column = 0; column < width; ++column) {
      const float across = (static_cast<float>(column) + 0.5f) / static_cast<float>(width);
      Color color = WithSun(sky, {(across - kSunAt.x) * aspect, up - kSunAt.y});
      for (std::size_t i = 0; i < kRidges.size(); ++i) {
        const float top = outlines[i][column];
        // The haze of the evening lies between the ridges.
        if (up < top) color = Lerp(kRidges[i].color, kHaze, (top - up) * (i + 1 < kRidges.size() ? 0.7f : 0));
      }
      for (const float part : {color.r, color.g, color.b, 1.0f}) pixels.push_back(ToByte(part));
    }
  }
  return pixels;
}

// Painted once for all who show it at the same time.
std::shared_ptr<Sprite> Dusk() {
  static std::weak_ptr<Sprite> shown;
  auto picture = shown.lock();
  if (!picture) {
    picture = std::make_shared<Sprite>(std::make_shared<Texture>(kPictureWidth, kPictureHeight, PaintDusk));
    shown = picture;
  }
  return picture;
}

}

void AddDusk(SceneObject& screen) {
  Image& picture = Pieces::Panel(screen, "Picture", {Anchor::Bottom, {}, {}}, Color::White);
  picture.sprite = Dusk();
  picture.With<Covering>().shape = {kPictureWidth, kPictureHeight};
}
