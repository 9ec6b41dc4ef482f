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
  Vec2 ToPixels(float x, float y) const;
  void NoteDevice(const SDL_Event& event);
  void TakeKey(const SDL_KeyboardEvent& event);
  void TakeMouse(const SDL_MouseMotionEvent& event);
  void TakeTouch(const SDL_TouchFingerEvent& event);
  void TakeButton(const SDL_ControllerButtonEvent& event);
  void TakeAxis(const SDL_ControllerAxisEvent& event);
  void PullTrigger(Key key, bool& held, Sint16 value);
  void OpenGamepad(int place);
  void CloseGamepad(SDL_JoystickID id);
  void LookWithStick();
  void StepThroughMenu();
  static bool IsInMenu();
  void FollowField();

  Vec2 window_{1, 1}, pixels_{1, 1};
  std::vector<SDL_GameController*> gamepads_;
  std::vector<std::optional<SDL_FingerID>> fingers_;  // the place is the touch's id in the game
  Vec2 moving_{0}, looking_{0}, cross_{0};            // the gamepad's, y upwards
  std::map<Uint8, Key> pressedBy_;                    // each button's key, which may change while it is held
  std::optional<Uint64> gamepadUsed_;                 // milliseconds, when it was last
  double nextStep_ = 0;                               // when the cross or the stick leads on in a menu
  bool leftTrigger_ = false, rightTrigger_ = false;
  bool pointerHeld_ = false, typing_ = false, controlHeld_ = false, cursorShown_ = true;
};
