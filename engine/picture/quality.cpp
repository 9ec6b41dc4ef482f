/*
 * Stores the resolution, shader keywords and warmed-up shader sets, which the window can look up
 * through the one shared object.
 */
#include "engine/picture/quality.h"

#include "engine/ui/canvas.h"

Vec2 Quality::Resolution() const {
  // The screen's size is asked for each time, so the default follows when it changes.
  return HasOwnResolution() ? resolution_ : Screen::Size();
}
void Quality::SetResolution(int width, int height) {
  // The lower limit also keeps the width above 0, which would mean that there is no own
  // resolution.
  resolution_ = {std::clamp(width, 1, Texture::kLargestSide), std::clamp(height, 1, Texture::kLargestSide)};
}

void Quality::SetKeyword(std::string_view name, bool on) {
  const auto known = keywords_.find(name);
  if (on && known == keywords_.end()) keywords_.emplace(name);
  if (!on && known != keywords_.end()) keywords_.erase(known);
}
bool Quality::HasKeyword(std::string_view name) const {
  return keywords_.contains(name);
}

void Quality::WarmUp(std::string_view shaderSet) {
  if (!IsWarmedUp(shaderSet)) warmedUp_.emplace(shaderSet);
}
bool Quality::IsWarmedUp(std::string_view shaderSet) const {
  return warmedUp_.contains(shaderSet);
}

Quality& Quality::Shared() {
  static Quality quality;
  return quality;
}
