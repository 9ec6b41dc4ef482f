/*
 * Updates poses and destinations frame by frame, so the effects last only while their components
 * run.
 */
#include "game/framework/scene/helpers/movements.h"

#include "engine/navigation/nav_agent.h"
#include "engine/picture/camera.h"
#include "engine/time/time.h"
#include "game/framework/core/app_controller.h"

namespace {

constexpr float kGlide = 4;  // speed, as a factor of the remaining distance

void EachInTree(SceneObject& object, const std::function<void(SceneObject&)>& use) {
  use(object);
  for (SceneObject* child : object.Children()) EachInTree(*child, use);
}

}

void LockTransform::EachFrame() {
  // Unlocking forgets the poses, so the next lock takes new ones.
  if (!Lock) return poses_.clear();
  if (poses_.empty()) {
    EachInTree(Owner(), [this](SceneObject& one) { poses_.push_back({one.Position(), one.Rotation()}); });
  }
  // Poses are matched by their place in the tree, so its order must not change while locked.
  // Parents come first, because moving them also moves their children.
  std::size_t next = 0;
  EachInTree(Owner(), [&](SceneObject& one) {
    if (next == poses_.size()) return;  // this object was added after locking
    one.SetPose(poses_[next].position, poses_[next].rotation);
    ++next;
  });
}

void TransformLerpPosition::AfterFrame() {
  // At 0.02 seconds a frame, this covers 8 percent of the remaining distance, so the object slows
  // down near its target.
  Owner().SetLocalPosition(Lerp(Owner().LocalPosition(), TargetPosition, kGlide * Time::FrameTime()));
}

void LookAtCamera::WhenStarted() {
  if (!lookAtCamera) lookAtCamera = Camera::Main();
  if (lookOnlyOnAwake) Look();
}
void LookAtCamera::EachFrame() {
  if (!lookOnlyOnAwake) Look();
}
void LookAtCamera::Look() {
  if (lookAtCamera) Owner().LookAt(lookAtCamera->Owner().Position());
}

void FogBot::WhenStarted() {
  agent = Get<NavAgent>();
}
void FogBot::AfterFrame() {
  if (!playerCamera) {
    // Tried again each frame until there is a camera.
    playerCamera = AppController::Instance()->PlayerCamera();
  } else if (agent && agent->OnMesh()) {
    agent->SetDestination(playerCamera->Owner().Position());
  }
}
