/*
 * Turns its object in two ways that exclude each other. Touch input arrives at CustomUpdate and is
 * applied at once, while LookAt only stores a goal through StartTurn, which AfterFrame then
 * approaches frame by frame. As long as lookingAt is set, input is dropped. Both ways need cmra
 * first; if it's null, that call only looks for it.
 */
#include "game/match/player/mouse_look.h"

#include "engine/physics/rigid_body.h"
#include "engine/picture/camera.h"
#include "engine/time/time.h"
#include "game/framework/core/app_controller.h"
#include "game/framework/core/virtual_input.h"
#include "game/match/rules/photon_helper.h"
#include "game/match/rules/utility_helper.h"

namespace {

constexpr float kTurnRate = 20;       // share of the remaining angle per second, in automatic turns
constexpr float kTurnSeconds = 0.5f;  // maximum duration of an automatic turn
constexpr float kNearEnough = 1;      // degrees

// A setting of 0 gives the factor 1, and 10 gives 2, or -2 if inverted.
float Sensitivity(float setting, bool inverted) {
  return (setting * 0.1f + 1) * (inverted ? -1 : 1);
}

}

float kv_MouseLook::sensitivityX() {
  const InputSettings& settings = AppController::Instance()->Model()->InputSettings();
  return Sensitivity(settings.SensivityX(), settings.InvAxisX());
}

float kv_MouseLook::sensitivityY() {
  const InputSettings& settings = AppController::Instance()->Model()->InputSettings();
  return Sensitivity(settings.SensivityY(), settings.InvAxisY());
}

void kv_MouseLook::WhenEnabled() {
  CrossPlatformInputManager::updateTouchPad.Hear(this, &kv_MouseLook::CustomUpdate);
}

void kv_MouseLook::WhenStarted() {
  if (auto* body = Get<RigidBody>()) body->freezeRotation = true;
  if (const Camera* camera = AppController::Instance()->MainCamera()) cmra = &camera->Owner();
}

bool kv_MouseLook::IsForeign() const {
  return player && !player->isMine();
}

void kv_MouseLook::GetCurrentCamera() {
  const Camera* camera = AppController::Instance()->PlayerCamera();
  if (!camera) camera = Camera::Main();
  // Falls back to this object, so that cmra gets set even without a camera and later calls can go
  // on to turn.
  cmra = camera ? &camera->Owner() : &Owner();
}

void kv_MouseLook::CustomUpdate(float horizontal, float vertical) {
  if (lookingAt || IsForeign()) return;
  if (!cmra) return GetCurrentCamera();
  if (axes == RotationAxes::MouseY) {
    rotationY = kv_UtilityHelper::ClampAngle(rotationY + sensitivityY() * vertical, minimumY, maximumY);
    Owner().SetLocalEulerAngles({-rotationY, Owner().LocalEulerAngles().y, 0});
  } else if (axes == RotationAxes::MouseX) {
    Owner().Turn({0, sensitivityX() * horizontal, 0});
  }
}

void kv_MouseLook::StartTurn(Quat target) {
  targetRot = target;
  lookingAt = true;
  lookingAtTime = 0;
}

void kv_MouseLook::LookAt(float rot) {
  StartTurn(Owner().LocalRotation() * AngleAxis(rot, kUp));
}

// The object is turned only to read the resulting angles, then put back, so that AfterFrame can
// make the turn gradually. Just the angle that belongs to `axes` is taken over.
void kv_MouseLook::LookAt(Vec3 point) {
  if (axes == RotationAxes::MouseXAndY) return;
  const Quat before = Owner().LocalRotation();
  const Vec3 old = EulerAngles(before);
  Owner().LookAt(point);
  const Vec3 turned = Owner().LocalEulerAngles();
  Owner().SetLocalRotation(before);
  if (axes == RotationAxes::MouseX) return StartTurn(Euler(old.x, turned.y, old.z));
  StartTurn(Euler(turned.x, old.y, old.z));
  // Input continues from rotationY, so it must match the new view. An angle of 350 degrees becomes
  // 10, which is upwards.
  rotationY = std::clamp(DeltaAngle(turned.x, 0), minimumY, maximumY);
}

void kv_MouseLook::AfterFrame() {
  if (cmra && !lookingAt) return;
  if (IsForeign()) return;
  if (!cmra) return GetCurrentCamera();
  lookingAtTime += Time::FrameTime();
  Owner().SetLocalRotation(Slerp(Owner().LocalRotation(), targetRot, Time::FrameTime() * kTurnRate));
  // Each step covers a share of the remaining angle, for example 0.4 in a frame of 0.02 seconds,
  // so the turn slows down and needs this limit before it snaps to the goal.
  if (Angle(Owner().LocalRotation(), targetRot) >= kNearEnough && lookingAtTime <= kTurnSeconds) return;
  Owner().SetLocalRotation(targetRot);
  lookingAt = false;
  lookingAtTime = 0;
}
