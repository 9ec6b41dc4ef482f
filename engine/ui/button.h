// A button: an area that can be pressed. The images and texts on and below its object show it.
#pragma once

#include "engine/ui/widget.h"

class Button : public Widget {
 public:
  bool interactable = true;  // false: catches taps, but ignores them
  Event<> OnClick;
  void Click() { OnClick.Raise(); }  // presses the button by code, even if it isn't interactable

 protected:
  bool Listens(Gesture gesture) const override {
    return gesture == Gesture::Press || Widget::Listens(gesture);
  }
  void WhenTapped(const PointerEvent&) override {
    if (interactable) Click();
  }
};
