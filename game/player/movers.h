// Level props that carry the player. Each is a trigger, and heeds the local player alone.
#pragma once

#include "engine/base/math.h"
#include "engine/scene/component.h"

class CharacterMover;
class PathFollower;
class kv_PlayerMovement;

// Takes whoever enters along a track, to its end.
class JumpMovements : public Component {
 public:
  float speed = 1;              // shares of the track a second
  Ref<PathFollower> trackRoot;  // moves PointDrag, without loop
  Ref<SceneObject> PointDrag;

 protected:
  void WhenCreated() override;
  void EachFrame() override;
  void WhenTriggerEntered(Collider& other) override;

 private:
  void Rest();
  Ref<SceneObject> player;
  Vec3 _oldPosition{0};  // of PointDrag, in the last frame
};

// Hangs on a platform: who stands there goes and turns with it.
class PlatformMovements : public Component {
 public:
  bool inside = true;  // no second jump there

 protected:
  void AfterFrame() override;
  void WhenTriggerEntered(Collider& other) override;
  void WhenTriggerLeft(Collider& other) override;

 private:
  void Remember();
  Ref<CharacterMover> characterController;  // of who is carried
  Ref<kv_PlayerMovement> playerMovement;    // the same; kept when he leaves
  Vec3 _oldPosition{0};
  float _oldAngle = 0;  // degrees
};

// Draws whoever is inside slowly to its middle.
class DragMovements : public Component {
 protected:
  void EachFrame() override;
  void WhenTriggerEntered(Collider& other) override;
  void WhenTriggerLeft(Collider& other) override;

 private:
  Ref<SceneObject> player;
};
