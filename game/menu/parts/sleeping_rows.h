// Saves time in long lists by deactivating rows that are out of sight. Belongs on the list's scroll view.
// Everything that a row shows must be below the row's first child, which is the object that gets deactivated.
// Rows just outside the view stay active, so that a gamepad can select them.
#pragma once

#include "engine/scene/component.h"

class SleepingRows : public Component {
 private:
  void AfterFrame() override;
};
