// A button: an area that can be pressed. Its looks are the images and texts on and below its object.
#pragma once

#include "engine/ui/widget.h"

class Button : public Widget {
 public:
  bool interactable = true;  // off: taps are caught and lead to nothing
  Event<> OnClick;
  void Click() { OnClick.Raise(); }  // from code, whatever `interactable` says

 protected:
  bool Listens(Gesture gesture) const override {
    return gesture == Gesture::Press || Widget::Listens(gesture);
  }
  void WhenTapped(const PointerEvent&) override {
    if (interactable) Click();
  }
};
