// Decides where the player's own hands are and how wide he sees. While his gun aims they are before his eyes,
// so that he looks along it. Both come and go softly, whatever ends his aiming.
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

 private:
  Vec3 raised_{0};      // from where the hands are at rest
  float steadied_ = 0;  // the share of their sway that is gone
  float wide_ = 0;      // the view's angle at rest
};
