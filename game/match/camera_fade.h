// Fades the whole screen to a colour and back.
#pragma once

#include "engine/scene/component.h"

class CanvasGroup;
class Image;

class CameraFade : public Component {
 public:
  void StartFade(float fadeIn, float hold, float fadeOut);  // seconds
  void StopFade();                                          // leaves the screen as it is at this moment
  float GetFadeAlpha(float time) const;                     // 0 to 1; time: seconds since the start

 protected:
  void WhenCreated() override;
  void WhenEnabled() override;
  void WhenDisabled() override;
  void EachFrame() override;

 private:
  Ref<CanvasGroup> fadeUi;
  Ref<Image> fadeImage;
  double _fadeStart = 0;
  // When each phase ends, in seconds after the start.
  float _fadeInTime = 0, _fadeWaitTime = 0, _fadeOutTime = 0;
  bool _fade = false;
};
