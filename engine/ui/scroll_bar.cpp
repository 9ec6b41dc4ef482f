/*
 * Shows a share by stretching the handle's anchors across the bar.
 */
#include "engine/ui/scroll_bar.h"

ScrollBar::ScrollBar() : handle(&Child<Image>("Handle").Owner()) {}

void ScrollBar::SetSize(float share) {
  size_ = Clamp01(share);
  if (handle) PlaceOf(*handle) = {{0, 0}, {size_, 1}, {0, 0.5f}, {0, 0}, {0, 0}};
}
