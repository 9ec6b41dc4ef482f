/*
 * Closes the gamepads that are still open when their owner is destroyed.
 */
#include "engine/window/hands.h"

#include "engine/input/input.h"

Hands::~Hands() {
  for (SDL_GameController* gamepad : gamepads_) SDL_GameControllerClose(gamepad);
}

void Hands::Take(const SDL_Event&, Vec2, Vec2) {}
void Hands::EachFrame() {}
void Hands::TakeKey(const SDL_KeyboardEvent&) {}
