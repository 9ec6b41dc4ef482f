#include "engine/window/input/input_devices.h"

#include "engine/time/time.h"
#include "engine/ui/input_field.h"
#include "engine/ui/pointer.h"
#include "engine/ui/steps.h"
#include "engine/window/input/keyboard.h"

namespace {

constexpr float kStickRest = 0.18f;  // share of its range; a stick at rest is never exactly at 0
// Pixels per second with a full right stick, for looking around or pointing.
constexpr float kStickSpeed = 900;
constexpr Sint16 kTriggerPulled = 12000;  // from here on, a trigger counts as pressed; fully pressed is 32767
// How far the left stick must be pushed to move to the next control of a menu.
constexpr float kStickSteps = 0.6f;
constexpr double kFirstStep = 0.4, kStep = 0.12;  // seconds between two steps while a direction is held
constexpr double kOnceLetGo = std::numeric_limits<double>::infinity();

// A gamepad presses the default keys of the controls.
constexpr std::pair<SDL_GameControllerButton, Key> kButtons[] = {
    {SDL_CONTROLLER_BUTTON_A, Key::Space},
    {SDL_CONTROLLER_BUTTON_B, Key::V},
    {SDL_CONTROLLER_BUTTON_X, Key::R},
    {SDL_CONTROLLER_BUTTON_Y, Key::H},
    {SDL_CONTROLLER_BUTTON_LEFTSHOULDER, Key::G},
    {SDL_CONTROLLER_BUTTON_RIGHTSHOULDER, Key::F},
    {SDL_CONTROLLER_BUTTON_LEFTSTICK, Key::LeftShift},
    {SDL_CONTROLLER_BUTTON_RIGHTSTICK, Key::X},
    {SDL_CONTROLLER_BUTTON_BACK, Key::Tab},
    {SDL_CONTROLLER_BUTTON_START, Key::Escape},
    {SDL_CONTROLLER_BUTTON_DPAD_LEFT, Key::K},
    {SDL_CONTROLLER_BUTTON_DPAD_RIGHT, Key::J},
    {SDL_CONTROLLER_BUTTON_DPAD_DOWN, Key::C},
};
// In a menu, the lower button clicks, the right one goes back, and the directional pad moves from control to
// control.
constexpr std::pair<SDL_GameControllerButton, Key> kMenuButtons[] = {
    {SDL_CONTROLLER_BUTTON_A, Key::MouseLeft},
    {SDL_CONTROLLER_BUTTON_B, Key::Escape},
    {SDL_CONTROLLER_BUTTON_BACK, Key::Tab},
    {SDL_CONTROLLER_BUTTON_START, Key::Escape},
};
constexpr std::pair<SDL_GameControllerButton, Vec2> kCross[] = {
    {SDL_CONTROLLER_BUTTON_DPAD_LEFT, {-1, 0}},
    {SDL_CONTROLLER_BUTTON_DPAD_RIGHT, {1, 0}},
    {SDL_CONTROLLER_BUTTON_DPAD_UP, {0, 1}},
    {SDL_CONTROLLER_BUTTON_DPAD_DOWN, {0, -1}},
};

template <class Code, class Value, std::size_t count>
std::optional<Value> Find(const std::pair<Code, Value> (&pairs)[count], Code code) {
  for (const auto& [known, value] : pairs) {
    if (known == code) return value;
  }
  return {};
}

std::optional<Key> MouseKey(Uint8 button) {
  if (button == SDL_BUTTON_LEFT) return Key::MouseLeft;
  if (button == SDL_BUTTON_RIGHT) return Key::MouseRight;
  if (button == SDL_BUTTON_MIDDLE) return Key::MouseMiddle;
  return {};
}

float StickShare(Sint16 value) {
  const float share = static_cast<float>(value) / 32767, size = std::abs(share);
  return size < kStickRest ? 0 : std::copysign(std::min((size - kStickRest) / (1 - kStickRest), 1.0f), share);
}

// With some drivers, touchpads and drawing tablets report touches, too. Their fingers aren't on the screen.
bool IsPad(SDL_TouchID device) {
  const SDL_TouchDeviceType type = SDL_GetTouchDeviceType(device);
  return type == SDL_TOUCH_DEVICE_INDIRECT_ABSOLUTE || type == SDL_TOUCH_DEVICE_INDIRECT_RELATIVE;
}

}

