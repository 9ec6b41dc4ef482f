#include "game/scene/quality_controller.h"

#include "engine/picture/quality.h"
#include "game/framework/core/app_controller.h"

void QualityController::SetFrameRate() {
  const bool isInMatch = AppController::IsAlive() && AppController::Instance()->PlayerCamera();
  Quality::Shared().frameRate = isInMatch ? template_.GameFrameRate : template_.MenuFrameRate;
}
