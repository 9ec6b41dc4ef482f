// What this device can show.
#pragma once

#include "game/framework/core/singletons.h"

struct QualityTemplate {
  int MenuFrameRate = 60, GameFrameRate = 60;
};

class QualityController : public DontDestroyMonoSingleton<QualityController> {
 public:
  const QualityTemplate& GetDevicePerforms() const { return template_; }
  void SetFrameRate();  // the match's while there is a player camera, else the menu's

 private:
  QualityTemplate template_;
};
