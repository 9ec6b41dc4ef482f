/*
 * Keeps the screen's size, works out the scale of a canvas, and walks the objects below the active
 * canvases to tell a callback what is shown. Canvases enter a list when they are enabled and leave
 * it when they are disabled. The walk takes the outermost ones, lowest first, and hands measures,
 * clip and opacity down from parent to child. The screen's size feeds both the scale by reference
 * and the first clip.
 */
#include "engine/ui/canvas.h"

#include "engine/ui/canvas_group.h"
#include "engine/ui/mask.h"
#include "engine/ui/placement.h"
#include "engine/ui/shown.h"

namespace Screen {

static Vec2 size{1920, 1080};
static bool awake = false;

Vec2 Size() {
  return size;
}
void SetSize(Vec2 pixels) {
  // Anything else keeps the previous size, since a zero here would make a scale by reference zero.
  if (pixels.x > 0 && pixels.y > 0) size = pixels;
}
void KeepAwake(bool keep) {
  awake = keep;
}
bool KeptAwake() {
  return awake;
}

}

namespace {

std::vector<Ref<Canvas>>& ActiveCanvases() {
  static std::vector<Ref<Canvas>> canvases;
  return canvases;
}

int NextNumber() {
  static int last = 0;
  return ++last;
}

}

Canvas::Canvas() : Widget(false), number_(NextNumber()) {
  Placement::Of(Owner()).canvas = this;
}

void Canvas::WhenEnabled() {
  ActiveCanvases().emplace_back(this);
}
void Canvas::WhenDisabled() {
  std::erase(ActiveCanvases(), Ref<Canvas>(this));
}

void Canvas::SetScale(float factor) {
  if (factor > 0) factor_ = factor, byReference_ = false;
}

void Canvas::SetReference(Vec2 size) {
  // Without a match, the smaller factor decides: for 1920 x 1080 on a screen of 2400 x 1080
  // pixels, the factors are 1.25 and 1, so the scale is 1.
  if (size.x > 0 && size.y > 0) reference_ = size, match_ = {}, byReference_ = true;
}
void Canvas::SetReference(Vec2 size, float match) {
  // This has to come first, because it clears the match.
  SetReference(size);
  match_ = match;
}

// Interpolates the logarithms of both factors, so that half and double the size cancel each other out.
float Canvas::Scale() const {
  if (!byReference_) return factor_;
  const Vec2 factors = Screen::Size() / reference_;
  if (!match_) return std::min(factors.x, factors.y);
  // With factors 2 and 0.5 and a match of 0.5, the logarithms 1 and -1 meet at 0, so the scale is
  // 1.
  return std::exp2(Lerp(std::log2(factors.x), std::log2(factors.y), *match_));
}

namespace {

struct Walker {
  void* context;
  bool (*visit)(void*, const ShownObject&);
  const Canvas& canvas;

  // Applies those widgets of the object that affect everything below it.
  static void Shade(const Placement& placement, ShownObject& shown) {
    EachWidget(placement, [&](const Widget& widget) {
      if (const auto* group = dynamic_cast<const CanvasGroup*>(&widget)) shown.opacity *= group->opacity;
      if (dynamic_cast<const Mask*>(&widget)) {
        shown.clip = shown.clip.Intersection(shown.space.Around(shown.rect));
      }
    });
  }

  void Walk(SceneObject& object, const Measures& measures, Placement* placement, Rect clip, float opacity) {
    ShownObject shown{object, canvas, measures.space, measures.Area(), clip, opacity};
    if (placement) {
      Shade(*placement, shown);
      // False skips everything below this object, but not its siblings. Objects without a
      // placement aren't visited, though their children are.
      if (!visit(context, shown)) return;
    }
    for (std::size_t i = 0; i < object.Children().size(); ++i) {
      SceneObject& child = *object.Children()[i];
      if (!child.Active()) continue;
      Placement* placed = Placement::Find(child);
      Walk(child, MeasuresBelow(measures, child, placed), placed, shown.clip, shown.opacity);
    }
  }
};

bool IsPartOfAnother(const Canvas& canvas) {
  const SceneObject* parent = canvas.Owner().Parent();
  return parent && parent->GetAbove<Canvas>();
}

}

void shown::Walk(void* context, bool (*visit)(void*, const ShownObject&)) {
  // Reused by all calls, so the callback must not start another walk: that would refill the list
  // while this one reads it.
  static std::vector<Canvas*> canvases;
  canvases.clear();
  for (const Ref<Canvas>& canvas : ActiveCanvases()) {
    if (canvas && !IsPartOfAnother(*canvas)) canvases.push_back(canvas.Get());
  }
  std::sort(canvases.begin(), canvases.end(), Canvas::Below);
  const Rect screen{0, 0, Screen::Size().x, Screen::Size().y};
  for (std::size_t i = 0; i < canvases.size(); ++i) {
    const Canvas& canvas = *canvases[i];
    Walker{context, visit, canvas}.Walk(canvas.Owner(), ScreenMeasures(&canvas),
                                        Placement::Find(canvas.Owner()), screen, 1);
  }
}
