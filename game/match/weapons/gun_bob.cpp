/*
 * Sways the weapons in physics steps and draws them in frames. EachFrame() picks phase speed,
 * amplitude and follow rate from the player's speed; EachPhysicsStep() uses them to advance the
 * phase and pull sway_ towards its goal. Drawing between the last two steps keeps the motion even
 * when frames and steps don't coincide.
 */
#include "game/match/weapons/gun_bob.h"

#include "engine/physics/physics.h"
#include "engine/time/time.h"
#include "game/match/player/player_movement.h"

namespace {

constexpr float kStill = 1.5f;      // metres per second; slower players count as standing still
constexpr float kIdleShare = 0.2f;  // share of bobbingAmount while standing still
constexpr float kUsualStep = 0.02f;

}

void kv_GunBob::WhenCreated() {
  motor = Owner().Root().Get<kv_PlayerMovement>();
  midpoint = previousSway_ = sway_ = Owner().LocalPosition();
  Dsmooth = smooth;
}

void kv_GunBob::EachFrame() {
  if (!motor) return;
  const bool isStill = motor->velMagnitude < kStill;
  bobbingSpeed = isStill ? tempIdleSpeed : tempWalkSpeed * motor->velMagnitude;
  BobbingAmount = isStill ? bobbingAmount * kIdleShare : RunbobbingAmount;
  // This overwrites the template's value, which survives in Dsmooth.
  smooth = isStill ? Dsmooth : RunSmooth;
  Owner().SetLocalPosition(Lerp(previousSway_, sway_, Physics::StepShare()));
}

// Moves the weapons along a horizontal figure of eight.
void kv_GunBob::EachPhysicsStep() {
  if (!motor) return;
  const float pace = Time::Scale() == 1 ? 1 : Time::StepLength() / kUsualStep;
  tempWalkSpeed = walkBobbingSpeed * pace;
  tempIdleSpeed = idleBobbingSpeed * pace;
  const float wave = std::sin(2 * timer), side = std::sin(timer);
  timer += bobbingSpeed;
  // Subtracting a full turn keeps the excess: 6.30 becomes about 0.017, so the wave doesn't jump.
  if (timer > 2 * kPi) timer -= 2 * kPi;
  Vec3 goal = midpoint;
  if (wave != 0)
    goal = motor->grounded ? Vec3(midpoint.x + side * BobbingAmount, midpoint.y + wave * BobbingAmount, 0)
                           : Vec3(0);
  previousSway_ = sway_;
  sway_ = Lerp(sway_, goal, Time::StepLength() * smooth);
}
