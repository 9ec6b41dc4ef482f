// A countdown: a ring or bar that drains, and the remaining seconds. Only visible while it runs.
#pragma once

#include "engine/base/event.h"
#include "engine/scene/component.h"

class Image;
class Text;

class GameplayTimer : public Component {
 public:
  Ref<Image> progressImage;
  Ref<Text> currentValueText;    // may be null
  int InitialValue = 1;          // seconds; the ring is full at this value
  Ref<SceneObject> activeState;  // shown instead of the timer while it isn't running; may be null
  bool inverse = false;          // the ring fills instead of draining

  Event<> OnTimerTimeout;  // the time is up

  // A negative startTime starts with InitialValue. An infinite hideDelay keeps the timer visible at "00".
  void Init(float startTime, SceneObject* readyLook, float hideDelay);
  void Stop(bool resetTime);  // also hides it; doesn't raise OnTimerTimeout

  float CurrentTime() const { return time; }  // seconds left
  // Seconds since the start, if it started with InitialValue.
  float InverseTime() const { return static_cast<float>(InitialValue) - time; }
  bool Activated() const { return activated; }  // whether it is running

 protected:
  void EachFrame() override;

 private:
  float WholeTime() const { return static_cast<float>(std::max(InitialValue, 1)); }
  void TimeOut();
  void Hide();
  void Show(int seconds, float share);

  float time = 0, hideDelay = 0.5f;
  bool activated = false;
  int shownSeconds_ = -1;
};
