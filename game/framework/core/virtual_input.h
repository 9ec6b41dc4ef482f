// The game's controls by name, independent of the device: on-screen controls, keyboard and mouse, or gamepad.
#pragma once

#include "engine/base/event.h"
#include "engine/base/math.h"
#include "engine/input/input.h"

// The named axes and buttons of one kind of device.
class VirtualInput {
 public:
  virtual ~VirtualInput() = default;
  virtual float Axis(const std::string& name) const = 0;
  virtual float RawAxis(const std::string& name) const = 0;  // without smoothing of key presses
  virtual bool Held(const std::string& name) const = 0;
  virtual bool Down(const std::string& name) const = 0;  // pressed in this frame
  virtual bool Up(const std::string& name) const = 0;    // released in this frame
};

// The state set by the on-screen controls.
class TouchInput : public VirtualInput {
 public:
  void SetAxis(const std::string& name, float value);
  void Press(const std::string& name);
  void Release(const std::string& name);
  void Cancel(const std::string& name);  // no longer held, but Up doesn't report a release
  void Tap(const std::string& name);     // pressed in this frame and released in the next one

  float Axis(const std::string& name) const override;
  float RawAxis(const std::string& name) const override { return Axis(name); }
  bool Held(const std::string& name) const override;
  bool Down(const std::string& name) const override;
  bool Up(const std::string& name) const override;

 private:
  struct Button {
    bool held = false;
    int pressedIn = -1, releasedIn = -1;  // frames
  };
  std::unordered_map<std::string, float> axes_;
  std::unordered_map<std::string, Button> buttons_;
};

// Keyboard, mouse and gamepad. The bindings can be changed. Except for the score board's key, they only work
// while the window holds the pointer: otherwise, the player is using a page that covers the match.
class HardwareInput : public VirtualInput {
 public:
  HardwareInput();
  std::unordered_map<std::string, std::vector<Key>> bindings;

  float Axis(const std::string& name) const override;
  float RawAxis(const std::string& name) const override;
  bool Held(const std::string& name) const override;
  bool Down(const std::string& name) const override;
  bool Up(const std::string& name) const override;
};

class CrossPlatformInputManager {
 public:
  enum class Source { Touch, Hardware };  // Hardware: in addition to the on-screen controls

  static float GetAxis(const std::string& name);
  static float GetAxisRaw(const std::string& name);
  static bool GetButton(const std::string& name);
  static bool GetButtonDown(const std::string& name);
  static bool GetButtonUp(const std::string& name);

  // Disabled names read as 0 and as not pressed.
  inline static std::vector<std::string> DisableButtons;
  static void DisableEvent(const std::string& name);
  static void EnableEvent(const std::string& name);
  static void DisableEvents();  // disables four names; each call needs its own EnableEvent calls

  inline static Event<float, float> updateTouchPad;  // raised when the view turns: horizontal, vertical

  static void SwitchTo(Source source);
  static Source Active() { return active; }
  static TouchInput& Touch();  // the on-screen controls write here
  static HardwareInput& Hardware();

 private:
  static bool IsOff(const std::string& name);
  static float ReadAxis(const std::string& name, float (VirtualInput::*ask)(const std::string& name) const);
  static bool Any(const std::string& name, bool (VirtualInput::*ask)(const std::string& name) const);
  inline static Source active = Source::Touch;
};
