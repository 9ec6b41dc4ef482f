// The keys, mouse, touches and typed text of the current frame. The window and tests provide the input.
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
  Vec2 position{0};  // in screen pixels from the lower left corner
};

namespace Input {

inline constexpr int kMouse = -1;  // the pointer ID of the mouse; touches count from 0

// Pressed and Released are true for one frame, for every caller. A released key isn't held any more.
// Exception: if a key was pressed and released between two frames, all three are true, so that no quick press
// is lost.
bool Held(Key key);
bool Pressed(Key key);
bool Released(Key key);
// In this frame, keys were released although the player still holds them: the window has lost the focus, or a
// gamepad was disconnected.
bool TakenAway();
bool AnyHeld();  // includes mouse buttons and touches

Vec2 PointerPosition();   // the mouse, or the first touch
Vec2 MouseMovement();     // in this frame, even while the window holds the pointer or the player is away
bool IsAway();            // the player is using another window
float Wheel();            // steps of the mouse wheel in this frame; positive is up
bool HasMouse();          // a mouse has been moved or clicked
bool PointerIsSteered();  // by a gamepad, so the game has to draw it
bool WithGamepad();       // the player is using a gamepad, not keys, mouse or touches
const std::vector<Touch>& Touches();
const std::string& Typed();  // in this frame; "\b" deletes the previous character

// "Horizontal" and "Vertical": -1 to 1, from the keys A, D, W and S, the arrow keys or a stick. With keys,
// Axis() takes a third of a second to reach the full value or return to 0. RawAxis() changes immediately.
float Axis(std::string_view name);
float RawAxis(std::string_view name);

// The label of a letter key, for hints. Keys are named after their position on a US keyboard, so with a
// French one, this returns "Z" for Key::W.
std::string LetterOn(Key key);

// Hides the pointer and keeps it in the middle of the window, for looking around with the mouse.
void HoldPointer(bool hold);
bool PointerIsHeld();

// The keys that control the match: only those pressed while the window holds the pointer. When it stops
// holding it, because a page covers the match, no key is held any more, but none is reported as released.
namespace InPlay {
bool Held(Key key);
bool Pressed(Key key);
bool Released(Key key);
}

// Used by the window, to say what LetterOn() returns. An empty result stands for the US keyboard's letter.
void SetLetters(std::function<std::string(Key)> letterOn);

// Used by the window and by tests to report input since the last frame.
void FeedKey(Key key, bool down);
void FeedPointer(Vec2 position);
void SteerPointer(Vec2 position);
void FeedMouseMovement(Vec2 movement);
void FeedWheel(float notches);
void FeedTouch(int id, bool down, Vec2 position);
void FeedText(std::string_view text);
void FeedStick(Vec2 position);
void FeedDevice(bool gamepad);  // whether the player is using a gamepad
void TakeAway();                // releases everything, because the window has lost the focus
void Return();                  // the window has the focus again
void TakeAway(Key key);         // releases one key, because its gamepad was disconnected

}
