// A bot that a scene leads by the hand: it walks where it is moved, and looks and shoots only when it may.
#pragma once

#include "game/ai/simple_ai.h"

class kv_AITutor : public kv_SimpleAI {
 public:
  bool TraceTarget = false;  // looks for enemies
  bool CanFire = false;      // and hurts them

 protected:
  void WhenEnabled() override;
  void EachFrame() override;
  void Attack() override;

 private:
  void ShowSteps();

  Vec3 _oldPosition{0};
  int countFire = 0;  // in this burst
};

// Lays its own pose on the scene's tutorial bot.
class MoveTransform : public Component {
 protected:
  void WhenEnabled() override;
  void EachFrame() override;

 private:
  Ref<SceneObject> target;
};
