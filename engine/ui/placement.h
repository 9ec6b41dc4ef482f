// Internal data of each object below a canvas. Other folders use place.h and shown.h.
#pragma once

#include "engine/ui/canvas.h"

class Placement : public Component {
 public:
  Place place;
  Ref<Canvas> canvas;
  std::vector<Ref<Widget>> widgets;  // of the object, in the order they were added

  static Placement* Find(const SceneObject& object) { return object.Get<Placement>(); }
  static Placement& Of(SceneObject& object);
  const Place& SoundPlace();

 private:
  Place lastSound_;
};

// The size and position of an object, calculated from those of its parent.
struct Measures {
  Vec2 size{0}, pivot{0.5f, 0.5f};
  ScreenSpace space;
  Rect Area() const { return {-pivot.x * size.x, -pivot.y * size.y, size.x, size.y}; }
};
Measures MeasuresOf(const SceneObject& object);
Measures MeasuresBelow(const Measures& parent, const SceneObject& object, Placement* placement);
Measures ScreenMeasures(const Canvas* canvas);

// Calls use(widget) for each enabled widget of an active object.
template <class Use>
void EachWidget(const Placement& placement, Use&& use) {
  for (std::size_t i = 0; i < placement.widgets.size(); ++i) {
    Widget* widget = placement.widgets[i].Get();
    if (widget && widget->Enabled()) use(*widget);
  }
}
