/*
 * Finds the objects under pointers and turns touches and mouse input into the events of widgets.
 * Each frame, Run passes every touch and mouse change to Follow, which looks up the object under
 * the finger and then goes through Hover, Press, Drag and Release. These choose a receiver with
 * Listener, which climbs from the object that was hit, and report to it through Tell. The state of
 * the fingers is kept in one static list, which the queries in Pointer read too.
 */
#include "engine/ui/pointer.h"

#include "engine/input/input.h"
#include "engine/input/left_button.h"
#include "engine/ui/deliberate.h"
#include "engine/ui/hit_filter.h"
#include "engine/ui/input_field.h"
#include "engine/ui/placement.h"
#include "engine/ui/pointer_events.h"
#include "engine/ui/shown.h"

namespace {

constexpr float kDragThreshold = 10;     // pixels; a finger is never completely still
constexpr float kTapThreshold = 0.014f;  // share of the screen's height; for drags that would cancel a tap

bool CatchesPointer(const SceneObject& object) {
  bool catches = false;
  if (const Placement* placement = Placement::Find(object)) {
    EachWidget(*placement, [&](const Widget& widget) { catches |= widget.catchesPointer; });
  }
  return catches;
}

bool PassesFilters(const SceneObject& object, Vec2 screenPoint) {
  // A filter also decides for everything below its object, so a single refusal on the way up is
  // enough.
  for (const SceneObject* above = &object; above; above = above->Parent()) {
    for (const HitFilter* filter : above->GetAll<HitFilter>()) {
      if (filter->Enabled() && !filter->Accepts(screenPoint)) return false;
    }
  }
  return true;
}

}

struct PointerEvents::Finger {
  int id = 0;
  Vec2 position{0}, pressPosition{0};
  Vec2 toldPosition{0};               // the position that the last event reported
  Ref<SceneObject> under, entered;    // the topmost object, and the one that received OnEnter
  Ref<SceneObject> pressed, dragged;  // the objects that receive the press and the drag
  bool down = false, dragging = false;
  bool wentFar = false;  // since the press: too far for a tap
};

SceneObject* Pointer::ObjectAt(Vec2 screenPoint) {
  SceneObject* top = nullptr;
  EachShown([&](const ShownObject& shown) {
    if (!shown.clip.Contains(screenPoint)) return false;
    // Compares in the object's own units, so a rotated object is hit only within its real outline,
    // not in its bounding box.
    if (!shown.rect.Contains(shown.space.FromScreen(screenPoint))) return true;
    // Objects come from back to front, so the last match is the topmost one.
    if (CatchesPointer(shown.object) && PassesFilters(shown.object, screenPoint)) top = &shown.object;
    return true;
  });
  return top;
}

struct PointerQuery {
  template <class Test>
  static bool Any(Test test) {
    const auto& fingers = PointerEvents::Fingers();
    return std::any_of(fingers.begin(), fingers.end(), test);
  }
  static SceneObject* Control(SceneObject* from) { return PointerEvents::Listener(from, Gesture::Press); }
  static bool IsOver(const SceneObject& object) {
    return Any([&](const auto& finger) { return finger.under && finger.under->IsBelow(object); });
  }
  static bool IsDown(const SceneObject& object) {
    return Any([&](const auto& finger) {
      // The same condition that Release checks before a tap: the finger must still be over the
      // object that it pressed.
      return finger.pressed.Get() == &object && Control(finger.under.Get()) == &object;
    });
  }
};

SceneObject* Pointer::ControlAt(Vec2 screenPoint) {
  return PointerQuery::Control(ObjectAt(screenPoint));
}
bool Pointer::IsControl(SceneObject& object) {
  return PointerQuery::Control(&object) == &object;
}
std::vector<Pointer::Area> Pointer::AreasNear(Vec2 screenPoint, float distance) {
  const Rect near{screenPoint.x - distance, screenPoint.y - distance, 2 * distance, 2 * distance};
  std::vector<Area> areas;
  EachShown([&](const ShownObject& shown) {
    if (!shown.clip.Overlaps(near)) return false;
    // A bounding box, so for a rotated object the area is larger than what ObjectAt would accept.
    const Rect rect = shown.space.Around(shown.rect).Intersection(shown.clip);
    if (rect.Overlaps(near) && CatchesPointer(shown.object) && PassesFilters(shown.object, screenPoint))
      areas.push_back({rect, PointerQuery::Control(&shown.object)});
    return true;
  });
  return areas;
}
bool Pointer::IsOver(const SceneObject& object) {
  return PointerQuery::IsOver(object);
}
bool Pointer::IsDown(const SceneObject& object) {
  return PointerQuery::IsDown(object);
}

