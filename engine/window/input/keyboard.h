// The keys of the player's keyboard. Their names stand for positions on a US keyboard, so that the keys for
// moving are in the same place on every keyboard.
#pragma once

#include <SDL.h>

#include "engine/input/input.h"

namespace Keyboard {

std::optional<Key> KeyAt(SDL_Scancode code);  // empty if the engine doesn't know this key
std::string LetterOn(Key key);                // for Input::SetLetters()

}
