/*
 * Draws a still picture across the bound framebuffer, scaled by the player's fit and blended by
 * its opacity. Paint loads a still when the clip's name changes and keeps it for later frames.
 * ShareShown works out how much of it the screen spans, and the shader paints black beyond its
 * edges.
 */
#include "engine/window/world/film.h"

#include "engine/storage/picture.h"
#include "engine/window/world/solid_shaders.h"

namespace {

constexpr const char* kFilmFragment = R"(
uniform sampler2D still;
uniform vec2 share;  // how much of the still's width and height the screen takes
uniform float opacity;
in vec2 at;
out vec4 seen;
void main() {
  vec2 place = (at - 0.5) * share + 0.5;
  bool inside = all(greaterThanEqual(place, vec2(0))) && all(lessThanEqual(place, vec2(1)));
  seen = vec4(inside ? texture(still, vec2(place.x, 1 - place.y)).rgb : vec3(0), 1) * opacity;
}
)";

// Returns the share of the still's width and height that the screen shows, so that the still keeps its shape.
Vec2 ShareShown(VideoPlayer::Fit fit, float screenAspect, float stillAspect) {
  const float wider = screenAspect / stillAspect;  // how much wider the screen is than the still
  // A share above 1 leaves black bars, one below 1 cuts the still. For a screen of aspect 2 and a
  // square still, wider is 2: Inside picks {2, 1}, with bars at the sides, and Outside {1, 0.5},
  // the middle half of its height.
  const Vec2 byHeight{wider, 1}, byWidth{1, 1 / wider};
  switch (fit) {
    case VideoPlayer::Fit::Vertically:
      return byHeight;
    case VideoPlayer::Fit::Horizontally:
      return byWidth;
    case VideoPlayer::Fit::Inside:
      return wider > 1 ? byHeight : byWidth;
    case VideoPlayer::Fit::Outside:
      return wider > 1 ? byWidth : byHeight;
    case VideoPlayer::Fit::Stretch:
      break;
  }
  return Vec2(1);
}

}

Film::Film() : program_(solid_shaders::kWhole, kFilmFragment) {}

void Film::Paint(const VideoPlayer& player, float aspect) {
  if (player.clip != clip_ || !still_) {
    clip_ = player.clip;
    // Drops the extension. Without a dot, rfind returns npos, and substr keeps the whole name.
    const auto picture = Resources::Load<Texture>(clip_.substr(0, clip_.rfind('.')));
    const bool some = picture && picture->Width() > 0;
    constexpr std::uint8_t kBlack[] = {0, 0, 0, 255};
    still_ = some ? GpuTexture(picture->Width(), picture->Height(), GL_RGBA8, picture->Pixels().data())
                  : GpuTexture(1, 1, GL_RGBA8, kBlack);
  }
  const float stillAspect = static_cast<float>(still_.Width()) / static_cast<float>(still_.Height());
  program_.Use();
  still_.Use(0);
  program_.Set("still", 0);
  program_.Set("share", ShareShown(player.fit, aspect, stillAspect));
  program_.Set("opacity", player.opacity);
  glEnable(GL_BLEND);
  // The shader has already multiplied the colour by the opacity, hence GL_ONE.
  glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
  whole_.Draw(GL_TRIANGLE_STRIP, 4);
}
