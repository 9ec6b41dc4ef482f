// On-screen controls: a stick for moving, buttons, and a pad for looking around.
#pragma once

#include "engine/ui/widget.h"

// Follows the finger within its radius and sets the two movement axes.
class TouchStick : public Widget {
 public:
  std::string horizontalAxis = "Horizontal", verticalAxis = "Vertical";
  float radius = 80;        // units
  Ref<SceneObject> handle;  // moves with the finger

 protected:
  bool Listens(Gesture gesture) const override { return gesture != Gesture::Hover; }
  void WhenPressed(const PointerEvent& event) override;
  void WhenDragged(const PointerEvent& event) override;
  void WhenEnabled() override;
  void WhenDisabled() override;

 private:
  void Follow(Vec2 pixel);
  void LetGo();
};

class TouchButton : public Widget {
 public:
  std::string Name;  // the control that it presses

 protected:
  bool Listens(Gesture gesture) const override {
    return gesture != Gesture::Hover || Widget::Listens(gesture);
  }
  void WhenPressed(const PointerEvent& event) override;
  void WhenEnabled() override;
  void WhenDisabled() override;

 private:
  void LetGo();
};

// Dragging on this pad turns the view. Buttons forward their own drags to it, so that players can keep aiming
// with the finger that fires. A mouse turns the view without a press, as long as no menu covers the pad.
class TouchPad : public Widget {
 public:
  std::string horizontalAxis = "Mouse X", verticalAxis = "Mouse Y";
  float sensitivity = 1;

  void OnPointerDown(const PointerEvent& event);
  void OnPointerUp(const PointerEvent& event);
  void OnDrag(const PointerEvent& event);

 protected:
  bool Listens(Gesture gesture) const override { return gesture != Gesture::Hover; }
  void WhenDragged(const PointerEvent& event) override { OnDrag(event); }
  void WhenEnabled() override;
  void WhenDisabled() override;
  void EachFrame() override;
  void AfterFrame() override;

 private:
  void HoldPointer(bool hold);
  bool IsUncovered() const;
  bool holdsPointer = false;
  bool wasMoved = false;  // whether it was dragged in this frame; if not, both axes are reset to 0
};
