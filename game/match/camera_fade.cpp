#include "game/match/camera_fade.h"

void CameraFade::StartFade(float, float, float) {}
void CameraFade::StopFade() {}
float CameraFade::GetFadeAlpha(float) const {
  return 0;
}
void CameraFade::WhenCreated() {}
void CameraFade::WhenEnabled() {}
void CameraFade::WhenDisabled() {}
void CameraFade::EachFrame() {}
