// Draws buttons, toggles, sliders, bars and input fields that have no picture of their own.
#pragma once

#include "engine/ui/image.h"
#include "engine/window/widgets/brush.h"

// The widgets of one object that are drawn. Finds all of them in one pass.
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

// Returns true if nothing more needs to be drawn for the object's image.
bool PaintOwnLook(Brush& brush, const SceneObject& object, const DrawnWidgets& widgets, const Spot& spot);

// Less than 1 for everything that belongs to a control that can't be used at the moment.
float OpacityByControl(const SceneObject& object);
