// Covers the whole screen for a while, as films do between two shots.
#pragma once

#include "engine/scene/component.h"

class CanvasGroup;
class Image;

class CameraFade : public Component {
 public:
  void StartFade(float fadeIn, float hold, float fadeOut);  // seconds
  void StopFade();                                          // stays as it is
  float GetFadeAlpha(float time) const;                     // seconds since the start

 protected:
  void WhenCreated() override;
  void WhenEnabled() override;
  void WhenDisabled() override;
  void EachFrame() override;

 private:
  Ref<CanvasGroup> fadeUi;
  Ref<Image> fadeImage;
  double _fadeStart = 0;
  float _fadeInTime = 0, _fadeWaitTime = 0, _fadeOutTime = 0;  // ends of its parts, seconds after the start
  bool _fade = false;
};
