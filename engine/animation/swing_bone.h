// A bone that lags behind its parent a little: hair, straps, pouches.
#pragma once

#include "engine/scene/scene_object.h"

class SwingBone : public Component {
 public:
  float follow = 12;    // how fast it comes to rest, per second
  float furthest = 30;  // degrees away from its rest pose

  void Reset();  // at rest, wherever it has been moved to

 protected:
  void WhenCreated() override;
  void WhenEnabled() override;
  void AfterFrame() override;

 private:
  Quat AtRest() const;    // in the world
  Quat rest_ = kNoTurn;   // local
  Quat swung_ = kNoTurn;  // in the world, as it was in the last frame
};
