/*
 * Turns a pointer's position into a value within a range and places two images to match; each
 * change passes through SetValue(), which clamps, redraws and then raises OnChanged.
 */
#include "engine/ui/slider.h"

namespace {
constexpr float kHandleWidth = 32;
}

Slider::Slider() : fill(&Child<Image>("Fill")), handle(&Child<Image>("Handle")) {
  ShowValue();
}

void Slider::SetRange(float lowest, float highest, bool wholeNumbers) {
  lowest_ = lowest, highest_ = highest, wholeNumbers_ = wholeNumbers;
  SetValue(value_);
  // Needed even if SetValue() returned early: an unchanged 5 is half of 0 to 10, but only a
  // quarter of 0 to 20.
  ShowValue();
}

void Slider::SetValue(float value) {
  if (!IsFinite(value)) return;
  if (wholeNumbers_) value = std::nearbyint(value);
  value = std::max(lowest_, std::min(value, highest_));
  if (value == value_) return;
  value_ = value;
  ShowValue();
  OnChanged.Raise(value);
}

void Slider::Follow(const PointerEvent& event) {
  if (!interactable) return;
  const ::Rect rect = Rect();
  const float x = ScreenSpaceOf(Owner()).FromScreen(event.position).x;
  SetValue(Lerp(lowest_, highest_, InverseLerp(rect.x, rect.x + rect.width, x)));
}

void Slider::ShowValue() {
  const float share = Share();
  if (fill) fill->place = {{0, 0}, {share, 1}, {0, 0.5f}, {0, 0}, {0, 0}};
  if (handle) handle->place = {{share, 0}, {share, 1}, {0.5f, 0.5f}, {0, 0}, {kHandleWidth, 0}};
}
