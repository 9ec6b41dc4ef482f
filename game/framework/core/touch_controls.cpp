/*
 * Turns pointer events into named axes and buttons of the shared TouchInput, which
 * CrossPlatformInputManager reads. The stick keeps its axes until it is let go, while the pad
 * reports steps that last for one frame and also raises updateTouchPad. The controls clear their
 * state when they are disabled, so that nothing stays pressed or deflected.
 */
#include "game/framework/core/touch_controls.h"

#include "engine/input/input.h"
#include "engine/ui/input_field.h"
#include "engine/ui/pointer.h"
#include "game/framework/core/virtual_input.h"

namespace {

void SetAxes(const std::string& horizontal, const std::string& vertical, Vec2 value) {
  TouchInput& input = CrossPlatformInputManager::Touch();
  input.SetAxis(horizontal, value.x);
  input.SetAxis(vertical, value.y);
}

}

void TouchStick::WhenEnabled() {
  OnUp.Hear(this, &TouchStick::LetGo);
}

void TouchStick::WhenDisabled() {
  LetGo();
}

void TouchStick::WhenPressed(const PointerEvent& event) {
  Follow(event.position);
}
void TouchStick::WhenDragged(const PointerEvent& event) {
  Follow(event.position);
}

void TouchStick::Follow(Vec2 pixel) {
  const ::Rect area = ScreenRect();
  // ScreenRect is in pixels, radius in units. An area of 300 pixels for 150 units gives 2 pixels
  // per unit, so with a radius of 80, a finger 160 pixels from the centre gives full deflection.
  const float pixelsPerUnit = area.width > 0 && Rect().width > 0 ? area.width / Rect().width : 1;
  Vec2 offset = (pixel - area.Centre()) / (pixelsPerUnit * radius);
  // Keeps the direction but limits the length to 1, so that the handle stays within the radius.
  if (glm::length(offset) > 1) offset = Normalize(offset);
  SetAxes(horizontalAxis, verticalAxis, offset);
  if (handle) PlaceOf(*handle).position = offset * radius;
}

void TouchStick::LetGo() {
  SetAxes(horizontalAxis, verticalAxis, {});
  if (handle) PlaceOf(*handle).position = {};
}

void TouchButton::WhenEnabled() {
  OnUp.Hear(this, &TouchButton::LetGo);
}

void TouchButton::WhenDisabled() {
  // Cancel rather than Release, so that hiding a held button doesn't count as letting it go.
  CrossPlatformInputManager::Touch().Cancel(Name);
}

void TouchButton::WhenPressed(const PointerEvent&) {
  CrossPlatformInputManager::Touch().Press(Name);
}
void TouchButton::LetGo() {
  CrossPlatformInputManager::Touch().Release(Name);
}

void TouchPad::WhenEnabled() {
  OnUp.Hear(this, &TouchPad::OnPointerUp);
}

void TouchPad::WhenDisabled() {
  OnPointerUp({});
  HoldPointer(false);
}

// Releases the pointer while the player types into a text field, so that the keys don't control the game.
void TouchPad::EachFrame() {
  HoldPointer(CrossPlatformInputManager::Active() == CrossPlatformInputManager::Source::Hardware &&
              !InputField::Current() && IsUncovered());
  // Mouse steps go only to the event. In the touch axes, they would take precedence over the
  // hardware axes in ReadAxis.
  const Vec2 step = Input::MouseMovement() * sensitivity;
  if (holdsPointer && !Input::IsAway() && step != Vec2(0, 0))
    CrossPlatformInputManager::updateTouchPad.Raise(step.x, step.y);
}

void TouchPad::HoldPointer(bool hold) {
  // Passes on changes only, since EachFrame calls this in every frame.
  if (std::exchange(holdsPointer, hold) != hold) Input::HoldPointer(hold);
}

// True if no menu covers the pad. Other on-screen controls may cover it.
bool TouchPad::IsUncovered() const {
  const SceneObject* top = Pointer::ObjectAt(ScreenRect().Centre());
  const SceneObject* controls = Owner().Parent();
  return top && top->IsBelow(controls ? *controls : Owner());
}

void TouchPad::OnPointerDown(const PointerEvent&) {}

void TouchPad::OnPointerUp(const PointerEvent&) {
  SetAxes(horizontalAxis, verticalAxis, {});
}

void TouchPad::OnDrag(const PointerEvent& event) {
  const Vec2 step = event.movement * sensitivity;
  SetAxes(horizontalAxis, verticalAxis, step);
  wasMoved = true;
  CrossPlatformInputManager::updateTouchPad.Raise(step.x, step.y);
}

void TouchPad::AfterFrame() {
  // A frame without a drag resets the axes. Otherwise, a finger resting on the pad would leave its
  // last step in them.
  if (!std::exchange(wasMoved, false)) OnPointerUp({});
}
