/*
 * Collects input as it arrives and shows it to the game one frame at a time. The Feed methods
 * write to `fed` and `fingers`; BeginFrame, which the first such input registers with the frame,
 * moves this into `seen`, `inPlay` and `touches`. The queries for keys, text and touches read
 * those, so their answers stay the same throughout a frame. The pointer, the stick and the device
 * flags skip this step and change at once. All of this is shared state without locks, so feeding
 * and reading must not run at the same time.
 */
#include "engine/input/input.h"

#include <bitset>

#include "engine/input/left_button.h"
#include "engine/scene/frame.h"
#include "engine/time/time.h"

namespace {

using Keys = std::bitset<static_cast<std::size_t>(Key::Count)>;

std::size_t Index(Key key) {
  return static_cast<std::size_t>(key);
}

struct KeyState {
  Keys held, pressed, released;
};
// `fed` collects input for the next frame, `seen` is the input of the current one.
struct State : KeyState {
  Vec2 movement{0};
  float wheel = 0;
  bool takenAway = false;
  std::string typed;
  std::vector<Input::ButtonChange> leftButton;
};
State fed, seen;
KeyState inPlay;

struct Finger {
  Touch touch;    // what the current frame sees
  Vec2 place{0};  // the newest position
  // `seen`: a frame has shown the finger. `lifted`: it is up, but its entry stays until a frame
  // has shown the end.
  bool seen = false, lifted = false;
};
std::vector<Finger> fingers;
std::vector<Touch> touches;

std::function<std::string(Key)> lettersOfKeyboard;
Vec2 pointer{0}, stick{0};
bool hasMouse = false, pointerHeld = false, steered = false, withGamepad = false, isAway = false;

// A touch that began and ended between two frames begins in this frame and ends in the next. It begins where
// the finger was put down, so that its later movement isn't lost, no matter how long the frame is.
void ShowTouches() {
  touches.clear();
  std::erase_if(fingers, [](const Finger& finger) { return finger.touch.phase == TouchPhase::Ended; });
  for (Finger& finger : fingers) {
    Touch& touch = finger.touch;
    // A new finger skips this once and is shown as FeedTouch made it: begun, at its first
    // position.
    if (std::exchange(finger.seen, true)) {
      const bool moved = std::exchange(touch.position, finger.place) != finger.place;
      touch.phase = finger.lifted ? TouchPhase::Ended : moved ? TouchPhase::Moved : TouchPhase::Still;
    }
    touches.push_back(touch);
  }
}

struct KeyAxis {
  std::string_view name;
  std::array<Key, 2> forth, back;
  float Vec2::* stick;
  float value = 0;  // moves gradually towards Target()

  float Target() const {
    const auto held = [](const std::array<Key, 2>& keys) {
      return Input::Held(keys[0]) || Input::Held(keys[1]) ? 1.0f : 0.0f;
    };
    return held(forth) - held(back);
  }
  void Move(float seconds) {
    constexpr float kSpeed = 3;  // per second
    const float target = Target();
    if (target * value < 0) value = 0;  // changing direction takes effect immediately
    // At this speed, a key takes a third of a second to bring the value from 0 to 1.
    value = MoveTowards(value, target, kSpeed * seconds);
  }
};
std::array axes{KeyAxis{"Horizontal", {Key::D, Key::Right}, {Key::A, Key::Left}, &Vec2::x},
                KeyAxis{"Vertical", {Key::W, Key::Up}, {Key::S, Key::Down}, &Vec2::y}};

float ReadAxis(std::string_view name, float (*ofKeys)(const KeyAxis&)) {
  for (const KeyAxis& axis : axes) {
    // Keys and stick add up, so the sum is limited: 1 from a key and 0.5 from the stick give 1.
    if (axis.name == name) return std::clamp(stick.*axis.stick + ofKeys(axis), -1.0f, 1.0f);
  }
  return 0;
}

void ShowKeysInPlay() {
  // A key comes into play by being pressed while the pointer is held, and stays so until released.
  // One that was already down when the hold began doesn't count until it is pressed again. Letting
  // go of the pointer empties the set without reporting releases.
  const Keys own = pointerHeld ? inPlay.held | seen.pressed : Keys();
  inPlay = {own & seen.held, own & seen.pressed, own & seen.released};
}

void BeginFrame() {
  // A key that went down and up between two frames counts as held for one frame, so that Held
  // agrees with Pressed. This must run before the next lines empty both sets.
  seen.held = fed.held | (fed.pressed & fed.released);
  seen.pressed = std::exchange(fed.pressed, {});
  seen.released = std::exchange(fed.released, {});
  seen.leftButton = std::exchange(fed.leftButton, {});
  seen.movement = std::exchange(fed.movement, {0, 0});
  seen.wheel = std::exchange(fed.wheel, 0.0f);
  seen.takenAway = std::exchange(fed.takenAway, false);
  std::swap(seen.typed, fed.typed);
  fed.typed.clear();
  ShowKeysInPlay();
  ShowTouches();
  // Reads the keys through Input::Held, so `seen` must be filled by now.
  for (KeyAxis& axis : axes) axis.Move(Time::RealFrameTime());
}

void NoteLeftButton(bool down) {
  auto& changes = fed.leftButton;
  // Keeps at most one press per frame: down, up, down, up is noted as down, up. A release that
  // comes before the press, from an earlier click, is kept too.
  const bool wasPressed = std::ranges::any_of(changes, &Input::ButtonChange::down);
  if (!wasPressed || (!down && changes.back().down)) changes.push_back({pointer, down});
}

// Registers the input with the frame when the first input arrives.
void Join() {
  static const bool joined = (Frame::AtInput(BeginFrame), true);
  (void)joined;
}

}

