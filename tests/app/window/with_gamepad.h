// A player who only has a gamepad.
#pragma once

#include <SDL.h>

#include "engine/input/input.h"
#include "engine/scene/find.h"
#include "engine/ui/canvas.h"
#include "engine/ui/pointer.h"
#include "engine/window/input/input_devices.h"
#include "game/framework/core/virtual_input.h"
#include "tests/support/hands.h"
#include "tests/support/virtual_gamepad.h"
#include "tests/support/world_test.h"

// Extends a test fixture with a virtual gamepad, so that tests can play and use menus as someone
// without mouse or keyboard would. Button and axis events are built by hand and given directly to
// the input devices, not to SDL's queue. Each is followed by a frame, in which the devices are
// updated before the world. Choose builds on the rest: it waits for a control, steers the
// selection to it and presses it.
template <class Base>
class WithGamepad : public Base {
 protected:
  template <class... Arguments>
  explicit WithGamepad(Arguments&&... arguments) : Base(std::forward<Arguments>(arguments)...) {
    CrossPlatformInputManager::SwitchTo(CrossPlatformInputManager::Source::Hardware);
    devices.SetScreen(Screen::Size(), Screen::Size());
    SDL_Event added{.type = SDL_CONTROLLERDEVICEADDED};
    // SDL identifies a gamepad by its index when it is added, but by its instance id in later
    // events.
    added.cdevice.which = gamepad.Index();
    devices.Take(added);
  }

  void Play(float seconds) {
    for (float played = 0; played < seconds; played += 0.02f) Next();
  }
  template <class Test>
  bool PlayUntil(Test test, float seconds = 40) {
    for (float played = 0; played < seconds && !test(); played += 0.02f) Next();
    // Asks once more, so that a success in the very last frame counts.
    return static_cast<bool>(test());
  }
  void Hold(SDL_GameControllerButton button, bool down = true) {
    SDL_Event event{.type = down ? SDL_CONTROLLERBUTTONDOWN : SDL_CONTROLLERBUTTONUP};
    event.cbutton.which = gamepad.Id();
    event.cbutton.button = static_cast<Uint8>(button);
    event.cbutton.state = down ? SDL_PRESSED : SDL_RELEASED;
    devices.Take(event);
    Next();
  }
  // Takes three frames: one with the button down, one with it up, and one more for the effects.
  void Press(SDL_GameControllerButton button) {
    Hold(button);
    Hold(button, false);
    Next();
  }
  void Push(SDL_GameControllerAxis axis, float share) {
    SDL_Event event{.type = SDL_CONTROLLERAXISMOTION};
    event.caxis.which = gamepad.Id();
    event.caxis.axis = static_cast<Uint8>(axis);
    // A share from -1 to 1 covers the axis: 0.5 becomes 16383.
    event.caxis.value = static_cast<Sint16>(share * 32767);
    devices.Take(event);
    Next();
  }

  // Moves the selection towards a control with the directional pad. Returns whether it gets there.
  bool GoTo(const SceneObject& control) {
    constexpr int kSteps = 24;
    for (int step = 0; step < kSteps; ++step) {
      const SceneObject* current = UnderPointer();
      if (current == &control) return true;
      const Vec2 at = Input::PointerPosition();
      const Rect rect = ScreenRectOf(control);
      // The way leads to the nearest point of the control. From (100, 50) to one that spans 300 to
      // 400 across and 0 to 80 upwards it is (200, 0), so the first press goes right.
      const Vec2 way = glm::clamp(at, rect.Min(), rect.Max()) - at;
      const bool sideways = std::abs(way.x) > std::abs(way.y);
      Press(ButtonTowards(way, sideways));
      // If the selection didn't move, nothing could be reached that way, so the other axis is
      // tried.
      if (UnderPointer() == current) Press(ButtonTowards(way, !sideways));
    }
    return false;
  }
  // Waits until the control is there and not covered, then selects and presses it.
  void Choose(const std::string& name) {
    ASSERT_TRUE(PlayUntil([&] { return CanPress(name); })) << name << " doesn't appear, or is covered";
    ASSERT_TRUE(GoTo(*FindByName(name))) << name << " can't be reached with the gamepad";
    Press(SDL_CONTROLLER_BUTTON_A);
  }
  static bool Shows(const char* name) { return FindByName(name) != nullptr; }

 private:
  static SDL_GameControllerButton ButtonTowards(Vec2 way, bool sideways) {
    if (sideways) return way.x < 0 ? SDL_CONTROLLER_BUTTON_DPAD_LEFT : SDL_CONTROLLER_BUTTON_DPAD_RIGHT;
    return way.y < 0 ? SDL_CONTROLLER_BUTTON_DPAD_DOWN : SDL_CONTROLLER_BUTTON_DPAD_UP;
  }
  static const SceneObject* UnderPointer() { return Pointer::ControlAt(Input::PointerPosition()); }
  void Next() {
    // Keeps the state of the previous frame, so that a release is noticed in exactly one frame.
    const bool wasHeld = std::exchange(isHeld, Input::PointerIsHeld());
    devices.EachFrame();
    // SDL sends this when the game releases the mouse.
    if (wasHeld && !isHeld) devices.Take({.type = SDL_MOUSEMOTION});
    WorldTest::PlayFrame();
  }
  bool isHeld = false;
  // Must stay above the devices: members are created in this order and destroyed in reverse, so
  // the gamepad exists for as long as they do.
  VirtualGamepad gamepad;
  InputDevices devices;
};
