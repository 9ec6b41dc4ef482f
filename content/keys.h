// Pictures of keyboard keys and gamepad buttons, for hints. They match the device that the player is using.
#pragma once

#include "content/pieces.h"

namespace Pieces {

bool OnTouchScreen();  // whether to show hints for touch input instead of keys

// Shows only one of these two objects: `gamepad` while the player uses a gamepad, else `keys`.
void ShowForDevice(SceneObject& keys, SceneObject& gamepad);

// Adds a key of the keyboard. `middle` is its distance from the parent's middle.
inline constexpr float kKey = 76;
Image& KeyCap(SceneObject& parent, const std::string& letters, Vec2 middle, float width = kKey);

// Adds a line of keys, each with what it does in a match: either the usual ones or those rarely needed.
enum class KeyLine { Usual, Rare };
inline constexpr float kKeyLine = 130;  // the line's height
void AddKeyLine(SceneObject& parent, const Place& place, KeyLine which);

}
