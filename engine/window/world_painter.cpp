/*
 * Draws the scene through all cameras into an offscreen target and copies that to the window.
 * Paint() sorts the cameras, gathers weather, lamps and renderers once for the whole frame, and
 * draws the shadow map for the first camera. PaintThrough() then runs for each camera in turn:
 * background, opaque solids, clear solids, sparks. The free functions at the end share one
 * painter, which exists between StartWorldPainter() and EndWorldPainter().
 */
#include "engine/window/world_painter.h"

#include "engine/picture/culling.h"
#include "engine/picture/quality.h"
#include "engine/time/time.h"
#include "engine/window/eye.h"
#include "engine/window/shadow_map.h"
#include "engine/window/smooth_target.h"
#include "engine/window/solid_shaders.h"
#include "engine/window/solids.h"
#include "engine/window/sparks.h"
#include "engine/window/weather.h"

namespace {

// Units 0 and 1 are taken by the samplers that the constructor sets.
constexpr int kShadowUnit = 2;

class WorldPainter {
 public:
  WorldPainter();
  void Paint(Vec2 screen);

 private:
  void CollectLamps();
  void CollectThings();
  void PaintSky(const Weather& weather, const Eye& eye);
  void PaintThrough(const Camera& camera, const Weather& weather, bool first);
  void PickSolids(const Camera& camera, const Eye& eye, bool clear);

