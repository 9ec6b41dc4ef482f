#include "game/widgets/gameplay_timer.h"

#include "engine/base/text.h"
#include "engine/scene/scene_object.h"
#include "engine/time/time.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"

void GameplayTimer::Init(float startTime, SceneObject* readyLook, float delay) {
  StopTimer("Hide");  // the previous countdown's timer would hide this one
  Owner().SetActive(true);
  time = startTime < 0 ? WholeTime() : startTime;
  hideDelay = delay;
  activated = true;
  if (readyLook) activeState = readyLook;
  if (activeState) activeState->SetActive(false);
  // This frame may be drawn before EachFrame is called, so show its first number now: "06" for 7 seconds.
  Show(static_cast<int>(std::nextafter(time, 0.0f)), time / WholeTime());
}

void GameplayTimer::Stop(bool resetTime) {
  StopTimer("Hide");
  activated = false;
  if (resetTime) time = 0;
  Hide();
}

void GameplayTimer::EachFrame() {
  if (!activated) return;
  time -= Time::FrameTime();
  if (time <= 0) return TimeOut();
  Show(static_cast<int>(time), time / WholeTime());
}

void GameplayTimer::TimeOut() {
  time = 0;
  activated = false;
  Show(0, 0);
  if (hideDelay <= 0) {
    Hide();
  } else if (std::isfinite(hideDelay)) {
    // This timer also runs while the pause hides the HUD.
    StartTimer("Hide", hideDelay, 0, &GameplayTimer::Hide);
  }
  OnTimerTimeout.Raise();
}

void GameplayTimer::Hide() {
  Owner().SetActive(false);
  if (activeState) activeState->SetActive(true);
}

void GameplayTimer::Show(int seconds, float share) {
  share = Clamp01(share);
  if (progressImage) progressImage->fill = inverse ? 1 - share : share;
  if (!currentValueText || seconds == shownSeconds_) return;
  shownSeconds_ = seconds;
  currentValueText->text = Format("{0:00}", seconds);
}