InputDevices::InputDevices() {
  SDL_StopTextInput();
  Input::SetLetters(Keyboard::LetterOn);
}
InputDevices::~InputDevices() {
  Input::SetLetters({});
  for (const auto& [id, gamepad] : gamepads_) SDL_GameControllerClose(gamepad.device);
}

void InputDevices::SetScreen(Vec2 window, Vec2 pixels) {
  window_ = window, pixels_ = pixels;
}

Vec2 InputDevices::ToPixels(float x, float y) const {
  return Vec2(x, window_.y - y) * pixels_ / window_;
}

// Ignores movements of the mouse, because knocking against the table causes them, too.
void InputDevices::NoteDevice(const SDL_Event& event) {
  const bool isStick = event.type == SDL_CONTROLLERAXISMOTION && StickShare(event.caxis.value) != 0;
  if (isStick || event.type == SDL_CONTROLLERBUTTONDOWN) {
    gamepadUsed_ = SDL_GetTicks64();
    Input::FeedDevice(true);
  } else if (event.type == SDL_KEYDOWN || event.type == SDL_MOUSEBUTTONDOWN || event.type == SDL_FINGERDOWN) {
    Input::FeedDevice(false);
  }
}

bool InputDevices::IsGamepadInUse() const {
  constexpr Uint64 kPause = 300'000;  // milliseconds; most desktops turn the screen off after this time
  return gamepadUsed_ && SDL_GetTicks64() - *gamepadUsed_ < kPause;
}

bool InputDevices::HasTouchScreen() {
  for (int device = 0; device < SDL_GetNumTouchDevices(); ++device) {
    if (!IsPad(SDL_GetTouchDevice(device))) return true;
  }
  return false;
}

void InputDevices::Take(const SDL_Event& event) {
  NoteDevice(event);
  switch (event.type) {
    case SDL_KEYDOWN:
    case SDL_KEYUP:
      return TakeKey(event.key);
    case SDL_TEXTINPUT:
      if (!controlHeld_) Input::FeedText(event.text.text);
      return;
    case SDL_MOUSEMOTION:
      return TakeMouse(event.motion);
    case SDL_MOUSEBUTTONDOWN:
    case SDL_MOUSEBUTTONUP:
      if (const auto key = MouseKey(event.button.button))
        Input::FeedKey(*key, event.button.state == SDL_PRESSED);
      return;
    case SDL_MOUSEWHEEL:
      return Input::FeedWheel(event.wheel.preciseY);
    case SDL_FINGERDOWN:
    case SDL_FINGERMOTION:
    case SDL_FINGERUP:
      return TakeTouch(event.tfinger);
    case SDL_CONTROLLERDEVICEADDED:
      return OpenGamepad(event.cdevice.which);
    case SDL_CONTROLLERDEVICEREMOVED:
      return CloseGamepad(event.cdevice.which);
    case SDL_CONTROLLERBUTTONDOWN:
    case SDL_CONTROLLERBUTTONUP:
      return TakeButton(event.cbutton);
    case SDL_CONTROLLERAXISMOTION:
      return TakeAxis(event.caxis);
    default:
      return;
  }
}

// A finger may still be on the screen. It is forgotten, and counts again after it has been lifted and put
// down.
void InputDevices::TakeAway() {
  Input::TakeAway();
  fingers_.clear();
}

// Arabic and Russian keyboards have another letter on this key.
static bool IsV(const SDL_Keysym& key) {
  return key.sym == SDLK_v || (key.sym > 0x7F && key.scancode == SDL_SCANCODE_V);
}

void InputDevices::TakeKey(const SDL_KeyboardEvent& event) {
  const bool down = event.state == SDL_PRESSED;
  const SDL_Scancode code = event.keysym.scancode;
  if (const auto key = Keyboard::KeyAt(code)) Input::FeedKey(*key, down);
  controlHeld_ = (event.keysym.mod & KMOD_CTRL) && !(event.keysym.mod & KMOD_ALT);
  if (!down || !typing_) return;
  if (code == SDL_SCANCODE_BACKSPACE) Input::FeedText("\b");
  if (controlHeld_ && IsV(event.keysym)) {
    char* copied = SDL_GetClipboardText();
    Input::FeedText(copied);
    SDL_free(copied);
  }
}