void PointerEvents::Run() {
  DoubleClicks::EachFrame();
  if (Input::Wheel() != 0) DoubleClicks::ForgetAll();
  // Do this first: if a tap elsewhere ends the edit, it must include everything that was typed before.
  if (InputField* field = InputField::Current()) Guarded(field, [&] { field->TakeTyping(); });
  for (std::size_t i = 0; i < Input::Touches().size(); ++i) {
    const Touch touch = Input::Touches()[i];
    Follow(touch.id, touch.position, touch.phase == TouchPhase::Began, touch.phase == TouchPhase::Ended);
  }
  if (!Input::HasMouse()) return;
  if (Input::PointerIsHeld()) {
    LetGoOfMouse();
    // The player is shooting. If a page opens meanwhile, the next shot may press something there.
    if (Input::Pressed(Key::MouseLeft)) DoubleClicks::Press(Input::PointerPosition());
  } else {
    // Replays each change at its own position, so a click that starts and ends within one frame
    // still arrives as a press and a release.
    for (const Input::ButtonChange& change : Input::LeftButtonChanges())
      Follow(Input::kMouse, change.position, change.down, !change.down);
    // Also needed without any change of the button: it keeps hovering and dragging up to date.
    Follow(Input::kMouse, Input::PointerPosition(), false, false);
  }
}

// The match may begin on its own while the player is pressing something. Ends that press without a tap,
// because the pointer is no longer visible.
void PointerEvents::LetGoOfMouse() {
  Finger& mouse = FingerOf(Input::kMouse);
  if (!mouse.down) return;
  // With nothing under the pointer, Release sends OnUp but no tap. A drag in progress still gets
  // its end.
  mouse.under = nullptr;
  Release(mouse);
}

std::vector<PointerEvents::Finger>& PointerEvents::Fingers() {
  static std::vector<Finger> fingers;
  return fingers;
}

PointerEvents::Finger& PointerEvents::FingerOf(int id) {
  auto& fingers = Fingers();
  const auto found = std::ranges::find(fingers, id, &Finger::id);
  if (found != fingers.end()) return *found;
  // May move the other fingers in memory, so a reference from an earlier call is valid only until
  // a new id appears.
  Finger& finger = fingers.emplace_back();
  finger.id = id;
  return finger;
}

void PointerEvents::Follow(int id, Vec2 position, bool wentDown, bool wentUp) {
  Finger& finger = FingerOf(id);
  finger.position = position;
  finger.under = Pointer::ObjectAt(position);
  // Comes before Press, so a touch enters an object before it presses it.
  Hover(finger);
  if (wentDown) Press(finger);
  // Comes before Release, so the last bit of movement is reported before the drag ends.
  if (finger.down) Drag(finger);
  if (wentUp && finger.down) Release(finger);
  if (wentUp && id != Input::kMouse) {  // a lifted finger isn't over anything
    finger.under = nullptr;
    Hover(finger);
  }
  // While the finger is down, Drag updates this instead, so that movement below the threshold
  // isn't lost.
  if (!finger.down) finger.toldPosition = position;
}

void PointerEvents::Hover(Finger& finger) {
  const Ref<SceneObject> now = Listener(finger.under.Get(), Gesture::Hover);
  if (now == finger.entered) return;
  // Stores the new object before any handler runs. The old one is always left before the new one
  // is entered.
  const Ref<SceneObject> before = std::exchange(finger.entered, now);
  Tell(before, finger, &Widget::OnLeave);
  Tell(now, finger, &Widget::OnEnter);
}

