/*
 * Runs a bot that something else moves: each frame it derives a velocity from the change of
 * position, then looks for a target or deals with the one it has. The flags TraceTarget and
 * CanFire hold back the search and the shots separately. Shots come in bursts, with countFire
 * carrying the count from one Attack to the next.
 */
#include "game/match/ai/ai_tutor.h"

#include "engine/base/random.h"
#include "engine/scene/find.h"
#include "engine/time/time.h"
#include "game/match/bots/ai_sync.h"
#include "game/match/player/player_animator.h"

namespace {

constexpr int kLongestBurst = 10;                                        // shots
constexpr float kBetweenShots = 0.2f, kShortRest = 1, kLongRest = 1.5f;  // seconds

}

void kv_AITutor::WhenEnabled() {
  // Without this, the first frame would take the way from the origin as a step and report a huge
  // velocity.
  _oldPosition = Owner().Position();
  if (auto* figure = Owner().GetBelow<kv_PlayerAnimator>(true)) figure->effect = 0;
}

void kv_AITutor::EachFrame() {
  ShowSteps();
  if (!TraceTarget) return;
  if (!Target()) return PickTarget();
  const float distance = Distance(Owner().Position(), Target()->Position());
  if (distance < LookRange) Look();
  if (distance < AttackRange) CheckAtackTime(distance);
}

void kv_AITutor::ShowSteps() {
  const Vec3 moved = Owner().Position() - std::exchange(_oldPosition, Owner().Position());
  // 0.1 metres in a frame of 0.02 seconds give 5 metres per second; a frame without duration would
  // divide by zero.
  AISync->velocity = Time::FrameTime() > 0 ? moved / Time::FrameTime() : Vec3(0);
}

void kv_AITutor::Attack() {
  if (!CanFire || !Shoot()) return;
  Random& dice = Random::Shared();
  // A clip of 6 ends the burst after 6 shots, a clip of 30 after 10.
  const bool isBurstOver = ++countFire >= std::min(Gun()->bulletsPerClip, kLongestBurst);
  if (isBurstOver) countFire = 0;
  AttackRate = Gun()->fireRate +
               (isBurstOver ? dice.Between(kShortRest, kLongRest) : dice.Between(0.0f, kBetweenShots));
}

void MoveTransform::WhenEnabled() {
  if (const auto* bot = Find<kv_AITutor>()) target = &bot->Owner();
}
void MoveTransform::EachFrame() {
  if (target) target->SetPose(Owner().Position(), Owner().Rotation());
}
