// Lays the figure's left hand on a grip, and lets it go again, over a second.
#pragma once

#include "engine/scene/scene_object.h"

class Animator;

class IKControl : public Component {
 public:
  Ref<SceneObject> IKRoot;        // the grip
  Ref<SceneObject> AttackTarget;  // while there is one, the hand holds on
  bool ikActive = false;
  float Weight = 0;  // 0 to 1

  void ResetWeight() { Weight = 0; }

 protected:
  void WhenStarted() override;

 private:
  void ReachForGrip();
  Ref<Animator> animator;
};