void InputDevices::TakeMouse(const SDL_MouseMotionEvent& event) {
  const Vec2 density = pixels_ / window_;
  Input::FeedMouseMovement(Vec2(event.xrel, -event.yrel) * density);
  // SDL also reports the position of the mouse when the window stops holding it. If the player uses a
  // gamepad, they haven't moved the mouse.
  const bool wasMoved = event.xrel != 0 || event.yrel != 0 || !Input::WithGamepad();
  if (!pointerHeld_ && wasMoved)
    Input::FeedPointer(ToPixels(static_cast<float>(event.x), static_cast<float>(event.y)));
}

// The system identifies each touch by a new, long number. The game counts its touches from 0.
void InputDevices::TakeTouch(const SDL_TouchFingerEvent& event) {
  if (IsPad(event.touchId)) return;
  auto place = std::find(fingers_.begin(), fingers_.end(), event.fingerId);
  if (place == fingers_.end()) {
    if (event.type != SDL_FINGERDOWN) return;
    place = std::find(fingers_.begin(), fingers_.end(), std::nullopt);
    if (place == fingers_.end()) place = fingers_.emplace(fingers_.end());
    *place = event.fingerId;
  }
  const bool down = event.type != SDL_FINGERUP;
  const Vec2 position = ToPixels(event.x * window_.x, event.y * window_.y);
  Input::FeedTouch(static_cast<int>(place - fingers_.begin()), down, position);
  if (!down) place->reset();
}

void InputDevices::OpenGamepad(int index) {
  SDL_GameController* gamepad = SDL_GameControllerOpen(index);
  if (gamepad) gamepads_[SDL_JoystickInstanceID(SDL_GameControllerGetJoystick(gamepad))].device = gamepad;
}

// Releases all keys of the gamepad: the player may continue with another one.
void InputDevices::CloseGamepad(SDL_JoystickID id) {
  const auto gone = gamepads_.extract(id);
  if (!gone) return;
  for (const auto& [button, key] : gone.mapped().pressed) Input::TakeAway(key);
  SDL_GameControllerClose(gone.mapped().device);
}

// Null if the gamepad was disconnected. Before SDL reports that, it releases all buttons, which the player
// hasn't done.
InputDevices::Gamepad* InputDevices::GamepadOf(SDL_JoystickID id) {
  const auto found = gamepads_.find(id);
  const bool isThere = found != gamepads_.end() && SDL_GameControllerGetAttached(found->second.device);
  return isThere ? &found->second : nullptr;
}

void InputDevices::Gamepad::Press(int button, Key key) {
  if (pressed.emplace(button, key).second) Input::FeedKey(key, true);
}
void InputDevices::Gamepad::LetGo(int button) {
  if (const auto held = pressed.extract(button)) Input::FeedKey(held.mapped(), false);
}

void InputDevices::TakeButton(const SDL_ControllerButtonEvent& event) {
  Gamepad* const gamepad = GamepadOf(event.which);
  if (!gamepad) return;
  const bool down = event.state == SDL_PRESSED;
  const auto button = static_cast<SDL_GameControllerButton>(event.button);
  if (const auto way = Find(kCross, button))
    (way->x != 0 ? gamepad->cross.x : gamepad->cross.y) = down ? way->x + way->y : 0;
  if (!down) return gamepad->LetGo(button);
  if (const auto key = IsInMenu() ? Find(kMenuButtons, button) : Find(kButtons, button))
    gamepad->Press(button, *key);
}

// Whether buttons control a menu. Right after a player's death, nothing is under the pointer, so this is
// still false: a melee attack that comes too late mustn't open the pause page.
bool InputDevices::IsInMenu() {
  return !Input::PointerIsHeld() && Pointer::ObjectAt(Input::PointerPosition());
}

