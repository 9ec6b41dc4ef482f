/*
 * Moves the local player in three ways, each of which stores the player when they enter a trigger
 * and acts on them in every frame. JumpMovements makes them follow a point on a track until its
 * end. PlatformMovements passes on the motion of its own object, and DragMovements pulls gently.
 * The first two remember a position from the previous frame and turn the difference into a
 * velocity.
 */
#include "game/match/arena/movers.h"

#include "engine/level/path_follower.h"
#include "engine/physics/character_mover.h"
#include "engine/time/time.h"
#include "game/match/player/player_movement.h"
#include "game/match/player/player_settings.h"

namespace {

constexpr float kDrag = 0.5f;  // metres per second

bool IsLocalPlayer(const Collider& visitor) {
  const auto* settings = visitor.Get<kv_PlayerSettings>();
  return settings && settings->isMine();
}

Vec3 VelocityOver(Vec3 way) {
  // A step of 0.2 m in 0.02 s gives 10 m/s. Without the check, a frame time of 0 would divide by
  // zero.
  return Time::FrameTime() > 0 ? way / Time::FrameTime() : Vec3{0};
}

}

void JumpMovements::WhenCreated() {
  Rest();
}

void JumpMovements::Rest() {
  player = nullptr;
  if (trackRoot) trackRoot->speed = trackRoot->progress = 0;
}

// PointDrag may still be where the previous ride ended, so move it to the start.
void JumpMovements::WhenTriggerEntered(Collider& other) {
  auto* movement = other.Get<kv_PlayerMovement>();
  if (!trackRoot || !PointDrag || !movement || !IsLocalPlayer(other)) return;
  // Rest() also sets the speed to 0, so it has to run before the speed is set below.
  Rest();
  _oldPosition = Owner().Position();
  PointDrag->SetPosition(_oldPosition);
  trackRoot->speed = speed;
  player = &other.Owner();
  movement->OnLadder();
}

void JumpMovements::EachFrame() {
  if (!player) return;
  const Vec3 velocity = VelocityOver(PointDrag->Position() - _oldPosition);
  // Updated only after the velocity has been taken from the old value.
  _oldPosition = PointDrag->Position();
  player->Get<CharacterMover>()->SimpleMove(velocity);
  if (trackRoot->progress < 1) return;
  // Undoes the OnLadder() call from the start of the ride.
  player->Get<kv_PlayerMovement>()->OffLadder();
  Rest();
}

void PlatformMovements::Remember() {
  _oldPosition = Owner().Position();
  _oldAngle = Owner().EulerAngles().y;
}

void PlatformMovements::WhenTriggerEntered(Collider& other) {
  if (other.Owner().tag != "Player" || !IsLocalPlayer(other)) return;
  characterController = other.Get<CharacterMover>();
  if (!playerMovement) playerMovement = other.Get<kv_PlayerMovement>();
  // Starts from the present pose, so that motion from before the player's arrival isn't applied to
  // them.
  Remember();
}

void PlatformMovements::AfterFrame() {
  if (!characterController || !playerMovement) return;
  playerMovement->isMovePlatform(true, VelocityOver(Owner().Position() - _oldPosition), inside);
  // Turning from 359 to 1 degree counts as 2 degrees, not as -358.
  characterController->Owner().TurnAround(_oldPosition, kUp, DeltaAngle(_oldAngle, Owner().EulerAngles().y));
  Remember();
}

void PlatformMovements::WhenTriggerLeft(Collider& other) {
  if (other.Owner().tag != "Player" || !IsLocalPlayer(other)) return;
  if (playerMovement) playerMovement->isMovePlatform(false, Vec3{0}, inside);
  characterController = nullptr;
}

void DragMovements::WhenTriggerEntered(Collider& other) {
  if (IsLocalPlayer(other)) player = &other.Owner();
}

void DragMovements::WhenTriggerLeft(Collider& other) {
  if (IsLocalPlayer(other)) player = nullptr;
}

void DragMovements::EachFrame() {
  if (!player) return;
  // Normalizing makes the pull equally strong at any distance: 0.5 m/s, or 1 cm in a frame of 0.02
  // s.
  const Vec3 way = Normalize(Owner().Position() - player->Position());
  player->Get<CharacterMover>()->Move(way * Time::FrameTime() * kDrag);
}
