// Ladders, and a component for climbing them.
#pragma once

#include "engine/base/math.h"
#include "engine/scene/component.h"

class CharacterMover;
class kv_PlayerMovement;

// Belongs on a trigger box with the tag "Ladder".
class kv_Ladder : public Component {
 public:
  Vec3 ClimbDirection() const { return climbDirection; }  // points from the bottom to the top

 protected:
  void WhenStarted() override;

 private:
  Vec3 climbDirection{0};
};

class kv_LadderPlayer : public Component {
 public:
  // Set by the template.
  Ref<SceneObject> m_maincamera;
  float m_climpspeed = 6;  // metres per second
  // If the y of the view's direction is below this, the player is looking down. Then, moving forward climbs
  // down.
  float climbDownThreshold = -0.4f;

  Ref<kv_Ladder> Ladder() const { return m_ladder; }  // the one that the player is on; may be null
  void LadderUpdate();
  void LatchLadder(SceneObject& latchedLadder);
  void UnlatchLadder();
  void JumpUnlatchLadder();

 protected:
  void WhenCreated() override;
  void EachFrame() override;
  void WhenTriggerEntered(Collider& other) override;
  void WhenTriggerLeft(Collider& other) override;

 private:
  Ref<kv_Ladder> m_ladder;
  Vec3 climbDirection{0};
  Ref<CharacterMover> m_charactercontroller;
  Ref<kv_PlayerMovement> m_movement;
};
