// How buttons, toggles, sliders, bars and input fields look that have no picture of their own.
#pragma once

#include "engine/ui/image.h"
#include "engine/window/brush.h"

// The widgets of one object that are drawn, found in one pass.
struct DrawnWidgets {
  const Image* image = nullptr;
  const class Text* text = nullptr;
  const class Button* button = nullptr;
  const class Toggle* toggle = nullptr;
  const class InputField* field = nullptr;
  const class Slider* slider = nullptr;
  const class ScrollBar* bar = nullptr;

  explicit DrawnWidgets(const SceneObject& object);
};

// True when this was all there is to draw of the object's image.
bool PaintOwnLook(Brush& brush, const SceneObject& object, const DrawnWidgets& widgets, const Spot& spot);

// Less than 1 for what belongs to a control that can't be used now.
float OpacityByControl(const SceneObject& object);
