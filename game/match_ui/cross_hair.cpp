/*
 * Colours and sizes the crosshair each frame from its redness, spread and opacity, and moves it
 * within a limit.
 */
#include "engine/ui/image.h"
#include "game/match_ui/gauges.h"

namespace {

// Its lines are its children: they keep their thickness when it grows.
void Paint(Image& image, Color color, float size) {
  image.tint = color;
  for (SceneObject* line : image.Owner().Children()) line->Get<Image>()->tint = color;
  image.place.size = {size, size};
}

Color Faded(Color color, float opacity) {
  return color.WithAlpha(color.a * opacity);
}

}

// Each frame's colours are worked out from these originals; fading the current tint instead would
// add up from frame to frame.
void CrossHairView::OnStart() {
  originalColor = rhombus->tint;
  originalLooColor = _loo->tint;
}

void CrossHairView::EachFrame() {
  // Exactly one of the two shapes is active: rhombusActive while there is some redness, otherwise
  // rhombus.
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
  // The limit itself is already too far: {30, 40} with maxDistance 50 recentres the crosshair and
  // gives false.
  if (std::hypot(x, y) < maxDistance) return true;
  ResetPosition();
  return false;
}

void CrossHairController::ResetPosition() {
  PlaceOf(Owner()).position = {0, 0};
}
