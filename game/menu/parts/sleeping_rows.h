// On the scroll view of a long list: rows sleep while they are out of sight, so only those that are seen cost
// time. All that a row shows hangs below its first child. A few rows beyond stay awake: a gamepad goes on
// there.
#pragma once

#include "engine/scene/component.h"

class SleepingRows : public Component {
 private:
  void AfterFrame() override;
};
