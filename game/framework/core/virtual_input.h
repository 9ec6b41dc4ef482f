// The game's controls by name, whoever works them: on-screen controls, keyboard and mouse, or a gamepad.
#pragma once

#include "engine/base/event.h"
#include "engine/base/math.h"
#include "engine/input/input.h"

// Named axes and buttons as one kind of device gives them.
class VirtualInput {
 public:
  virtual ~VirtualInput() = default;
  virtual float Axis(const std::string& name) const = 0;
  virtual float RawAxis(const std::string& name) const = 0;  // without the keys' smoothing
  virtual bool Held(const std::string& name) const = 0;
  virtual bool Down(const std::string& name) const = 0;  // in this frame, as is Up
  virtual bool Up(const std::string& name) const = 0;
};

// What the on-screen controls have set.
class TouchInput : public VirtualInput {
 public:
  void SetAxis(const std::string& name, float value);
  void Press(const std::string& name);
  void Release(const std::string& name);
  void Cancel(const std::string& name);  // no longer held, though nobody has let go of it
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

// Keyboard, gamepad and mouse; the bindings can be changed. They count while the window holds the pointer: at
// other times they are there for the page that lies over the match.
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
  enum class Source { Touch, Hardware };  // the second one counts beside the on-screen controls

  static float GetAxis(const std::string& name);
  static float GetAxisRaw(const std::string& name);
  static bool GetButton(const std::string& name);
  static bool GetButtonDown(const std::string& name);
  static bool GetButtonUp(const std::string& name);

  // Names that are switched off read as 0 and as not pressed.
  inline static std::vector<std::string> DisableButtons;
  static void DisableEvent(const std::string& name);
  static void EnableEvent(const std::string& name);
  static void DisableEvents();  // four at once; twice called, it takes two EnableEvent to bring one back

  inline static Event<float, float> updateTouchPad;  // each step of looking around: horizontal, vertical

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
