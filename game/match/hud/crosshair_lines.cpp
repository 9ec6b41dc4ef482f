#include "engine/ui/image.h"
#include "game/match/hud/gauges.h"

namespace {

constexpr float kRimOpacity = 0.55f;  // relative to the opacity of the lines

Color Faded(Color color, float opacity) {
  return color.WithAlpha(color.a * opacity);
}

// The lines are child objects, so they keep their thickness when the crosshair grows. Each one is a dark rim
// with a bright line inside.
void Paint(Image& image, Color color, float size) {
  image.tint = color;
  image.place.size = {size, size};
  for (SceneObject* line : image.Owner().Children()) {
    Image& rim = *line->Get<Image>();
    rim.tint = rim.tint.WithAlpha(color.a * kRimOpacity);
    for (SceneObject* light : line->Children()) light->Get<Image>()->tint = color;
  }
}

}

void CrossHairView::OnStart() {
  originalColor = rhombus->tint;
  originalLooColor = _loo->tint;
}

void CrossHairView::EachFrame() {
  if (rhombusActive && (Redness > 0) != rhombusActive->Owner().ActiveSelf()) {
    rhombusActive->Owner().SetActive(Redness > 0);
    rhombus->Owner().SetActive(Redness <= 0);
  }
  const Color color = Faded(Lerp(originalColor, redColor, Redness), Alpha);
  if (rhombusActive && rhombusActive->Owner().ActiveSelf()) Paint(*rhombusActive, color, Spread);
  if (rhombus->Owner().ActiveSelf()) Paint(*rhombus, color, Spread);
  _loo->tint = Faded(originalLooColor, LooAlpha);
}

bool CrossHairController::UpdatePosition(float x, float y, float maxDistance) {
  PlaceOf(Owner()).position = {x, y};
  if (std::hypot(x, y) < maxDistance) return true;
  ResetPosition();
  return false;
}

void CrossHairController::ResetPosition() {
  PlaceOf(Owner()).position = {0, 0};
}
