// A value that the player sets by dragging, from left to right.
#pragma once

#include "engine/ui/image.h"

class Slider : public Widget {
 public:
  Slider();

  bool interactable = true;
  Ref<Image> fill, handle;  // images that follow the value
  Event<float> OnChanged;   // raised by any change, during the call that causes it

  void SetRange(float lowest, float highest, bool wholeNumbers = false);  // 0 to 1 by default
  float Lowest() const { return lowest_; }
  float Highest() const { return highest_; }
  float Value() const { return value_; }
  void SetValue(float value);  // clamped to the range
  float Share() const { return InverseLerp(lowest_, highest_, value_); }

 protected:
  bool Listens(Gesture gesture) const override {
    return gesture != Gesture::Hover || Widget::Listens(gesture);
  }
  void WhenPressed(const PointerEvent& event) override { Follow(event); }
  void WhenDragged(const PointerEvent& event) override { Follow(event); }

 private:
  void Follow(const PointerEvent& event);
  void ShowValue();
  float lowest_ = 0, highest_ = 1, value_ = 0;
  bool wholeNumbers_ = false;
};