void InputDevices::TakeAxis(const SDL_ControllerAxisEvent& event) {
  Gamepad* const gamepad = GamepadOf(event.which);
  if (!gamepad) return;
  const auto pullTrigger = [&](Key key) {
    const int button = SDL_CONTROLLER_BUTTON_MAX + event.axis;
    event.value > kTriggerPulled ? gamepad->Press(button, key) : gamepad->LetGo(button);
  };
  switch (event.axis) {
    case SDL_CONTROLLER_AXIS_LEFTX:
      gamepad->moving.x = StickShare(event.value);
      break;
    case SDL_CONTROLLER_AXIS_LEFTY:
      gamepad->moving.y = -StickShare(event.value);
      break;
    case SDL_CONTROLLER_AXIS_RIGHTX:
      gamepad->looking.x = StickShare(event.value);
      break;
    case SDL_CONTROLLER_AXIS_RIGHTY:
      gamepad->looking.y = -StickShare(event.value);
      break;
    case SDL_CONTROLLER_AXIS_TRIGGERLEFT:
      return pullTrigger(Key::MouseRight);
    case SDL_CONTROLLER_AXIS_TRIGGERRIGHT:
      return pullTrigger(Key::MouseLeft);
    default:
      return;
  }
}

// Returns the largest value of all gamepads. A sum would be wrong, because some desktops list the same one
// twice.
Vec2 InputDevices::Pushed(Vec2 Gamepad::* lever) const {
  Vec2 farthest{0};
  for (const auto& [id, gamepad] : gamepads_) {
    if (glm::length(gamepad.*lever) > glm::length(farthest)) farthest = gamepad.*lever;
  }
  return farthest;
}

void InputDevices::EachFrame() {
  if (Input::PointerIsHeld() != pointerHeld_) {
    pointerHeld_ = !pointerHeld_;
    nextStep_ = kOnceLetGo;  // the player may have died while running, so the stick must be released first
    SDL_SetRelativeMouseMode(pointerHeld_ ? SDL_TRUE : SDL_FALSE);
  }
  Input::FeedStick(pointerHeld_ ? Pushed(&Gamepad::moving) : Vec2(0));
  if (const Vec2 looking = Pushed(&Gamepad::looking); looking != Vec2(0, 0)) LookWithStick(looking);
  if (!pointerHeld_) StepThroughMenu();
  if (Input::PointerIsSteered() == cursorShown_) {
    cursorShown_ = !cursorShown_;
    SDL_ShowCursor(cursorShown_ ? SDL_ENABLE : SDL_DISABLE);
  }
  FollowField();
}

// The right stick looks around in a match, and moves the pointer in a menu.
void InputDevices::LookWithStick(Vec2 looking) {
  const Vec2 way = looking * kStickSpeed * Time::RealFrameTime();
  Input::FeedMouseMovement(way);
  if (!pointerHeld_) Input::SteerPointer(glm::clamp(Input::PointerPosition() + way, Vec2(0), pixels_));
}

// Moves from control to control, again and again while the directional pad or the stick is held.
void InputDevices::StepThroughMenu() {
  const Vec2 cross = Pushed(&Gamepad::cross), way = cross != Vec2(0) ? cross : Pushed(&Gamepad::moving);
  const bool isSideways = std::abs(way.x) >= std::abs(way.y);
  if (std::abs(isSideways ? way.x : way.y) < kStickSteps) {
    nextStep_ = 0;
    return;
  }
  const double now = Time::RealNow();
  if (now < nextStep_) return;
  nextStep_ = now + (nextStep_ == 0 ? kFirstStep : kStep);
  const Vec2 direction = isSideways ? Vec2(std::copysign(1, way.x), 0) : Vec2(0, std::copysign(1, way.y));
  Input::SteerPointer(StepFrom(Input::PointerPosition(), direction));
}

// While a text is edited, devices without a keyboard show one on the screen.
void InputDevices::FollowField() {
  const InputField* field = InputField::Current();
  if (typing_ == (field != nullptr)) return;
  typing_ = !typing_;
  if (!typing_) return SDL_StopTextInput();
  const Rect pixels = field->ScreenRect();
  const Vec2 density = window_ / pixels_;
  const SDL_Rect area{
      static_cast<int>(pixels.x * density.x), static_cast<int>((pixels_.y - pixels.Max().y) * density.y),
      static_cast<int>(pixels.width * density.x), static_cast<int>(pixels.height * density.y)};
  SDL_SetTextInputRect(&area);
  SDL_StartTextInput();
}
