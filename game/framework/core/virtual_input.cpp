/*
 * Answers questions about named controls from two sources. On-screen controls write into
 * TouchInput, HardwareInput looks up keys in its bindings, and CrossPlatformInputManager combines
 * them: it filters out disabled names, then asks touch, then hardware if that is active. Touch
 * presses and releases are stored as frame numbers, so Down and Up hold for one frame without a
 * reset step.
 */
#include "game/framework/core/virtual_input.h"

#include "engine/time/time.h"

void TouchInput::SetAxis(const std::string& name, float value) {
  axes_[name] = value;
}

void TouchInput::Press(const std::string& name) {
  Button& button = buttons_[name];
  // A repeated press while held keeps the first frame, so Down isn't reported again.
  if (button.held) return;
  button.held = true;
  button.pressedIn = Time::FrameCount();
}

void TouchInput::Release(const std::string& name) {
  Button& button = buttons_[name];
  // Without a press there is nothing to release. This also keeps a Release after Cancel from being
  // reported by Up.
  if (!button.held) return;
  button.held = false;
  button.releasedIn = Time::FrameCount();
}

void TouchInput::Cancel(const std::string& name) {
  buttons_[name].held = false;
}

void TouchInput::Tap(const std::string& name) {
  Button& button = buttons_[name];
  // A tap in frame 100 makes Down true in frame 100 and Up in frame 101. It doesn't change what
  // Held returns.
  button.pressedIn = Time::FrameCount();
  button.releasedIn = button.pressedIn + 1;
}

float TouchInput::Axis(const std::string& name) const {
  // Names that were never set read as 0 and aren't added to the map.
  const auto found = axes_.find(name);
  return found == axes_.end() ? 0 : found->second;
}

bool TouchInput::Held(const std::string& name) const {
  const auto found = buttons_.find(name);
  return found != buttons_.end() && found->second.held;
}

bool TouchInput::Down(const std::string& name) const {
  const auto found = buttons_.find(name);
  return found != buttons_.end() && found->second.pressedIn == Time::FrameCount();
}

bool TouchInput::Up(const std::string& name) const {
  const auto found = buttons_.find(name);
  return found != buttons_.end() && found->second.releasedIn == Time::FrameCount();
}

namespace {

constexpr const char* kScoreBoard = "ScoreBoard";  // can also be opened during a pause

using Test = bool (*)(Key);
// A name without bindings gives false; otherwise, one matching key is enough. The score board uses
// the second test, so that its key also works while the pointer is free.
bool AnyOf(const HardwareInput& input, const std::string& name, Test inPlay, Test anywhere) {
  const auto keys = input.bindings.find(name);
  return keys != input.bindings.end() &&
         std::ranges::any_of(keys->second, name == kScoreBoard ? anywhere : inPlay);
}

}

HardwareInput::HardwareInput()
    : bindings{{"Jump", {Key::Space}},    {"Attack", {Key::MouseLeft}},  {"Fire2", {Key::MouseRight}},
               {"AttackMelee", {Key::V}}, {"AttackGrenade", {Key::G}},   {"Reload", {Key::R}},
               {"MedKit", {Key::H}},      {kScoreBoard, {Key::Tab}},     {"RotateToAttacker", {Key::F}},
               {"Reverse", {Key::X}},     {"SuperRun", {Key::LeftShift}}} {}

float HardwareInput::Axis(const std::string& name) const {
  // Without the pointer, the player is using a page, and moving the mouse there must not turn the
  // view.
  return Input::PointerIsHeld() ? Input::Axis(name) : 0;
}
float HardwareInput::RawAxis(const std::string& name) const {
  return Input::PointerIsHeld() ? Input::RawAxis(name) : 0;
}
bool HardwareInput::Held(const std::string& name) const {
  return AnyOf(*this, name, Input::InPlay::Held, Input::Held);
}
bool HardwareInput::Down(const std::string& name) const {
  return AnyOf(*this, name, Input::InPlay::Pressed, Input::Pressed);
}
bool HardwareInput::Up(const std::string& name) const {
  return AnyOf(*this, name, Input::InPlay::Released, Input::Released);
}

TouchInput& CrossPlatformInputManager::Touch() {
  static TouchInput input;
  return input;
}

HardwareInput& CrossPlatformInputManager::Hardware() {
  static HardwareInput input;
  return input;
}

void CrossPlatformInputManager::SwitchTo(Source source) {
  active = source;
}

bool CrossPlatformInputManager::IsOff(const std::string& name) {
  return std::find(DisableButtons.begin(), DisableButtons.end(), name) != DisableButtons.end();
}

// The members that ask can point to are virtual, so the same pointer works for both devices. Touch
// is asked whichever source is active.
bool CrossPlatformInputManager::Any(const std::string& name,
                                    bool (VirtualInput::*ask)(const std::string& name) const) {
  if (IsOff(name)) return false;
  return (Touch().*ask)(name) || (active == Source::Hardware && (Hardware().*ask)(name));
}

float CrossPlatformInputManager::ReadAxis(const std::string& name,
                                          float (VirtualInput::*ask)(const std::string& name) const) {
  if (IsOff(name)) return 0;
  const float touched = (Touch().*ask)(name);
  // Touch wins unless it reads 0: with 0.5 from touch and 1 from the keyboard, the result is 0.5,
  // not the sum.
  return touched == 0 && active == Source::Hardware ? (Hardware().*ask)(name) : touched;
}
float CrossPlatformInputManager::GetAxis(const std::string& name) {
  return ReadAxis(name, &VirtualInput::Axis);
}
float CrossPlatformInputManager::GetAxisRaw(const std::string& name) {
  return ReadAxis(name, &VirtualInput::RawAxis);
}
bool CrossPlatformInputManager::GetButton(const std::string& name) {
  return Any(name, &VirtualInput::Held);
}
bool CrossPlatformInputManager::GetButtonDown(const std::string& name) {
  return Any(name, &VirtualInput::Down);
}

// When the player switches to another window, all held keys count as released. Ignore that, so that a grenade
// they are holding isn't thrown. Only the score board closes.
bool CrossPlatformInputManager::GetButtonUp(const std::string& name) {
  return (name == kScoreBoard || !Input::TakenAway()) && Any(name, &VirtualInput::Up);
}

void CrossPlatformInputManager::DisableEvent(const std::string& name) {
  // Repeated calls add a single entry, so one EnableEvent undoes them.
  if (!IsOff(name)) DisableButtons.push_back(name);
}

void CrossPlatformInputManager::EnableEvent(const std::string& name) {
  const auto found = std::find(DisableButtons.begin(), DisableButtons.end(), name);
  // Removes one entry only. After two calls of DisableEvents, a name is listed twice and stays off
  // until the second EnableEvent.
  if (found != DisableButtons.end()) DisableButtons.erase(found);
}

void CrossPlatformInputManager::DisableEvents() {
  for (const char* name : {"Reverse", "SuperRun", "RotateToAttacker", "Input Button Reverse"})
    DisableButtons.push_back(name);
}
