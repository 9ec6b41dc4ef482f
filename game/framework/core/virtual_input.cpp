#include "game/framework/core/virtual_input.h"

#include "engine/time/time.h"

void TouchInput::SetAxis(const std::string& name, float value) {
  axes_[name] = value;
}

void TouchInput::Press(const std::string& name) {
  Button& button = buttons_[name];
  if (button.held) return;
  button.held = true;
  button.pressedIn = Time::FrameCount();
}

void TouchInput::Release(const std::string& name) {
  Button& button = buttons_[name];
  if (!button.held) return;
  button.held = false;
  button.releasedIn = Time::FrameCount();
}

float TouchInput::Axis(const std::string& name, bool) const {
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

HardwareInput::HardwareInput()
    : bindings{{"Jump", {Key::Space}},         {"Attack", {Key::MouseLeft}}, {"Fire2", {Key::MouseRight}},
               {"AttackMelee", {Key::V}},      {"AttackGrenade", {Key::G}},  {"Reload", {Key::R}},
               {"MedKit", {Key::H}},           {"ScoreBoard", {Key::Tab}},   {"Pause", {Key::Escape}},
               {"RotateToAttacker", {Key::F}}, {"Reverse", {Key::X}},        {"SuperRun", {Key::LeftShift}}} {
}

float HardwareInput::Axis(const std::string& name, bool) const {
  return Input::Axis(name);
}

namespace {
bool AnyOf(const HardwareInput& input, const std::string& name, bool (*test)(Key)) {
  const auto keys = input.bindings.find(name);
  return keys != input.bindings.end() && std::any_of(keys->second.begin(), keys->second.end(), test);
}
}

bool HardwareInput::Held(const std::string& name) const {
  return AnyOf(*this, name, Input::Held);
}
bool HardwareInput::Down(const std::string& name) const {
  return AnyOf(*this, name, Input::Pressed);
}
bool HardwareInput::Up(const std::string& name) const {
  return AnyOf(*this, name, Input::Released);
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

const VirtualInput& CrossPlatformInputManager::Current() {
  if (active == Source::Hardware) return Hardware();
  return Touch();
}

bool CrossPlatformInputManager::IsOff(const std::string& name) {
  return std::find(DisableButtons.begin(), DisableButtons.end(), name) != DisableButtons.end();
}

float CrossPlatformInputManager::GetAxis(const std::string& name) {
  return IsOff(name) ? 0 : Current().Axis(name, false);
}
float CrossPlatformInputManager::GetAxisRaw(const std::string& name) {
  return IsOff(name) ? 0 : Current().Axis(name, true);
}
bool CrossPlatformInputManager::GetButton(const std::string& name) {
  return !IsOff(name) && Current().Held(name);
}
bool CrossPlatformInputManager::GetButtonDown(const std::string& name) {
  return !IsOff(name) && Current().Down(name);
}
bool CrossPlatformInputManager::GetButtonUp(const std::string& name) {
  return !IsOff(name) && Current().Up(name);
}

void CrossPlatformInputManager::DisableEvent(const std::string& name) {
  if (!IsOff(name)) DisableButtons.push_back(name);
}

void CrossPlatformInputManager::EnableEvent(const std::string& name) {
  std::erase(DisableButtons, name);
}

void CrossPlatformInputManager::DisableEvents() {
  for (const char* name : {"Reverse", "SuperRun", "RotateToAttacker", "Input Button Reverse"})
    DisableButtons.push_back(name);
}
