// Everything on the screen, from back to front. The window draws it, and pointers search it.
#pragma once

#include "engine/ui/canvas.h"

struct ShownObject {
  SceneObject& object;  // its enabled widgets are drawn in order, then its children
  const Canvas& canvas;
  ScreenSpace space;
  Rect rect;          // in units of `space`
  Rect clip;          // in pixels: the part that masks leave visible
  float opacity = 1;  // includes its canvas groups and those above it
};

namespace shown {
void Walk(void* context, bool (*visit)(void* context, const ShownObject& shown));
}

// Calls visit(shown) for each object. If visit returns false, everything below the object is skipped.
template <class Visit>
void EachShown(Visit&& visit) {
  shown::Walk(&visit, [](void* context, const ShownObject& one) {
    auto& use = *static_cast<std::remove_reference_t<Visit>*>(context);
    if constexpr (std::is_same_v<decltype(use(one)), bool>) return use(one);
    use(one);
    return true;
  });
}
