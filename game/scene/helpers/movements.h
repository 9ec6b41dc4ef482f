// Objects that stay in their pose, glide to a place, face the camera or follow the player.
#pragma once

#include "engine/base/math.h"
#include "engine/scene/component.h"

class Camera;
class NavAgent;

// Holds the object and all below it in the pose that they had when it was locked.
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
  std::vector<Pose> poses_;  // in the order of the tree
};

class TransformLerpPosition : public Component {
 public:
  Vec3 TargetPosition{0};  // beside its siblings

 protected:
  void AfterFrame() override;
};

class LookAtCamera : public Component {
 public:
  Ref<Camera> lookAtCamera;  // none: the main one
  bool lookOnlyOnAwake = false;

 protected:
  void WhenStarted() override;
  void EachFrame() override;

 private:
  void Look();
};

// Fog that walks towards the player.
class FogBot : public Component {
 protected:
  void WhenStarted() override;
  void AfterFrame() override;

 private:
  Ref<NavAgent> agent;
  Ref<Camera> playerCamera;
};