  GpuProgram surface_{solid_shaders::kVertex, std::string(solid_shaders::kAir) + solid_shaders::kSurface};
  GpuProgram sky_{solid_shaders::kSkyVertex, std::string(solid_shaders::kAir) + solid_shaders::kSky};
  GpuShape wholeScreen_;
  Solids solids_;
  Sparks sparks_;
  ShadowMap shadows_;
  SmoothTarget target_;
  std::vector<Camera*> cameras_;
  std::vector<const Light*> lamps_;
  std::vector<std::pair<float, const Solid*>> order_;
};

WorldPainter::WorldPainter() {
  glFrontFace(GL_CW);  // as seen from outside, since z grows away from the eye
  // A uniform keeps its value in its program, so these two need setting only once, while the
  // program is in use.
  surface_.Use();
  surface_.Set("corners", 0);
  surface_.Set("objects", 1);
}

void WorldPainter::Paint(Vec2 screen) {
  cameras_ = Camera::All();
  if (cameras_.empty()) return;
  // Stable, so that cameras of equal order keep their sequence from Camera::All().
  std::stable_sort(cameras_.begin(), cameras_.end(),
                   [](const Camera* a, const Camera* b) { return a->order < b->order; });
  const Weather weather = Weather::Now();
  solids_.BeginFrame();
  solids_.Begin();
  sparks_.Begin();
  CollectLamps();
  CollectThings();
  solids_.Use();

  const Vec2 size = Quality::Shared().HasOwnResolution() ? Quality::Shared().Resolution() : screen;
  shadows_.Draw(solids_, Eye::Of(*cameras_.front()), weather.sunDirection, weather.sun != Vec3(0));
  target_.Begin(static_cast<int>(size.x), static_cast<int>(size.y));
  for (const Camera* camera : cameras_) PaintThrough(*camera, weather, camera == cameras_.front());
  target_.CopyTo(0, 0, 0, static_cast<int>(screen.x), static_cast<int>(screen.y));
  // The target can have another size than the window, so the viewport is set back to the window's
  // for what is drawn next.
  glViewport(0, 0, static_cast<int>(screen.x), static_cast<int>(screen.y));
  glDisable(GL_DEPTH_TEST);
  glDisable(GL_CULL_FACE);
}

// Those that light most at the first camera.
void WorldPainter::CollectLamps() {
  lamps_.clear();
  for (const Light* light : Light::All()) {
    if (light->kind == Light::Kind::Point && light->intensity > 0) lamps_.push_back(light);
  }
  const Vec3 eye = cameras_.front()->Owner().Position();
  // Distance is measured in ranges: a lamp 10 away with a range of 20 counts as 0.5 and comes
  // before one 4 away with a range of 5, which counts as 0.8. The lower limit avoids a division by
  // 0.
  const auto distance = [&](const Light* light) {
    return Distance(light->Owner().Position(), eye) / std::max(light->range, 0.01f);
  };
  std::sort(lamps_.begin(), lamps_.end(),
            [&](const Light* a, const Light* b) { return distance(a) < distance(b); });
  for (const Light* lamp : lamps_) solids_.AddLamp(*lamp);
}

void WorldPainter::CollectThings() {
  Sight::Each([this](Renderer& renderer) {
    solids_.Add(renderer);
    sparks_.Add(renderer);
  });
}

void WorldPainter::PickSolids(const Camera& camera, const Eye& eye, bool clear) {
  const View view = camera.CurrentView();
  order_.clear();
  for (const Solid& solid : solids_.All()) {
    if (solid.shown && solid.clear == clear && camera.Sees(view, solid.bounds, solid.layer))
      order_.emplace_back(Distance(solid.bounds.centre, eye.place), &solid);
  }
  std::sort(order_.begin(), order_.end());  // the nearest first: they hide the others
  // Blending needs what lies behind to be drawn already, so clear solids go from far to near.
  if (clear) std::reverse(order_.begin(), order_.end());
  for (const auto& [distance, solid] : order_) solids_.Pick(*solid);
}

void WorldPainter::PaintSky(const Weather& weather, const Eye& eye) {
  // While the depth test is off, no depths are written either, so the sky can't hide a solid.
  glDisable(GL_DEPTH_TEST);
  sky_.Use();
  weather.Set(sky_);
  sky_.Set("forward", eye.forward);
  sky_.Set("right", eye.right * eye.reach.x);
  sky_.Set("up", eye.up * eye.reach.y);
  sky_.Set("seconds", static_cast<float>(Time::Now()));
  wholeScreen_.Draw(GL_TRIANGLES, 3);
}

void WorldPainter::PaintThrough(const Camera& camera, const Weather& weather, bool first) {
  const Eye eye = Eye::Of(camera);
  glDisable(GL_BLEND);
  glDisable(GL_CULL_FACE);
  // Later cameras keep the picture so far and clear only the depths, so what they see covers it
  // however far away it is.
  first ? PaintSky(weather, eye) : glClear(GL_DEPTH_BUFFER_BIT);
  glEnable(GL_DEPTH_TEST);

  surface_.Use();
  weather.Set(surface_);
  shadows_.Set(surface_, kShadowUnit);
  surface_.Set("toScreen", eye.toScreen);
  surface_.Set("eye", eye.place);
  surface_.Set("lamps", solids_.Lamps());
  surface_.Set("seconds", static_cast<float>(Time::Now()));
  PickSolids(camera, eye, false);
  solids_.DrawPicked();

  glEnable(GL_BLEND);
  // Expects colours already multiplied by their opacity: 0.3 with an opacity of 0.5 over 0.8 gives
  // 0.3 + 0.8 * 0.5 = 0.7. Clear solids are still hidden by opaque ones, but write no depths, so
  // they don't cut off what is blended after them.
  glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
  glDepthMask(GL_FALSE);
  PickSolids(camera, eye, true);
  solids_.DrawPicked();
  sparks_.Draw(camera, eye);
  // The mask also applies to glClear, so without this the next camera couldn't clear the depths.
  glDepthMask(GL_TRUE);
}

// A pointer, because the members create their GPU programs on construction, which needs the OpenGL
// context, and must be released before it goes.
std::unique_ptr<WorldPainter> painter;

}

void StartWorldPainter() {
  painter = std::make_unique<WorldPainter>();
}
void EndWorldPainter() {
  painter.reset();
}

// The painter is null before StartWorldPainter() and after EndWorldPainter(), so this may only be
// called in between.
void PaintWorld(Vec2 screen) {
  painter->Paint(screen);
}

bool HasModels(const SceneObject&) {
  return false;
}
void PaintModels(const SceneObject&, const Rect&, const Rect&, float) {}