bool Input::Held(Key key) {
  return seen.held[Index(key)];
}
bool Input::Pressed(Key key) {
  return seen.pressed[Index(key)];
}
bool Input::Released(Key key) {
  return seen.released[Index(key)];
}
bool Input::InPlay::Held(Key key) {
  return inPlay.held[Index(key)];
}
bool Input::InPlay::Pressed(Key key) {
  return inPlay.pressed[Index(key)];
}
bool Input::InPlay::Released(Key key) {
  return inPlay.released[Index(key)];
}
bool Input::TakenAway() {
  return seen.takenAway;
}
bool Input::AnyHeld() {
  return seen.held.any() || !touches.empty();
}

Vec2 Input::PointerPosition() {
  // Without a mouse, the first touch serves as the pointer. Once a mouse button or pointer
  // position has been fed, touches no longer do, as `hasMouse` is never reset.
  return hasMouse || touches.empty() ? pointer : touches.front().position;
}
const std::vector<Input::ButtonChange>& Input::LeftButtonChanges() {
  return seen.leftButton;
}
Vec2 Input::MouseMovement() {
  return seen.movement;
}
bool Input::IsAway() {
  return isAway;
}
float Input::Wheel() {
  return seen.wheel;
}
bool Input::HasMouse() {
  return hasMouse;
}
bool Input::PointerIsSteered() {
  return steered && !pointerHeld;
}
bool Input::WithGamepad() {
  return withGamepad;
}
const std::vector<Touch>& Input::Touches() {
  return touches;
}
const std::string& Input::Typed() {
  return seen.typed;
}

float Input::Axis(std::string_view name) {
  return ReadAxis(name, [](const KeyAxis& axis) { return axis.value; });
}
float Input::RawAxis(std::string_view name) {
  return ReadAxis(name, [](const KeyAxis& axis) { return axis.Target(); });
}

std::string Input::LetterOn(Key key) {
  const std::string letter = lettersOfKeyboard ? lettersOfKeyboard(key) : "";
  // The fallback adds the key's number to 'A', so it suits only keys numbered from 0 in
  // alphabetical order.
  return letter.empty() ? std::string(1, static_cast<char>('A' + Index(key))) : letter;
}

void Input::HoldPointer(bool hold) {
  pointerHeld = hold;
}
bool Input::PointerIsHeld() {
  return pointerHeld;
}

void Input::FeedKey(Key key, bool down) {
  Join();
  if (key >= Key::MouseLeft) hasMouse = true;
  if (fed.held[Index(key)] == down) return;  // a held key that repeats
  fed.held[Index(key)] = down;
  if (key == Key::MouseLeft) NoteLeftButton(down);
  (down ? fed.pressed : fed.released)[Index(key)] = true;
}

void Input::FeedPointer(Vec2 position) {
  Join();
  hasMouse = true, steered = false;
  pointer = position;
}
void Input::SteerPointer(Vec2 position) {
  FeedPointer(position);
  // Must follow FeedPointer, which clears the flag.
  steered = true;
}

void Input::FeedMouseMovement(Vec2 movement) {
  Join();
  fed.movement += movement;
}

void Input::FeedWheel(float notches) {
  Join();
  fed.wheel += notches;
}

void Input::FeedTouch(int id, bool down, Vec2 position) {
  Join();
  steered = false;
  // Passes over lifted fingers: if an id is reused before the next frame, the new touch gets its
  // own entry.
  const auto known = std::find_if(fingers.begin(), fingers.end(), [id](const Finger& finger) {
    return finger.touch.id == id && !finger.lifted;
  });
  if (known == fingers.end()) {
    if (down) fingers.push_back({{id, TouchPhase::Began, position}, position});
    return;
  }
  known->place = position;
  known->lifted = !down;
}

void Input::FeedText(std::string_view text) {
  Join();
  fed.typed += text;
}

void Input::FeedStick(Vec2 position) {
  stick = position;
}

void Input::SetLetters(std::function<std::string(Key)> letterOn) {
  lettersOfKeyboard = std::move(letterOn);
}

void Input::FeedDevice(bool gamepad) {
  withGamepad = gamepad;
}

void Input::TakeAway() {
  Join();
  isAway = true;
  fed.takenAway = true;
  for (std::size_t key = 0; key < fed.held.size(); ++key) {
    // The check matters: FeedKey would set `hasMouse` for a mouse button even if it isn't held.
    if (fed.held[key]) FeedKey(static_cast<Key>(key), false);
  }
  // The next frame shows them as ended, except that a finger no frame has shown yet begins first
  // and ends one frame later.
  for (Finger& finger : fingers) finger.lifted = true;
  stick = {0, 0};
}
void Input::Return() {
  isAway = false;
}
void Input::TakeAway(Key key) {
  FeedKey(key, false);
  fed.takenAway = true;
}
