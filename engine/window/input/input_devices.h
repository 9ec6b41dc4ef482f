// Converts what the player does with keyboard, mouse, gamepads and touches to the engine's input.
#pragma once

#include <SDL.h>

#include "engine/input/input.h"

class InputDevices {
 public:
  InputDevices();
  ~InputDevices();

  void SetScreen(Vec2 window, Vec2 pixels);  // its size in the window's units and in pixels
  void Take(const SDL_Event& event);
  void TakeAway();  // releases everything, because another window has the focus
  // Continues movements while a stick is held. Also holds or shows the pointer as the game has requested.
  void EachFrame();
  bool IsGamepadInUse() const;  // whether one was used in the last minutes
  static bool HasTouchScreen();

 private:
  struct Gamepad {
    SDL_GameController* device = nullptr;  // an open device
    Vec2 moving{0}, looking{0}, cross{0};  // y points upwards
    std::map<int, Key> pressed;  // the key of each held button; the assignment can change while it is held

    void Press(int button, Key key);
    void LetGo(int button);
  };

  Vec2 ToPixels(float x, float y) const;
  void NoteDevice(const SDL_Event& event);
  void TakeKey(const SDL_KeyboardEvent& event);
  void TakeMouse(const SDL_MouseMotionEvent& event);
  void TakeTouch(const SDL_TouchFingerEvent& event);
  void TakeButton(const SDL_ControllerButtonEvent& event);
  void TakeAxis(const SDL_ControllerAxisEvent& event);
  void OpenGamepad(int index);
  void CloseGamepad(SDL_JoystickID id);
  Gamepad* GamepadOf(SDL_JoystickID id);
  Vec2 Pushed(Vec2 Gamepad::* lever) const;
  void LookWithStick(Vec2 looking);
  void StepThroughMenu();
  static bool IsInMenu();
  void FollowField();

  Vec2 window_{1, 1}, pixels_{1, 1};
  std::map<SDL_JoystickID, Gamepad> gamepads_;
  std::vector<std::optional<SDL_FingerID>> fingers_;  // the index is the ID of the touch in the game
  std::optional<Uint64> gamepadUsed_;                 // when one was last used, in milliseconds
  double nextStep_ = 0;  // when a held direction moves on to the next control of a menu
  bool pointerHeld_ = false, typing_ = false, controlHeld_ = false, cursorShown_ = true;
};
