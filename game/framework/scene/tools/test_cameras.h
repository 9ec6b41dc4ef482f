// Cameras for looking at scenes without playing in them.
#pragma once

#include "engine/base/math.h"
#include "engine/scene/component.h"

class Camera;

// Moves with the movement keys, and turns with the touch pad or the mouse.
class FreeTestCameraController : public Component {
 public:
  float cameraSensitivity = 90;  // degrees
  float moveSpeed = 30;          // metres per second
  float minimumX = -360, maximumX = 360, minimumY = -60, maximumY = 60;

 protected:
  void WhenCreated() override;
  void WhenEnabled() override;
  void EachFrame() override;

 private:
  void CustomUpdate(float horizontal, float vertical);
  Ref<Camera> _camera;
  Quat originalRotation = kNoTurn;
  float rotationX = 0, rotationY = 0;
};

// Copies the pose of the player's camera: FxCameraTest in each frame, FxCameraTestStart only once.
class FxCameraTest : public Component {
 protected:
  void EachFrame() override;

 private:
  Ref<Camera> curCamera;
};
class FxCameraTestStart : public Component {
 public:
  Ref<Camera> curCamera;

 protected:
  void WhenStarted() override;
};

class TimeLineStart : public Component {
 public:
  Ref<SceneObject> TimeLineRoot;  // activated by the first press of the space bar

 protected:
  void EachFrame() override;

 private:
  bool isStart = false;
};
