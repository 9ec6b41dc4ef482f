// Acts like the player's hands. Everything goes through the input system, so covered buttons can't be
// pressed.
#pragma once

#include "engine/input/input.h"
#include "engine/ui/input_field.h"

// Something to touch in its centre: a scene object, a component on it, or a reference to either.
class Target {
 public:
  Target(const SceneObject& object) : object(object) {}
  Target(const Component& component) : object(component.Owner()) {}
  template <class T>
  Target(const Ref<T>& reference) : Target(*reference) {}
  const SceneObject& object;
};

void Tap(const Target& target);            // pressed in one frame, released in the next
void DoubleClick(const Target& target);    // the second click hits whatever is there by then
void Drag(const Target& target, Vec2 by);  // in screen pixels, over several frames
void Press(Key key);                       // pressed in one frame, released in the next

bool CanPress(const std::string& name);  // a control with this name exists, is enabled and isn't covered
void Choose(const std::string& name);    // taps it as soon as it can be pressed

// Taps the field, types at the end of its text, and presses `end` to finish editing.
void Type(const Ref<InputField>& field, std::string_view text, Key end = Key::Return);
