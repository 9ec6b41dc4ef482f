// What all widgets share: a place on the screen, and events when a pointer touches them.
#pragma once

#include "engine/base/event.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/place.h"

struct PointerEvent {
  int pointer = 0;          // Input::kMouse or the touch's id
  Vec2 position{0};         // in screen pixels from the lower left, as is the movement
  Vec2 movement{0};         // since the last event of this pointer
  bool wasDragged = false;  // since it went down
};

enum class Gesture { Hover, Press, Drag };

// The component of this class on the object, or on its child of this name; made when missing.
//   With<Image>(*view.panel).tint = Color::Black;
//   view.btnBattle->Child<Text>("Label").text = "Battle";
template <class T>
T& With(SceneObject& object) {
  T* found = object.Get<T>();
  return found ? *found : object.Add<T>();
}
template <class T>
T& Child(SceneObject& object, const std::string& name) {
  SceneObject* child = object.FindChild(name);
  return With<T>(child ? *child : object.AddChild(name));
}

// The topmost widget under a pointer catches it. From there the nearest object upwards that listens to the
// gesture takes it, for all its widgets. Disabled widgets neither catch nor listen.
//
// A plain Widget is an invisible area that can be touched.
class Widget : public Component {
 public:
  Widget() : Widget(true) {}

  Place& place;         // shared by all widgets of the object
  bool catchesPointer;  // off: whatever lies behind gets it. Texts and layouts start with it off

  Event<PointerEvent> OnEnter, OnLeave;
  Event<PointerEvent> OnDown, OnUp;
  Event<PointerEvent> OnTapped;  // released over the object on which it went down
  Event<PointerEvent> OnDragStarted, OnDragged, OnDragEnded;  // these stay with the object, also outside it

  ::Rect Rect() const { return RectOf(Owner()); }  // in units, from the pivot
  ::Rect ScreenRect() const { return ScreenRectOf(Owner()); }

  // As the functions of the same names above, for this widget's object.
  template <class T>
  T& With() const {
    return ::With<T>(Owner());
  }
  template <class T>
  T& Child(const std::string& name) const {
    return ::Child<T>(Owner(), name);
  }

 protected:
  explicit Widget(bool catchesPointer);

  // What a widget does by itself, before the event of the same moment is raised.
  virtual bool Listens(Gesture gesture) const;  // the base's answer: whether anyone added a handler
  virtual void WhenPressed(const PointerEvent& event) { (void)event; }
  virtual void WhenGrasped() {}  // a pointer went down that may drag this widget
  virtual void WhenTapped(const PointerEvent& event) { (void)event; }
  virtual void WhenDragStarted(const PointerEvent& event) { (void)event; }
  virtual void WhenDragged(const PointerEvent& event) { (void)event; }
  virtual void WhenDragEnded(const PointerEvent& event) { (void)event; }

 private:
  friend class PointerEvents;
};