void PointerEvents::Press(Finger& finger) {
  finger.down = true, finger.dragging = finger.wentFar = false;
  finger.pressPosition = finger.toldPosition = finger.position;
  finger.pressed = Listener(finger.under.Get(), Gesture::Press);
  // A refused press can't tap, but it can still start a drag.
  if (!DoubleClicks::Press(finger.position)) finger.pressed = nullptr;
  finger.dragged = Listener(finger.under.Get(), Gesture::Drag);
  InputField* field = InputField::Current();
  // Also ends the edit if the press was refused or hit no control, because pressed is null then.
  if (field && finger.pressed != Ref<SceneObject>(&field->Owner())) field->SetFocused(false);
  if (finger.dragged) {
    // Happens at the press itself, before it is known whether the finger will move.
    EachWidget(*Placement::Find(*finger.dragged), [](Widget& widget) { widget.WhenGrasped(); });
  }
  Tell(finger.pressed, finger, &Widget::OnDown, &Widget::WhenPressed);
}

void PointerEvents::Drag(Finger& finger) {
  if (!finger.dragged) return;
  const float way = glm::distance(finger.position, finger.pressPosition);
  // At a height of 1080 pixels, this is 0.014 * 1080 = 15.12; below about 714 pixels, the minimum
  // of 10 applies.
  const float tapReach = std::max(kDragThreshold, kTapThreshold * Screen::Size().y);
  finger.wentFar |= way >= tapReach;
  if (!finger.dragging) {
    // The drag belongs to an object around the pressed one, so the press ends without a tap.
    const bool endsPress = finger.pressed && finger.pressed != finger.dragged;
    // At that height, 12 pixels start a drag on the pressed object itself, but not yet one that
    // would take the press from a button inside a scroll view. If both are the same object, the
    // press survives the drag and can still end in a tap, with wentFar in its event.
    if (way < (endsPress ? tapReach : kDragThreshold)) return;
    finger.dragging = true;
    if (endsPress) Tell(std::exchange(finger.pressed, nullptr), finger, &Widget::OnUp);
    // Reports the start where the finger went down, with no movement. After a press at x = 100 and
    // a first drag at 112, OnDragStarted gets 100, and the OnDragged that follows gets a movement
    // of 12, so nothing is skipped.
    const Vec2 position = std::exchange(finger.position, finger.pressPosition);
    Tell(finger.dragged, finger, &Widget::OnDragStarted, &Widget::WhenDragStarted);
    finger.position = position;
  }
  if (finger.position == finger.toldPosition) return;
  Tell(finger.dragged, finger, &Widget::OnDragged, &Widget::WhenDragged);
  finger.toldPosition = finger.position;
}

void PointerEvents::Release(Finger& finger) {
  finger.down = false;
  // Cleared before the handlers run, so IsDown is already false for them.
  const Ref<SceneObject> pressed = std::exchange(finger.pressed, nullptr);
  Tell(pressed, finger, &Widget::OnUp);
  // Looked up after OnUp, whose handlers may have changed which object listens.
  const bool stillOver = pressed && pressed == Ref<SceneObject>(Listener(finger.under.Get(), Gesture::Press));
  if (stillOver && !Input::TakenAway()) Tell(pressed, finger, &Widget::OnTapped, &Widget::WhenTapped);
  if (finger.dragging) Tell(finger.dragged, finger, &Widget::OnDragEnded, &Widget::WhenDragEnded);
  finger.dragged = nullptr, finger.dragging = false;
  if (finger.wentFar) DoubleClicks::Forget(finger.pressPosition);
}

SceneObject* PointerEvents::Listener(SceneObject* from, Gesture gesture) {
  for (SceneObject* object = from; object; object = object->Parent()) {
    bool listens = false;
    if (const Placement* placement = Placement::Find(*object)) {
      EachWidget(*placement, [&](const Widget& widget) { listens |= widget.Listens(gesture); });
    }
    // One listening widget is enough, but Tell then informs all enabled widgets of the object.
    if (listens) return object;
  }
  return nullptr;
}

void PointerEvents::Tell(const Ref<SceneObject>& object, Finger& finger, Happening happening, Hook hook) {
  // An object that was hidden or destroyed since it was stored gets no more events, not even
  // OnLeave or OnUp.
  if (!object || !object->Active()) return;
  const PointerEvent event{finger.id, finger.position, finger.position - finger.toldPosition, finger.wentFar};
  EachWidget(*Placement::Find(*object), [&](Widget& widget) {
    if (!widget.ActiveAndEnabled()) return;  // disabled by an earlier handler
    // The widget's own reaction comes before the handlers that others attached to its event.
    if (hook) Guarded(&widget, [&] { (widget.*hook)(event); });
    (widget.*happening).Raise(event);
  });
}
