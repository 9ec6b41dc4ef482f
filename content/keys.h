// The keys of the keyboard and the buttons of a gamepad, as pictures: what the player has in his hands is
// shown.
#pragma once

#include "content/pieces.h"

namespace Pieces {

bool OnTouchScreen();  // what is shown for fingers, else for keys

// Shows that one of the two, both beside each other, which tells of what he has in his hands.
void ShowForDevice(SceneObject& keys, SceneObject& gamepad);

// One of the keyboard's, drawn around a place in the middle of its parent.
inline constexpr float kKey = 76;
Image& KeyCap(SceneObject& parent, const std::string& letters, Vec2 middle, float width = kKey);

// What they do in a match, beside each other.
enum class KeyLine { Usual, Rare };
inline constexpr float kKeyLine = 130;  // its height
void AddKeyLine(SceneObject& parent, const Place& place, KeyLine which);

}
