/*
 * Lets a player climb while inside a ladder's trigger. Entering it latches the player, and leaving
 * it or jumping unlatches them; m_ladder holds the state in between. Each change is also passed on
 * to kv_PlayerMovement, while LadderUpdate moves the character itself.
 */
#include "game/match/arena/ladders.h"

#include "engine/physics/character_mover.h"
#include "engine/time/time.h"
#include "game/framework/core/virtual_input.h"
#include "game/match/player/player_movement.h"

using Controls = CrossPlatformInputManager;

namespace {

constexpr const char *kLadderTag = "Ladder", *kJump = "Jump";
// Maximum angle between the directions of player and ladder for jumping off, in degrees.
constexpr float kFacing = 90;

}

void kv_Ladder::WhenStarted() {
  if (const auto* box = Get<BoxCollider>()) climbDirection = {0, box->size->y, 0};
}

void kv_LadderPlayer::WhenCreated() {
  m_charactercontroller = Owner().Root().Get<CharacterMover>();
  m_movement = Owner().Root().Get<kv_PlayerMovement>();
}

// The movement is disabled on other players' avatars, and after the end of the round.
void kv_LadderPlayer::EachFrame() {
  if (m_ladder && m_movement && m_movement->ActiveAndEnabled()) LadderUpdate();
}

void kv_LadderPlayer::LadderUpdate() {
  if (!Enabled() || !m_ladder) return;
  // DeltaAngle takes the shorter way round: headings of 350 and 10 degrees are 20 apart, so a jump
  // is allowed.
  const float away = DeltaAngle(Owner().EulerAngles().y, m_ladder->Owner().EulerAngles().y);
  if (Controls::GetButton(kJump) && std::abs(away) <= kFacing) return JumpUnlatchLadder();

  const float forward = Controls::GetAxis("Vertical"), aside = Controls::GetAxis("Horizontal");
  // A y of -0.4 is a view about 24 degrees below the horizon.
  const bool looksDown = m_maincamera && m_maincamera->Forward().y <= climbDownThreshold;
  const Vec3 climb = Normalize(climbDirection) * (looksDown ? -forward : forward);
  // Forward input counts twice, along the ladder and along the player's heading. At full input and
  // a speed of 6, that is 6 m/s up and 6 m/s ahead.
  const Vec3 lateral = Owner().Rotation() * Vec3{aside, 0, forward};
  m_charactercontroller->Move((climb + lateral) * m_climpspeed * Time::FrameTime());
}

void kv_LadderPlayer::LatchLadder(SceneObject& latchedLadder) {
  auto* ladder = latchedLadder.Get<kv_Ladder>();
  if (!ladder) return;
  m_ladder = ladder;
  climbDirection = ladder->ClimbDirection();
  m_movement->OnLadder();
}

void kv_LadderPlayer::UnlatchLadder() {
  m_ladder = nullptr;
  m_movement->OffLadder();
}

// Step() moves the player away from the ladder immediately.
void kv_LadderPlayer::JumpUnlatchLadder() {
  m_movement->JumpOffLadder();
  m_movement->Step();
  // OffLadder() isn't called here, but leaving the trigger afterwards still leads to it through
  // UnlatchLadder.
  m_ladder = nullptr;
}

void kv_LadderPlayer::WhenTriggerEntered(Collider& other) {
  // While jump is held, ladders don't catch the player, which also keeps one who has just jumped
  // off from latching again.
  if (!Enabled() || other.Owner().tag != kLadderTag || Controls::GetButton(kJump)) return;
  LatchLadder(other.Owner());
}

void kv_LadderPlayer::WhenTriggerLeft(Collider& other) {
  if (Enabled() && other.Owner().tag == kLadderTag) UnlatchLadder();
}
