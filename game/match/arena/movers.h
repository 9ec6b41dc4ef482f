// Parts of levels that move the player. Each one needs a trigger collider, and only affects the local player.
#pragma once

#include "engine/base/math.h"
#include "engine/scene/component.h"

class CharacterMover;
class PathFollower;
class kv_PlayerMovement;

// Carries a player who enters it along a track to its end.
class JumpMovements : public Component {
 public:
  float speed = 1;              // how many times it could travel the track per second
  Ref<PathFollower> trackRoot;  // moves PointDrag; must not loop
  Ref<SceneObject> PointDrag;

 protected:
  void WhenCreated() override;
  void EachFrame() override;
  void WhenTriggerEntered(Collider& other) override;

 private:
  void Rest();
  Ref<SceneObject> player;
  Vec3 _oldPosition{0};  // PointDrag's position in the last frame
};

// Moves and turns the player together with the platform. Belongs on a child of the platform.
class PlatformMovements : public Component {
 public:
  bool inside = true;  // prevents the second jump

 protected:
  void AfterFrame() override;
  void WhenTriggerEntered(Collider& other) override;
  void WhenTriggerLeft(Collider& other) override;

 private:
  void Remember();
  Ref<CharacterMover> characterController;  // belongs to the player being carried; null if there is none
  Ref<kv_PlayerMovement> playerMovement;    // belongs to the same player; kept after they leave
  Vec3 _oldPosition{0};
  float _oldAngle = 0;  // degrees
};

// Slowly pulls the player inside towards its middle.
class DragMovements : public Component {
 protected:
  void EachFrame() override;
  void WhenTriggerEntered(Collider& other) override;
  void WhenTriggerLeft(Collider& other) override;

 private:
  Ref<SceneObject> player;
};
