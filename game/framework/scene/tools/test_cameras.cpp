/*
 * Moves test cameras and starts a timeline. The free camera takes its position from the movement
 * axes in each frame, but its rotation only from touch pad events, which add to two stored angles.
 * The other cameras just copy a pose.
 */
#include "game/framework/scene/tools/test_cameras.h"

#include "engine/input/input.h"
#include "engine/picture/camera.h"
#include "engine/time/time.h"
#include "game/framework/core/app_controller.h"
#include "game/framework/core/virtual_input.h"

namespace {

constexpr float kPadStep = 60;  // movement of the touch pad that turns by cameraSensitivity

// Takes off one full turn before limiting: with limits of -360 and 360, 365 becomes 5, so turning
// can go on without end. With limits of -60 and 60, 70 becomes 60.
float Turned(float angle, float lowest, float highest) {
  if (angle < -360) angle += 360;
  if (angle > 360) angle -= 360;
  return std::clamp(angle, lowest, highest);
}

void CopyPose(const Camera& from, SceneObject& to) {
  to.SetPose(from.Owner().Position(), from.Owner().Rotation());
}

}

void FreeTestCameraController::WhenCreated() {
  _camera = Get<Camera>();
  originalRotation = Owner().LocalRotation();
}
void FreeTestCameraController::WhenEnabled() {
  CrossPlatformInputManager::updateTouchPad.Hear(this, &FreeTestCameraController::CustomUpdate);
}

void FreeTestCameraController::EachFrame() {
  // Repeated in each frame, since another main camera may be enabled later. The loop runs over a
  // copy because disabling a camera may change the list.
  for (Camera* other : std::vector(Camera::All())) {
    if (Ref<Camera>(other) != _camera && other->Owner().tag == "MainCamera") other->SetEnabled(false);
  }
  const float way = moveSpeed * Time::FrameTime();
  // The sum isn't normalized: with both axes at 1 the camera moves about 1.4 times as fast.
  const Vec3 step = Owner().Forward() * CrossPlatformInputManager::GetAxis("Vertical") +
                    Owner().Right() * CrossPlatformInputManager::GetAxis("Horizontal");
  Owner().SetPosition(Owner().Position() + step * way);
}

void FreeTestCameraController::CustomUpdate(float horizontal, float vertical) {
  // With a sensitivity of 90, a movement of 30 turns by 45 degrees.
  rotationX = Turned(rotationX + cameraSensitivity * horizontal / kPadStep, minimumX, maximumX);
  rotationY = Turned(rotationY + cameraSensitivity * vertical / kPadStep, minimumY, maximumY);
  // Built from the first rotation and the total angles, so that no roll builds up over many small
  // turns.
  Owner().SetLocalRotation(originalRotation * AngleAxis(rotationX, kUp) * AngleAxis(rotationY, -kRight));
}

void FxCameraTest::EachFrame() {
  // Asks again in each frame until there is a player camera.
  if (!curCamera) curCamera = AppController::Instance()->PlayerCamera();
  if (curCamera) CopyPose(*curCamera, Owner());
}
void FxCameraTestStart::WhenStarted() {
  if (curCamera) CopyPose(*curCamera, Owner());
}

void TimeLineStart::EachFrame() {
  if (isStart || !Input::Pressed(Key::Space)) return;
  // Set even without a root, so only the first press counts.
  isStart = true;
  if (TimeLineRoot) TimeLineRoot->SetActive(true);
}
