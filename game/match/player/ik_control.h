// Moves the figure's left hand to a grip and back. Each takes a second.
#pragma once

#include "engine/scene/scene_object.h"

class Animator;

class IKControl : public Component {
 public:
  Ref<SceneObject> IKRoot;        // the grip
  Ref<SceneObject> AttackTarget;  // the hand holds the grip while this isn't null
  bool ikActive = false;
  float Weight = 0;  // 0 to 1

  void ResetWeight() { Weight = 0; }

 protected:
  void WhenStarted() override;

 private:
  void ReachForGrip();
  Ref<Animator> animator;
};
