// Keys, mouse, touches and typed text of this frame. The window feeds them, and so do the tests.
#pragma once

#include "engine/base/math.h"

// clang-format off
enum class Key {
  A, B, C, D, E, F, G, H, I, J, K, L, M, N, O, P, Q, R, S, T, U, V, W, X, Y, Z,
  Digit0, Digit1, Digit2, Digit3, Digit4, Digit5, Digit6, Digit7, Digit8, Digit9,
  F1, F2, F3, F4, F5, F6, F7, F8, F9, F10, F11, F12,
  Left, Right, Up, Down, Space, Return, Escape, Backspace, Tab, Delete, Insert, Home, End, PageUp, PageDown,
  LeftShift, RightShift, LeftControl, RightControl, LeftAlt, RightAlt,
  BackQuote, LeftBracket, RightBracket, Minus, Equals, Comma, Period, Slash, Backslash, Semicolon, Quote,
  MouseLeft, MouseRight, MouseMiddle,
  Count
};
// clang-format on

enum class TouchPhase { Began, Moved, Still, Ended };

struct Touch {
  int id = 0;
  TouchPhase phase = TouchPhase::Began;
  Vec2 position{0};  // in screen pixels from the lower left
};

namespace Input {

inline constexpr int kMouse = -1;  // the mouse's id among the pointers; touches count from 0

// True for one frame and for every reader. At a release the key is no longer held; but one that went down and
// up between two frames shows all three, so that no quick press is lost.
bool Held(Key key);
bool Pressed(Key key);
bool Released(Key key);
bool TakenAway();  // what was held, in this frame: it counts as released, but nobody has let go of it
bool AnyHeld();    // mouse buttons too

Vec2 PointerPosition();   // the mouse, or the first touch
Vec2 MouseMovement();     // in this frame, also while the window holds the pointer
float Wheel();            // notches of the mouse's wheel in this frame, upwards
bool HasMouse();          // one has been moved or pressed
bool PointerIsSteered();  // by a gamepad: the game shows where it stands
bool WithGamepad();       // he uses one now, and no keys, mouse or fingers
const std::vector<Touch>& Touches();
const std::string& Typed();  // in this frame; "\b" takes the character before it away

// "Horizontal" or "Vertical": -1 to 1 from A, D, W, S, the arrows or a stick. Keys take a third of a second
// from 0 to their full value and back; RawAxis() has it at once.
float Axis(std::string_view name);
float RawAxis(std::string_view name);

// The window keeps the pointer in its middle and hides it, for looking around with the mouse.
void HoldPointer(bool hold);
bool PointerIsHeld();

// The same for who plays: of his keys only those count that went down while the window held the pointer. When
// it frees it, for a page over the match, none is held any more; but he hasn't let go of any.
namespace InPlay {
bool Held(Key key);
bool Pressed(Key key);
bool Released(Key key);
}

// What has happened since the last frame.
void FeedKey(Key key, bool down);
void FeedPointer(Vec2 position);
void SteerPointer(Vec2 position);
void FeedMouseMovement(Vec2 movement);
void FeedWheel(float notches);
void FeedTouch(int id, bool down, Vec2 position);
void FeedText(std::string_view text);
void FeedStick(Vec2 position);
void FeedDevice(bool gamepad);  // that he has in his hands
void TakeAway();                // what he holds: the window has lost the focus
void TakeAway(Key key);         // this one alone: its gamepad has lost its line

}
