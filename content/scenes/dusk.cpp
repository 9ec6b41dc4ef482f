#include "content/scenes/dusk.h"

#include "content/covering.h"
#include "content/pieces.h"
#include "engine/base/random.h"
#include "engine/storage/picture.h"

namespace {

// Wide enough for the widest screens; others show the middle part.
constexpr int kPictureWidth = 1680, kPictureHeight = 720;
constexpr Color kNight{0.03f, 0.045f, 0.085f};  // colour of the sky at the top

// One of the rows of towers. Heights and widths are relative to the picture's size. Heights are measured from
// the bottom.
struct Ridge {
  Color color;
  float lowest, highest;   // height of the towers
  float thinnest, widest;  // width of the towers
  float merlon;            // width of a merlon, the "tooth" at the top of a wall
  std::uint64_t seed;
};

constexpr Color kHigh{0.115f, 0.13f, 0.22f}, kLow{0.56f, 0.25f, 0.17f}, kHorizon{0.96f, 0.55f, 0.25f};
constexpr float kHighAt = 0.72f, kLowAt = 0.36f, kHorizonAt = 0.2f;
constexpr Color kSun{1, 0.83f, 0.56f};
constexpr Vec2 kSunAt{0.655f, 0.47f};
constexpr float kSunRadius = 0.085f, kSunGlow = 0.45f;  // relative to the picture's height
constexpr float kToothHeight = 1.6f;                    // relative to a merlon's width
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

// Returns the height of the skyline for each column of pixels. Towers and walls alternate, each with merlons
// from end to end.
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
        // Haze between the rows of towers makes the lower part of each brighter.
        if (up < top) color = Lerp(kRidges[i].color, kHaze, (top - up) * (i + 1 < kRidges.size() ? 0.7f : 0));
      }
      for (const float part : {color.r, color.g, color.b, 1.0f}) pixels.push_back(ToByte(part));
    }
  }
  return pixels;
}

// Returns the picture. It is painted only once for all objects that show it at the same time.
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
