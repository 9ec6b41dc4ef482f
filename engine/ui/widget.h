// The base class of widgets: a place on the screen, and events when a pointer touches it.
#pragma once

#include "engine/base/event.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/place.h"

struct PointerEvent {
  int pointer = 0;          // Input::kMouse or the ID of the touch
  Vec2 position{0};         // in screen pixels from the lower left corner
  Vec2 movement{0};         // in pixels, since the last event of this pointer
  bool wasDragged = false;  // it has moved too far for a tap since it was pressed
};

enum class Gesture { Hover, Press, Drag };

// Returns the component of this class on the object, or on its child with this name. Adds it if it is
// missing.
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

// The topmost widget under a pointer catches it. From there upwards, the nearest object that listens to the
// gesture receives the event, for all its widgets. Disabled widgets neither catch pointers nor listen.
//
// A plain Widget is an invisible area that can be touched.
class Widget : public Component {
 public:
  Widget() : Widget(true) {}

  Place& place;         // shared by all widgets of the object
  bool catchesPointer;  // false: pointers reach what is behind it. Default for texts and layouts

  Event<PointerEvent> OnEnter, OnLeave;
  Event<PointerEvent> OnDown, OnUp;
  Event<PointerEvent> OnTapped;  // released over the object on which it was pressed
  Event<PointerEvent> OnDragStarted, OnDragged, OnDragEnded;  // even while the pointer is outside the object

  ::Rect Rect() const { return RectOf(Owner()); }  // in units, relative to the pivot
  ::Rect ScreenRect() const { return ScreenRectOf(Owner()); }

  // The functions above, for this widget's object.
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

  // What the widget itself does, before the matching event is raised.
  virtual bool Listens(Gesture gesture) const;  // by default: whether the event has handlers
  virtual void WhenPressed(const PointerEvent& event) { (void)event; }
  virtual void WhenGrasped() {}  // a pointer was pressed that may drag this widget
  virtual void WhenTapped(const PointerEvent& event) { (void)event; }
  virtual void WhenDragStarted(const PointerEvent& event) { (void)event; }
  virtual void WhenDragged(const PointerEvent& event) { (void)event; }
  virtual void WhenDragEnded(const PointerEvent& event) { (void)event; }

 private:
  friend class PointerEvents;
};
