// Components that hold an object's pose, move it to a position, or turn it to the camera, and fog that
// follows the player.
#pragma once

#include "engine/base/math.h"
#include "engine/scene/component.h"

class Camera;
class NavAgent;

// Holds the object and everything below it in the poses that they had when Lock was set.
class LockTransform : public Component {
 public:
  bool Lock = false;

 protected:
  void EachFrame() override;

 private:
  struct Pose {
    Vec3 position{0};
    Quat rotation = kNoTurn;
  };
  std::vector<Pose> poses_;  // poses of the object and all below it, in the order of the tree
};

class TransformLerpPosition : public Component {
 public:
  Vec3 TargetPosition{0};  // relative to its parent

 protected:
  void AfterFrame() override;
};

class LookAtCamera : public Component {
 public:
  Ref<Camera> lookAtCamera;  // null: the main camera
  bool lookOnlyOnAwake = false;

 protected:
  void WhenStarted() override;
  void EachFrame() override;

 private:
  void Look();
};

// Fog that moves towards the player.
class FogBot : public Component {
 protected:
  void WhenStarted() override;
  void AfterFrame() override;

 private:
  Ref<NavAgent> agent;
  Ref<Camera> playerCamera;
};
