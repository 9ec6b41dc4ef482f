// A simulated gamepad, which SDL treats as a real one.
#pragma once

#include <SDL.h>
#include <gtest/gtest.h>

class VirtualGamepad {
 public:
  VirtualGamepad() {
    SDL_InitSubSystem(SDL_INIT_GAMECONTROLLER);
    joystick_ = SDL_JoystickOpen(SDL_JoystickAttachVirtual(
        SDL_JOYSTICK_TYPE_GAMECONTROLLER, SDL_CONTROLLER_AXIS_MAX, SDL_CONTROLLER_BUTTON_MAX, 0));
    EXPECT_TRUE(joystick_) << SDL_GetError();
    // A new axis rests at 0, the middle of its range, which would count as a trigger pulled
    // halfway.
    for (const auto trigger : {SDL_CONTROLLER_AXIS_TRIGGERLEFT, SDL_CONTROLLER_AXIS_TRIGGERRIGHT})
      Push(trigger, -32768);  // not pressed
  }
  ~VirtualGamepad() {
    SDL_JoystickClose(joystick_);
    SDL_QuitSubSystem(SDL_INIT_GAMECONTROLLER);
  }
  VirtualGamepad(const VirtualGamepad&) = delete;
  VirtualGamepad& operator=(const VirtualGamepad&) = delete;

  SDL_JoystickID Id() const { return SDL_JoystickInstanceID(joystick_); }
  // Searches for the instance ID, which stays the same while indices shift. The gamepad must be
  // attached, or there is no match to end the search.
  int Index() const {  // its index among all gamepads; changes when others are removed
    int index = 0;
    while (SDL_JoystickGetDeviceInstanceID(index) != Id()) ++index;
    return index;
  }

  // SDL applies the new state at its next joystick update, not at once.
  void Press(SDL_GameControllerButton button) {
    SDL_JoystickSetVirtualButton(joystick_, button, SDL_PRESSED);
  }
  void Push(SDL_GameControllerAxis axis, Sint16 value) { SDL_JoystickSetVirtualAxis(joystick_, axis, value); }
  // Detaches the device but leaves the joystick open; the destructor closes it.
  void FallAsleep() { SDL_JoystickDetachVirtual(Index()); }

 private:
  SDL_Joystick* joystick_ = nullptr;
};
