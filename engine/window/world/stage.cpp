/*
 * Draws a few models into a texture and then lays that picture, with an optional ground and frame,
 * into an atlas or over the screen. Add() collects renderers as bare pointers, so their objects
 * must live until Clear(). Both ways of painting go through Paint() and then Compose(). Paint()
 * refills the solids that are shared through surfaces_, so whatever was added to them before is
 * gone afterwards.
 */
#include "engine/window/world/stage.h"

#include "engine/window/world/solid_shaders.h"

namespace {

constexpr const char* kStageFragment = R"(
uniform sampler2D picture;
uniform vec4 upper, lower, frame;
uniform vec2 size;
uniform float opacity, upsideDown;
in vec2 at;
out vec4 seen;
void main() {
  vec2 place = vec2(at.x, mix(at.y, 1 - at.y, upsideDown));
  vec4 shown = texture(picture, place);
  float corner = size.y * 0.08, width = size.y * 0.025;
  vec2 inside = size / 2 - abs(at - 0.5) * size;
  float edge = min(min(inside.x, inside.y), corner - length(max(corner - inside, 0)));
  float rounded = upper.a + frame.a > 0 ? clamp(edge, 0, 1) : 1;
  seen = shown + mix(lower, upper, place.y) * (1 - shown.a);
  if (frame.a > 0) seen = mix(frame, seen, smoothstep(width, width + 1.5, edge));
  seen *= rounded * opacity;
}
)";

Rect InWholePixels(const Rect& rect) {
  const Vec2 corner = glm::round(rect.Min()), size = glm::round(rect.Size());
  return {corner.x, corner.y, size.x, size.y};
}

}

Stage::Stage(Surfaces& surfaces) : surfaces_(surfaces), composing_(solid_shaders::kWhole, kStageFragment) {}

void Stage::Add(const SceneObject& object) {
  for (Component* component : object.Components()) {
    const auto* renderer = dynamic_cast<const Renderer*>(component);
    if (renderer && renderer->Enabled()) models_.push_back(renderer);
  }
  for (const SceneObject* child : object.Children()) {
    if (child->ActiveSelf()) Add(*child);
  }
}

const GpuTexture& Stage::Paint(const Eye& eye, int width, int height, SmoothTarget& target) {
  Solids& solids = surfaces_.solids;
  solids.Begin();
  for (const Renderer* model : models_) solids.Add(*model);
  solids.Use();
  target.Begin(width, height);
  glEnable(GL_DEPTH_TEST);
  glDisable(GL_CULL_FACE);
  glEnable(GL_BLEND);
  glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
  // Without a shadow map, Begin() takes the same program for solids with and without skins, so the
  // passes below needn't be split by that.
  surfaces_.Begin(Weather::Studio(eye), eye, nullptr);
  // Opaque solids come first, so that whatever is behind a clear one is already there to be
  // blended with.
  for (const bool clear : {false, true}) {
    for (const DrawnSolid& solid : solids.All()) {
      if (solid.clear == clear && solid.shown) solids.Pick(solid, eye.place);
    }
    solids.DrawPicked();
  }
  return target.Finish();
}

void Stage::Compose(const GpuTexture& picture, Vec2 size, const PortraitGround& ground, float opacity,
                    bool upsideDown) {
  glDisable(GL_DEPTH_TEST);
  composing_.Use();
  picture.Use(0);
  composing_.Set("picture", 0);
  composing_.Set("upper", ground.upper);
  composing_.Set("lower", ground.lower);
  composing_.Set("frame", ground.frame);
  composing_.Set("size", size);
  composing_.Set("opacity", opacity);
  composing_.Set("upsideDown", upsideDown ? 1.0f : 0.0f);
  whole_.Draw(GL_TRIANGLE_STRIP, 4);
}

// A processor draws portraits twice as large, which also makes their edges smooth. With several samples per
// pixel instead, the game would halt at the first portrait, while the driver compiles further shaders.
void Stage::PaintInto(Atlas& atlas, const AtlasPlace& place, const Eye& eye, const PortraitGround& ground) {
  const int scale = Gpu::IsProcessor() ? 2 : 1;
  std::array<GLint, 4> window{};  // the viewport must be restored, because the widgets are drawn next
  glGetIntegerv(GL_VIEWPORT, window.data());
  const GpuTexture& picture = Paint(eye, place.width * scale, place.height * scale, portrait_);
  atlas.DrawInto(place);
  // The ground is already mixed in, so the result replaces what the place held instead of being
  // blended with it.
  glDisable(GL_BLEND);
  Compose(picture, {place.width, place.height}, ground, 1, true);
  glEnable(GL_BLEND);
  glBindFramebuffer(GL_FRAMEBUFFER, 0);
  glViewport(window[0], window[1], window[2], window[3]);
}

Rect Stage::PartWithModels(const Eye& eye, const Rect& whole) const {
  // Reversed at the start, so that the first corner replaces both.
  Vec2 low = whole.Max(), high = whole.Min();
  for (const Renderer* model : models_) {
    for (const Vec3 corner : model->WorldBounds().Corners()) {
      const Vec4 at = eye.toScreen * Vec4(corner, 1);
      if (at.w <= 0) return whole;  // behind the eye
      // Turns the range from -1 to 1 into pixels: 0.5 in a rectangle that starts at 100 and is 200
      // wide gives 250.
      const Vec2 pixel = whole.Min() + (Vec2(at) / at.w * 0.5f + 0.5f) * whole.Size();
      low = glm::min(low, pixel), high = glm::max(high, pixel);
    }
  }
  low = glm::floor(low) - 1.0f, high = glm::ceil(high) + 1.0f;
  return whole.Intersection({low.x, low.y, high.x - low.x, high.y - low.y});
}

// The picture is as large as the widget, but only the part with models is cleared, drawn and copied. That
// part changes its size while a model turns, and a texture of its size would have to be made anew for each
// frame.
void Stage::PaintOver(Vec2 screen, const Rect& place, const Rect& clip, const Eye& eye, float opacity) {
  const Rect whole = InWholePixels(place);
  const Rect part = PartWithModels(eye, whole).Intersection(InWholePixels(clip));
  if (part.width <= 0 || part.height <= 0) return;
  const auto pixels = [](float length) { return static_cast<int>(length); };
  const auto limitTo = [&](Vec2 corner) {
    glScissor(pixels(corner.x), pixels(corner.y), pixels(part.width), pixels(part.height));
  };
  glEnable(GL_SCISSOR_TEST);
  // Within the texture, the part is counted from the corner of the widget: a part at 130 of a
  // widget at 100 starts at 30. Clearing obeys the scissor rectangle too.
  limitTo(part.Min() - whole.Min());
  const GpuTexture& picture = Paint(eye, pixels(whole.width), pixels(whole.height), preview_);
  glBindFramebuffer(GL_FRAMEBUFFER, 0);
  // The viewport spans the whole widget, so that the texture keeps its scale. The scissor
  // rectangle keeps out the pixels beyond the part, which weren't drawn this time.
  glViewport(pixels(whole.x), pixels(whole.y), pixels(whole.width), pixels(whole.height));
  limitTo(part.Min());
  Compose(picture, whole.Size(), {}, opacity, false);
  glDisable(GL_SCISSOR_TEST);
  glViewport(0, 0, pixels(screen.x), pixels(screen.y));
}
