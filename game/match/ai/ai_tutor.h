// A bot for scripted scenes. The scene moves it, and decides when it may look for enemies and shoot.
#pragma once

#include "game/match/ai/simple_ai.h"

class kv_AITutor : public kv_SimpleAI {
 public:
  bool TraceTarget = false;  // looks for enemies
  bool CanFire = false;      // shoots at enemies

 protected:
  void WhenEnabled() override;
  void EachFrame() override;
  void Attack() override;

 private:
  void ShowSteps();

  Vec3 _oldPosition{0};
  int countFire = 0;  // shots in this burst
};

// Moves the scene's tutorial bot to the pose of this component's object.
class MoveTransform : public Component {
 protected:
  void WhenEnabled() override;
  void EachFrame() override;

 private:
  Ref<SceneObject> target;
};
