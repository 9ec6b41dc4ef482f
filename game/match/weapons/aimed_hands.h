// Moves the hands of the local player's avatar, and changes the field of view. While a gun is aimed, the
// hands are in front of the eyes, so that the player looks along its sights. All changes are smooth, no
// matter what ends the aiming.
#pragma once

#include "engine/scene/scene_object.h"

class Camera;
class kv_GunManager;

class AimedHands : public Component {
 public:
  // Set by the template.
  Ref<kv_GunManager> guns;
  Ref<Camera> view;

 protected:
  void WhenStarted() override;
  void EachFrame() override;
  void AfterFrame() override;

 private:
  Vec3 raised_{0};      // the hands' offset from their normal position
  float steadied_ = 0;  // how much of their sway is removed, from 0 to 1
  float wide_ = 0;      // the normal field of view
};
