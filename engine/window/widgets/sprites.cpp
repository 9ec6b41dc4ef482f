#include "engine/window/widgets/sprites.h"

#include "engine/base/clock.h"
#include "engine/picture/screen.h"
#include "engine/time/time.h"
#include "engine/window/widgets/named_pictures.h"

namespace {

constexpr int kLargestInAtlas = 512;  // pixels on each side
constexpr int kPaintedEachFrame = 2;  // a frame draws this many pictures, no matter how long that takes,
constexpr float kPaintingShare = 1.0f / 3;  // and more until this share of the last frame's time is over,
constexpr float kHiddenPainting = 0.05f;    // or this many seconds if the frame won't be shown
constexpr int kTidyEach = 120;              // frames between two clean-ups

// Returns the pixels with their colours multiplied by the opacity. Takes a copy of the texture, so that the
// original doesn't load its pixels: nobody needs them once they are on the graphics card.
std::vector<std::uint8_t> Multiplied(Texture texture) {
  std::vector<std::uint8_t> pixels = std::move(texture.Pixels());
  for (std::size_t i = 0; i + 3 < pixels.size(); i += 4) {
    for (std::size_t part = i; part < i + 3; ++part) {
      pixels[part] = static_cast<std::uint8_t>(pixels[part] * pixels[i + 3] / 255);
    }
  }
  return pixels;
}

bool IsOpaque(const std::vector<std::uint8_t>& pixels) {
  for (std::size_t i = 3; i < pixels.size(); i += 4) {
    if (pixels[i] < 255) return false;
  }
  return true;
}

}

Sprites::Picture Sprites::Find(const Sprite& sprite) {
  if (!sprite.texture) {
    const auto known = named_.find(sprite.Path());
    if (known != named_.end()) return {known->second};
    const float time = IsPictureKept() ? kHiddenPainting : Time::RealFrameTime() * kPaintingShare;
    if (painted_ >= kPaintedEachFrame && paintingTime_ >= time) {
      lacksSome_ = true;
      return {{}, nullptr, false, true};
    }
    const double start = Clock::Shared().RealSeconds();
    const auto place = named_.emplace(sprite.Path(), PictureByName(atlas_, sprite.Path())).first->second;
    ++painted_, paintingTime_ += Clock::Shared().RealSeconds() - start;
    return {place};
  }
  auto known = known_.find(sprite.texture.get());
  if (known == known_.end() || known->second.texture.expired()) {
    known = known_.insert_or_assign(sprite.texture.get(), Load(sprite.texture)).first;
  }
  const Known& found = known->second;
  return {found.place, found.own ? &found.own : nullptr, found.isOpaque};
}

Sprites::Known Sprites::Load(const std::shared_ptr<Texture>& texture) {
  Known known{texture, {}, {}};
  const int width = texture->Width(), height = texture->Height();
  if (width <= 0 || height <= 0) return known;
  const std::vector<std::uint8_t> pixels = Multiplied(*texture);
  if (std::max(width, height) <= kLargestInAtlas) known.place = atlas_.Reserve(width, height);
  if (known.place) {
    atlas_.Fill(*known.place, pixels.data());
  } else {
    known.own = GpuTexture(width, height, GL_RGBA8, pixels.data());
    known.isOpaque = IsOpaque(pixels);
  }
  return known;
}

void Sprites::BeginFrame() {
  painted_ = 0, paintingTime_ = 0, lacksSome_ = false;
  if (std::exchange(version_, atlas_.Version()) != atlas_.Version()) known_.clear(), named_.clear();
  if (++frame_ % kTidyEach == 0)
    std::erase_if(known_, [](const auto& one) { return one.second.texture.expired(); });
}
