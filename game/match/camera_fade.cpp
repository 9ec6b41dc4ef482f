/*
 * Turns the lengths of the three phases into end times, from which each frame computes the opacity
 * until the last has passed and the image is hidden.
 */
#include "game/match/camera_fade.h"

#include "engine/time/time.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/image.h"

void CameraFade::WhenCreated() {
  fadeUi = Get<CanvasGroup>();
  fadeImage = Get<Image>();
}

void CameraFade::WhenEnabled() {
  _fade = false;
}

void CameraFade::WhenDisabled() {
  _fade = false;
  fadeImage->SetEnabled(false);
}

void CameraFade::StartFade(float fadeIn, float hold, float fadeOut) {
  // The smallest positive float keeps GetFadeAlpha from dividing 0 by 0 when fadeIn is 0.
  const auto atLeast = [](float seconds) { return std::max(seconds, std::numeric_limits<float>::min()); };
  _fadeStart = Time::Now();
  _fadeInTime = atLeast(fadeIn);
  _fadeWaitTime = _fadeInTime + atLeast(hold);
  _fadeOutTime = _fadeWaitTime + atLeast(fadeOut);
  fadeImage->SetEnabled(true);
  _fade = true;
}

void CameraFade::StopFade() {
  _fade = false;
}

float CameraFade::GetFadeAlpha(float time) const {
  if (time <= _fadeInTime) return time / _fadeInTime;
  if (time <= _fadeWaitTime) return 1;
  // With phases of 1, 2 and 1 seconds, the ends are 1, 3 and 4, so 3.5 gives 0.5.
  return time <= _fadeOutTime ? (_fadeOutTime - time) / (_fadeOutTime - _fadeWaitTime) : 0;
}

void CameraFade::EachFrame() {
  if (!_fade) return;
  const auto time = static_cast<float>(Time::Now() - _fadeStart);
  fadeUi->opacity = GetFadeAlpha(time);
  if (time <= _fadeOutTime) return;
  _fade = false;
  fadeImage->SetEnabled(false);
}
