#include "engine/window/world/world_painter.h"

#include "engine/picture/culling.h"
#include "engine/picture/quality.h"
#include "engine/scene/scenes.h"
#include "engine/time/time.h"
#include "engine/ui/placement.h"
#include "engine/window/world/hiding_blocks.h"
#include "engine/window/world/light_grid.h"
#include "engine/window/world/post_painter.h"
#include "engine/window/world/soft_shadows.h"
#include "engine/window/world/solid_shaders.h"
#include "engine/window/world/sparks.h"
#include "engine/window/world/stage.h"
#include "engine/window/world/world_texts.h"

namespace {

constexpr float kPreviewHeight = 2.1f;     // metres from the lower to the upper edge of a widget
constexpr float kPreviewFieldOfView = 18;  // degrees
// Large solids, such as the ground, are usually behind smaller ones at the same distance. This share of their
// size is added to it.
constexpr float kLargeBehind = 0.4f;

class WorldPainter {
 public:
  WorldPainter();
  void Paint(Vec2 screen);
  Stage& ModelStage() { return stage_; }

 private:
  void CollectLamps();
  void FindHidden();
  void CollectSolids();
  void CollectEffects();
  void PaintSky(const Weather& weather, const Eye& eye);
  void PaintBackground(const Camera& camera, const Weather& weather, const Eye& eye);
  std::pair<double, double> DepthsOf(const Camera& camera) const;
  void PaintOpaque(const Camera& camera, const Weather& weather);
  void PaintClear(const Camera& camera, const Weather& weather);
  void PaintSolids(const Camera& camera, const Eye& eye, bool clear);
  void FindSeen(const Camera& camera, const Eye& eye, bool clear);
  void PrepareSkins();
  void LeaveOutHidden(const Camera& camera, const Eye& eye);

