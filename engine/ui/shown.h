// All that is on the screen, from the back to the front. The window draws it; the pointers search it.
#pragma once

#include "engine/ui/canvas.h"

struct ShownObject {
  SceneObject& object;  // its enabled widgets are drawn in order, then its children
  const Canvas& canvas;
  ScreenSpace space;
  Rect rect;          // in units of the space
  Rect clip;          // in pixels: what masks leave of it
  float opacity = 1;  // its canvas groups' and those above
};

namespace shown {
void Walk(void* context, bool (*visit)(void* context, const ShownObject& shown));
}

// A visit may answer false: then all that lies below the object is passed over.
template <class Visit>
void EachShown(Visit&& visit) {
  shown::Walk(&visit, [](void* context, const ShownObject& one) {
    auto& use = *static_cast<std::remove_reference_t<Visit>*>(context);
    if constexpr (std::is_same_v<decltype(use(one)), bool>) return use(one);
    use(one);
    return true;
  });
}
