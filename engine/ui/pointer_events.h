// Turns pointer input into the events of widgets.
#pragma once

#include "engine/ui/widget.h"

class PointerEvents {
 public:
  static void Run();  // once per frame

 private:
  struct Finger;
  using Happening = Event<PointerEvent> Widget::*;
  using Hook = void (Widget::*)(const PointerEvent&);

  static Finger& FingerOf(int id);
  static void Follow(int id, Vec2 position, bool wentDown, bool wentUp);
  static void LetGoOfMouse();
  static void Hover(Finger& finger);
  static void Press(Finger& finger);
  static void Drag(Finger& finger);
  static void Release(Finger& finger);

  // Returns the nearest object, from this one upwards, that listens to the gesture.
  static SceneObject* Listener(SceneObject* from, Gesture gesture);
  static void Tell(const Ref<SceneObject>& object, Finger& finger, Happening happening, Hook hook = nullptr);
  static std::vector<Finger>& Fingers();
  friend struct PointerQuery;
};