  Surfaces surfaces_;
  Solids& solids_ = surfaces_.solids;
  Stage stage_{surfaces_};
  GpuProgram sky_;
  GpuShape wholeScreen_;
  Sparks sparks_;
  WorldTexts texts_;
  ShadowMap shadows_;
  SoftShadows softShadows_;
  SmoothTarget target_;
  PostPainter post_;
  std::vector<Camera*> cameras_;
  LightGrid lightGrid_;
  std::vector<const Light*> lamps_, fixedLamps_;
  std::vector<const Renderer*> hidden_;  // sorted
  std::vector<const Renderer*> shown_;   // all others, except models on canvases
  std::vector<std::pair<float, const DrawnSolid*>> order_, blocks_;
  HidingBlocks hidingBlocks_;
  int preparedScene_ = -1;
};

// Returns the size at which the world is drawn. A resolution that is set in Quality only determines the
// number of pixels; the shape is always that of the screen, which can change at any time.
Vec2 SizeFor(Vec2 screen) {
  const Quality& quality = Quality::Shared();
  if (!quality.HasOwnResolution()) return screen;
  const Vec2 own = quality.Resolution();
  return screen * std::min(1.0f, std::sqrt(own.x * own.y / (screen.x * screen.y)));
}

void PaintOnScreen(Vec2 screen) {
  glBindFramebuffer(GL_FRAMEBUFFER, 0);
  glViewport(0, 0, static_cast<int>(screen.x), static_cast<int>(screen.y));
}

WorldPainter::WorldPainter()
    : sky_(std::string(solid_shaders::kColors) + solid_shaders::kSkyVertex,
           ShaderConstant("quick", Gpu::IsProcessor()) + solid_shaders::kSkyColors + solid_shaders::kAir +
               solid_shaders::kSky) {}

void WorldPainter::Paint(Vec2 screen) {
  solids_.BeginFrame();
  cameras_.clear();
  for (Camera* camera : Camera::All()) {
    const auto below = [](const Camera* a, const Camera* b) { return a->order < b->order; };
    cameras_.insert(std::upper_bound(cameras_.begin(), cameras_.end(), camera, below), camera);
  }
  if (cameras_.empty()) return;
  const Weather weather = Weather::Now();
  solids_.Begin();
  softShadows_.Begin();
  sparks_.Begin();
  texts_.BeginFrame();
  CollectLamps();
  FindHidden();
  CollectSolids();
  solids_.Use();

  const bool isSunny = weather.sun != Vec3(0);
  Quality::Shared().shadowsEverywhere = Surfaces::AreSimple();
  if (Surfaces::AreSimple()) {
    shadows_.DrawStill(solids_, weather.sunDirection, isSunny);
  } else {
    shadows_.Draw(solids_, Eye::Of(*cameras_.front()), weather.sunDirection, isSunny);
  }
  const Vec2 size = SizeFor(screen);
  const auto& effects = PostEffects::All();
  // A processor draws without smooth edges, so it can often draw directly to the screen, which saves a copy.
  const bool atOnce = Gpu::IsProcessor() && effects.empty() && size == screen;
  atOnce ? PaintOnScreen(screen) : target_.Begin(static_cast<int>(size.x), static_cast<int>(size.y));
  glEnable(GL_DEPTH_TEST);
  glDisable(GL_CULL_FACE);
  glDisable(GL_BLEND);
  // The last camera shows the player's hands. It comes first, so that nothing is drawn behind them.
  for (const Camera* camera : std::views::reverse(cameras_)) PaintOpaque(*camera, weather);
  CollectEffects();  // only now, because a processor's other threads already draw the solids
  for (const Camera* camera : cameras_) PaintClear(*camera, weather);
  glDepthRange(0, 1);
  if (!effects.empty()) {
    post_.Paint(target_.Finish(), *effects.back(), screen);
  } else if (!atOnce) {
    target_.CopyTo(0, 0, 0, static_cast<int>(screen.x), static_cast<int>(screen.y));
  }
  glViewport(0, 0, static_cast<int>(screen.x), static_cast<int>(screen.y));
  glDisable(GL_DEPTH_TEST);
  glDisable(GL_CULL_FACE);
}

// Chooses the lamps that give the most light at the first camera.
void WorldPainter::CollectLamps() {
  lamps_.clear(), fixedLamps_.clear();
  for (const Light* light : Light::All()) {
    if (light->kind == Light::Kind::Point && light->intensity > 0)
      (light->inLightMap ? fixedLamps_ : lamps_).push_back(light);
  }
  lightGrid_.Follow(fixedLamps_);
  const Vec3 eye = cameras_.front()->Owner().Position();
  const auto distance = [&](const Light* light) {
    return Distance(light->Owner().Position(), eye) / std::max(light->range, 0.01f);
  };
  std::sort(lamps_.begin(), lamps_.end(),
            [&](const Light* a, const Light* b) { return distance(a) < distance(b); });
  const auto most = static_cast<std::size_t>(static_cast<int>(Quality::Shared().pixelLights));
  if (lamps_.size() > most) lamps_.resize(most);
  for (const Light* lamp : lamps_) solids_.AddLamp(*lamp);
}

// Each detail group shows only one of its levels.
void WorldPainter::FindHidden() {
  hidden_.clear();
  for (const DetailGroup* group : DetailGroup::All()) {
    const int shown = group->LevelFor(*cameras_.front());
    for (std::size_t level = 0; level < group->levels.size(); ++level) {
      if (static_cast<int>(level) == shown) continue;
      for (const Ref<Renderer>& renderer : group->levels[level].renderers) hidden_.push_back(renderer.Get());
    }
  }
  std::sort(hidden_.begin(), hidden_.end());
}

// Leaves out objects below a canvas, which PaintModels draws. Neighbours usually have the same parent, so the
// last result is reused.
void WorldPainter::CollectSolids() {
  shown_.clear();
  struct {
    WorldPainter& painter;
    const SceneObject* parent = nullptr;
    bool inCanvas = false;
  } search{*this};
  Sight::Each([&search](Renderer& renderer) {
    if (const SceneObject* parent = renderer.Owner().Parent(); parent != search.parent || !parent) {
      search.parent = parent;
      search.inCanvas = parent && parent->GetAbove<Canvas>();
    }
    const auto& hidden = search.painter.hidden_;
    if (search.inCanvas || std::binary_search(hidden.begin(), hidden.end(), &renderer)) return;
    search.painter.shown_.push_back(&renderer);
    search.painter.solids_.Add(renderer);
  });
}

void WorldPainter::CollectEffects() {
  for (const Renderer* renderer : shown_) {
    softShadows_.Add(*renderer);
    sparks_.Add(*renderer);
  }
  for (const BirdFlock* flock : BirdFlock::All()) sparks_.Add(*flock);
}

// Puts what the camera sees into the order in which it is drawn.
void WorldPainter::FindSeen(const Camera& camera, const Eye& eye, bool clear) {
  const View view = camera.CurrentView();
  const float share = clear ? 0 : kLargeBehind;
  order_.clear();
  for (const DrawnSolid& solid : solids_.All()) {
    if (!solid.shown || solid.clear != clear || !camera.Sees(view, solid.bounds, solid.layer)) continue;
    order_.emplace_back(Distance(solid.bounds.centre, eye.place) + Length(solid.bounds.reach) * share,
                        &solid);
  }
  std::sort(order_.begin(), order_.end());  // the nearest first, because they hide others
  if (clear) std::reverse(order_.begin(), order_.end());
  if (!clear && Gpu::IsProcessor()) LeaveOutHidden(camera, eye);
}

void WorldPainter::PaintSolids(const Camera& camera, const Eye& eye, bool clear) {
  FindSeen(camera, eye, clear);
  for (const bool painted : {false, true}) {
    surfaces_.Use(painted);
    for (const auto& [distance, solid] : order_) {
      if (solid->painted == painted) solids_.Pick(*solid, eye.place);
    }
    if (painted && !clear && !order_.empty()) PrepareSkins();
    solids_.DrawPicked();
  }
}

// A processor compiles a shader when a scene first uses it, which takes 70 ms. Draws a solid again,
// invisibly, so that this doesn't happen when the first player with a skin appears.
void WorldPainter::PrepareSkins() {
  if (!Surfaces::AreSimple() || std::exchange(preparedScene_, Scenes::Active().load) == Scenes::Active().load)
    return;
  solids_.Pick(*order_.front().second);
}

// Only considers the blocks that look largest: they hide nearly everything that is hidden at all.
void WorldPainter::LeaveOutHidden(const Camera& camera, const Eye& eye) {
  constexpr std::ptrdiff_t kMost = 100;
  constexpr float kLimbs = 0.25f;  // metres; the limbs of moving figures can leave their bounds
  blocks_.clear();
  for (const auto& [distance, solid] : order_) {
    if (solid->hides) blocks_.emplace_back(Length(solid->bounds.reach) / std::max(distance, 0.1f), solid);
  }
  const auto end = blocks_.begin() + std::min(kMost, std::ssize(blocks_));
  std::partial_sort(blocks_.begin(), end, blocks_.end(), std::greater());
  hidingBlocks_.Begin(eye.place);
  for (auto block = blocks_.begin(); block != end; ++block) {
    const DrawnSolid& solid = *block->second;
    if (!hidingBlocks_.Hide(solid.bounds)) hidingBlocks_.Add(*solid.pose, 2 * camera.nearDistance);
  }
  std::erase_if(order_, [this](const auto& one) {
    const DrawnSolid& solid = *one.second;
    return hidingBlocks_.Hide({solid.bounds.centre, solid.bounds.reach + (solid.pose ? 0 : kLimbs)});
  });
}

void WorldPainter::PaintSky(const Weather& weather, const Eye& eye) {
  sky_.Use();
  weather.Set(sky_);
  sky_.Set("forward", eye.forward);
  sky_.Set("right", eye.right * eye.reach.x);
  sky_.Set("up", eye.up * eye.reach.y);
  sky_.Set("seconds", static_cast<float>(Time::Now()));
  wholeScreen_.Draw(GL_TRIANGLES, 3);
}

// Each camera draws over those before it: its depths are in front of theirs.
std::pair<double, double> WorldPainter::DepthsOf(const Camera& camera) const {
  constexpr double kLeft = 0.1;  // share of its depths that a camera leaves to those after it
  const double farthest = std::pow(kLeft, std::ranges::find(cameras_, &camera) - cameras_.begin());
  return {&camera == cameras_.back() ? 0 : farthest * kLeft, farthest};
}

void WorldPainter::PaintOpaque(const Camera& camera, const Weather& weather) {
  const auto [nearest, farthest] = DepthsOf(camera);
  const Eye eye = Eye::Of(camera);
  glDepthRange(nearest, farthest);
  surfaces_.Begin(weather, eye, &shadows_, &lightGrid_);
  PaintSolids(camera, eye, false);
}

// This comes after all opaque solids, so that only the visible part of the sky takes time.
void WorldPainter::PaintBackground(const Camera& camera, const Weather& weather, const Eye& eye) {
  glDepthFunc(GL_LEQUAL);
  if (&camera == cameras_.front()) PaintSky(weather, eye);
  glDepthFunc(GL_LESS);
}

void WorldPainter::PaintClear(const Camera& camera, const Weather& weather) {
  const auto [nearest, farthest] = DepthsOf(camera);
  const Eye eye = Eye::Of(camera);
  glDisable(GL_BLEND);
  glDepthRange(farthest, farthest);
  PaintBackground(camera, weather, eye);

  glDepthRange(nearest, farthest);
  glEnable(GL_BLEND);
  glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
  glDepthMask(GL_FALSE);
  surfaces_.Begin(weather, eye, &shadows_, &lightGrid_);
  PaintSolids(camera, eye, true);
  texts_.Draw(camera, eye);
  softShadows_.Draw(camera, eye, shadows_);
  sparks_.Draw(camera, eye);
  glDepthMask(GL_TRUE);
}

std::unique_ptr<WorldPainter> painter;

}

void StartWorldPainter() {
  painter = std::make_unique<WorldPainter>();
}
void EndWorldPainter() {
  painter.reset();
}

void PaintWorld(Vec2 screen) {
  painter->Paint(screen);
}

Stage& WorldStage() {
  return painter->ModelStage();
}

bool HasModels(const SceneObject& widget) {
  Stage& stage = WorldStage();
  stage.Clear();
  for (const SceneObject* child : widget.Children()) {
    if (child->Active() && !Placement::Find(*child)) stage.Add(*child);
  }
  return !stage.Models().empty();
}

void PaintModels(const SceneObject& widget, const Rect& pixels, const Rect& clip, float opacity) {
  if (!HasModels(widget) || pixels.height <= 0) return;
  const float away = kPreviewHeight / 2 / std::tan(kPreviewFieldOfView * kPi / 360);
  const Eye eye = Eye::At(widget.ToWorld(-kForward * away), widget.Rotation(), kPreviewFieldOfView,
                          pixels.width / pixels.height, 0.5f, away + 20);
  WorldStage().PaintOver(Screen::Size(), pixels, clip, eye, opacity);
}
