/*
 * Listens for landings and small impacts, which both start the same short tilt of the object,
 * however hard the fall was. FallEffect turns it step by step, while AfterFrame draws position and
 * rotation back to the pose that WhenStarted stored, so the object must be in its resting pose by
 * then.
 */
#include "game/match/player/delay_smooth.h"

#include "engine/base/random.h"
#include "engine/scene/scene_object.h"
#include "engine/time/time.h"
#include "game/match/event_handler.h"

void kv_DelaySmooth::WhenEnabled() {
  kv_EventHandler::OnFall.Hear(this, &kv_DelaySmooth::OnFall);
  kv_EventHandler::OnSmallImpact.Hear(this, &kv_DelaySmooth::OnSmallImpact);
}

void kv_DelaySmooth::WhenStarted() {
  def = Owner().LocalPosition();
  DefaultRot = Owner().LocalRotation();
}

void kv_DelaySmooth::OnFall(float) {
  StartRoutine(FallEffect());
}

void kv_DelaySmooth::OnSmallImpact() {
  StartRoutine(FallEffect());
}

// AfterFrame pulls the view back in each frame, so it dips less than these angles suggest.
Routine kv_DelaySmooth::FallEffect() {
  const float aside = Random::Shared().Between(-SliderAmount, SliderAmount);
  const Quat start = Owner().LocalRotation(), end = start * Euler(DownAmount, aside, 0);
  for (float progress = 0; progress < 1;) {
    // With m_time at 0.2 and frames of 0.05 seconds, the tilt takes four steps.
    progress += Time::FrameTime() / m_time;
    Owner().SetLocalRotation(Slerp(start, end, progress));
    co_await NextFrame();
  }
}

void kv_DelaySmooth::AfterFrame() {
  Owner().SetLocalPose(Lerp(Owner().LocalPosition(), def, Time::FrameTime() * smooth),
                       Slerp(Owner().LocalRotation(), DefaultRot, Time::FrameTime() * m_ReturnSpeed));
}
