// A countdown: a ring or bar that drains, with the whole seconds left. It shows itself while it runs.
#pragma once

#include "engine/base/event.h"
#include "engine/scene/component.h"

class Image;
class Text;

class GameplayTimer : public Component {
 public:
  Ref<Image> progressImage;
  Ref<Text> currentValueText;    // may be absent
  int InitialValue = 1;          // seconds: a full ring
  Ref<SceneObject> activeState;  // may be absent: the ready look, hidden while the timer is to be seen
  bool inverse = false;          // the ring fills

  Event<> OnTimerTimeout;  // the time has run out

  // A negative time means the whole one. An infinite delay leaves the timer standing at "00".
  void Init(float startTime, SceneObject* readyLook, float hideDelay);
  void Stop(bool resetTime);  // and hides it; raises nothing

  float CurrentTime() const { return time; }                                     // seconds left
  float InverseTime() const { return static_cast<float>(InitialValue) - time; }  // used up
  bool Activated() const { return activated; }                                   // it is counting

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
