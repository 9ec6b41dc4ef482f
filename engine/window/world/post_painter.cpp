/*
 * Paints a rectangle over the whole screen up to three times. With bloom, the first two passes
 * blur the picture's bright places into two small textures, one direction each, and the last pass
 * adds them to the picture and adjusts its colours. Without bloom, only the last pass runs.
 */
#include "engine/window/world/post_painter.h"

#include "engine/window/world/solid_shaders.h"

namespace {

constexpr int kGlowShare = 4;     // the glow's picture is this many times smaller
constexpr float kBright = 0.86f;  // places brighter than this glow
constexpr float kReach = 1.6f;    // pixels between two samples in the glow's picture
constexpr float kAny = -1;        // no threshold: the second pass blurs everything

constexpr const char* kSpread = R"(
uniform sampler2D picture;
uniform vec2 pace;
uniform float threshold;
in vec2 at;
out vec4 seen;
void main() {
  vec3 light = vec3(0);
  float all = 0;
  for (int i = -5; i <= 5; ++i) {
    float share = exp(-float(i * i) / 10.0);
    vec3 there = texture(picture, at + pace * float(i)).rgb;
    float most = max(max(there.r, there.g), there.b);
    light += there * share * smoothstep(threshold, threshold + 0.14, most);
    all += share;
  }
  seen = vec4(light / all, 1);
}
)";

// The glow brightens without exceeding 1: 0.5 and 0.5 give 0.75. A contrast and saturation of 1
// and a split and vignette of 0 change nothing. The split tints dark places bluish and bright ones
// yellowish. The vignette reaches its full strength in the corners, where the squared distance is
// 2.
constexpr const char* kFinish = R"(
uniform sampler2D picture, glow;
uniform float bloom, contrast, saturation, vignette, split;
in vec2 at;
out vec4 seen;
void main() {
  vec3 light = texture(picture, at).rgb;
  if (bloom > 0) light = 1 - (1 - light) * (1 - min(texture(glow, at).rgb * bloom, 1));
  float grey = dot(light, vec3(0.3, 0.59, 0.11));
  light = mix(vec3(grey), light, saturation);
  light = mix(light, light * light * (3 - 2 * light), contrast - 1);
  light *= mix(vec3(1), mix(vec3(0.93, 0.98, 1.08), vec3(1.05, 1.01, 0.94), grey), split);
  vec2 away = at * 2 - 1;
  light *= 1 - vignette * smoothstep(0.5, 2.0, dot(away, away));
  seen = vec4(light, 1);
}
)";

}

PostPainter::PostPainter()
    : spread_(solid_shaders::kWhole, kSpread), finish_(solid_shaders::kWhole, kFinish) {}

void PostPainter::MakeGlow(int width, int height) {
  // Both textures are always made together, so checking the first is enough.
  if (glow_[0].texture.Width() == width && glow_[0].texture.Height() == height) return;
  for (Glow& one : glow_) {
    one.texture = GpuTexture(width, height, GL_RGBA8);
    GLuint id = 0;
    glGenFramebuffers(1, &id);
    one.target = GpuFramebuffer(id);
    glBindFramebuffer(GL_FRAMEBUFFER, id);
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, one.texture.Id(), 0);
  }
}

// Needs spread_ in use and the viewport set to the glow's size. The source must not be the
// target's own texture, since OpenGL leaves reading from a texture while drawing to it undefined.
void PostPainter::PaintGlow(const GpuTexture& from, const Glow& to, Vec2 step, float threshold) {
  glBindFramebuffer(GL_FRAMEBUFFER, to.target.Id());
  from.Use(0);
  spread_.Set("pace", step);
  spread_.Set("threshold", threshold);
  wholeScreen_.Draw(GL_TRIANGLE_STRIP, 4);
}

void PostPainter::Paint(const GpuTexture& picture, const PostEffects& effects, Vec2 screen) {
  // These stay off afterwards, so whatever draws next has to enable what it needs.
  glDisable(GL_DEPTH_TEST);
  glDisable(GL_CULL_FACE);
  glDisable(GL_BLEND);
  if (effects.bloom > 0) {
    // At least one pixel, because the steps below divide by these sizes.
    const int width = std::max(1, picture.Width() / kGlowShare),
              height = std::max(1, picture.Height() / kGlowShare);
    MakeGlow(width, height);
    glViewport(0, 0, width, height);
    spread_.Use();
    spread_.Set("picture", 0);
    // Steps are shares of the texture: for a picture 1920 pixels wide, the glow has 480, and a
    // step is 1.6 / 480.
    PaintGlow(picture, glow_[0], {kReach / static_cast<float>(width), 0}, kBright);
    PaintGlow(glow_[0].texture, glow_[1], {0, kReach / static_cast<float>(height)}, kAny);
  }
  glBindFramebuffer(GL_FRAMEBUFFER, 0);
  glViewport(0, 0, static_cast<int>(screen.x), static_cast<int>(screen.y));
  finish_.Use();
  picture.Use(0);
  finish_.Set("picture", 0);
  finish_.Set("glow", 1);
  if (effects.bloom > 0) glow_[1].texture.Use(1);
  finish_.Set("bloom", effects.bloom);
  finish_.Set("contrast", effects.contrast);
  finish_.Set("saturation", effects.saturation);
  finish_.Set("vignette", effects.vignette);
  finish_.Set("split", effects.split);
  wholeScreen_.Draw(GL_TRIANGLE_STRIP, 4);
}
