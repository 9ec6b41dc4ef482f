// Moves the kill camera: above a dead body, or behind a living player. It glides from one view to the next,
// or jumps if a wall is in the way.
#pragma once

#include "engine/scene/scene_object.h"

class RigidBody;

class KillCamFlight {
 public:
  explicit KillCamFlight(SceneObject& camera) : camera_(camera) {}

  // Starts at the eyes of a player who has just died. `body` is a part of their ragdoll, or null.
  void RiseFrom(RigidBody* body);
  // Moves the camera for one frame. Null shows the body of the last player it followed.
  void Follow(SceneObject* player);
  double SecondsOverBody() const;  // since it has shown the current body; 0 while it follows a player

 private:
  struct Eye {
    Vec3 place{0};
    Quat turn = kNoTurn;
    float width = 60;  // the field of view, in degrees
  };

  // The wanted view.
  Eye EyeOverBody();
  Eye EyeBehind(const SceneObject& player);
  void StepBackFromBody();
  Vec3 WayFromBody(Vec3 back) const;

  // The way there.
  void StartGlide();
  void GlideTo(const Eye& eye);
  void FollowTo(Eye eye);
  void JumpTo(const Eye& eye);
  Eye Now() const;
  void Show(const Eye& eye);
  static Eye Between(const Eye& from, const Eye& to, float share);

  SceneObject& camera_;
  Ref<SceneObject> player_;      // the living player whom the camera shows, or is moving to
  Ref<RigidBody> body_;          // of the last player shown; may be destroyed while the camera still shows it
  Vec3 bodyPlace_{0}, back_{0};  // position of the body, and the camera's offset from it
  double bodySince_ = 0;         // when the last player shown died
  Quat heading_ = kNoTurn;       // horizontal direction of the camera when it is behind a player
  float reach_ = 0;              // its greatest distance from them; grows slowly
  Vec3 head_{0};                 // of the player or body; must stay visible
  double glideStart_ = 0, wayWasFreeAt_ = 0;
  Eye aim_;       // where the glide has come to
  Vec3 next_{0};  // where the camera is moving to: to aim_, or around a wall
};
