// Turns what the player does with keyboard, mouse, gamepads and touches into the engine's input.
#pragma once

#include <SDL.h>

#include "engine/base/math.h"

class Hands {
 public:
  ~Hands();
  void Take(const SDL_Event& event, Vec2 windowSize, Vec2 pixels);  // pixels may be denser than the window
  void EachFrame();  // what a gamepad's sticks go on doing while they are held

 private:
  void TakeKey(const SDL_KeyboardEvent& event);
  std::vector<SDL_GameController*> gamepads_;
};
