// Turns what the player does with keyboard, mouse, gamepads and touches into the engine's input.
#pragma once

#include <SDL.h>

#include "engine/input/input.h"

class Hands {
 public:
  Hands();
  ~Hands();

  void SetScreen(Vec2 window, Vec2 pixels);  // pixels may be denser than the window's own measure
  void Take(const SDL_Event& event);
  void TakeAway();   // what he holds: another window has come
  void EachFrame();  // what a stick goes on doing while it is held, and what the game wishes of the devices
  bool UseGamepad() const;  // within the last minutes

 private:
  struct Gamepad {
    SDL_GameController* device = nullptr;  // open
    Vec2 moving{0}, looking{0}, cross{0};  // y upwards
    std::map<int, Key> pressed;            // each button's key, which may change while it is held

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
  void OpenGamepad(int place);
  void CloseGamepad(SDL_JoystickID id);
  Gamepad* GamepadOf(SDL_JoystickID id);
  Vec2 Pushed(Vec2 Gamepad::*lever) const;
  void LookWithStick(Vec2 looking);
  void StepThroughMenu();
  static bool IsInMenu();
  void FollowField();

  Vec2 window_{1, 1}, pixels_{1, 1};
  std::map<SDL_JoystickID, Gamepad> gamepads_;
  std::vector<std::optional<SDL_FingerID>> fingers_;  // the place is the touch's id in the game
  std::optional<Uint64> gamepadUsed_;                 // milliseconds, when one was last
  double nextStep_ = 0;                               // when the cross or the stick leads on in a menu
  bool pointerHeld_ = false, typing_ = false, controlHeld_ = false, cursorShown_ = true;
};
