/*
 * Supplies the moves that several tasks share: leaps over links, the test for a free line,
 * turning, and the switches for crawling, blades and blows. Nothing is stored here between calls;
 * each one reads the unit and the enemy from the blackboard again.
 */
#include "game/match/ai/tasks/unit_task.h"

#include "engine/animation/animator.h"
#include "engine/navigation/nav_agent.h"
#include "engine/physics/casts.h"
#include "engine/time/time.h"
#include "game/match/bots/ai_sync.h"
#include "game/match/player/player_animator.h"
#include "game/match/weapons/gun_manager.h"

namespace {

constexpr float kUnderfoot = 2;  // metres within which it looks for the ground

}

// Uses the agent without a check, so callers must have made sure that there is one.
bool UnitAction::LeapsOverLink() {
  const bool atLink = Me().Agent->Link().has_value();
  // Runs on every call, so the first one away from a link marks the unit as grounded again.
  if (Me().Animator) Me().Animator->SetGrounded(!atLink);
  if (atLink) StartRoutine(BehaviorData::Unit::JumpParabola(dataHolder->Value()));
  return atLink;
}

bool UnitAction::LeapsToEnemy() {
  // Must come before LeapsOverLink() reads the link again, so that a changed route can still
  // prevent the jump.
  if (Me().Agent->Link()) Me().Chase(*Enemy().AttackTarget());
  return LeapsOverLink();
}

bool UnitAction::HasFreeLine(float reach) const {
  // Start in the middle of the body, at the height of the gun: next to a wall, the gun itself may stick
  // through it.
  Vec3 from = Me().Root->Position();
  if (Me().Gun) from.y = Me().Gun->Owner().Position().y;
  CastFilter others;
  // The ray starts inside the unit's own body.
  others.skip = Me().Root;
  const auto hit = Physics::Ray(from, Enemy().AttackTarget()->Position() - from, reach, others);
  // The ray may meet a part of the enemy, so roots are compared. No hit at all means that the
  // enemy is out of reach, which also gives false.
  return hit && &hit->object->Root() == Enemy().Root.Get();
}

void UnitAction::FaceEnemy() const {
  if (!Enemy().Exist()) return;
  SceneObject& unit = *Me().Root;
  const float share = Me().AttackSettings.RotationSpeed * Time::FrameTime();
  Vec3 forward = Slerp(unit.Forward(), Enemy().AttackTarget()->Position() - unit.Position(), share);
  // Removes the difference in height, so that the unit stays upright on slopes.
  forward.y = 0;
  unit.SetRotation(LookRotation(forward));
}

void UnitAction::PutBladeAway() const {
  if (!Me().AISync->CheckKnife()) return;
  Me().AISync->HeatAnimator()->SetTrigger("FinishStab");
  if (Me().AISync->gunManager) Me().AISync->gunManager->attackMelee = false;
}

void UnitAction::CrawlWhereNeeded() const {
  if (!Me().Animator || !Me().Animator->Anim()) return;
  const auto ground = NearestOnMesh(Me().Agent->Owner().Position(), kUnderfoot, ~0u);
  // Without ground nearby, the last setting stays.
  if (ground) Me().Animator->Anim()->SetBool("IsCrawl", ground->area != kWalkedOn);
}

void UnitAction::Strike(bool strikes) const {
  if (Me().Animator && Me().Animator->Anim()) Me().Animator->Anim()->SetBool("UseStabActive", strikes);
  if (Me().AISync->gunManager) Me().AISync->gunManager->attackMelee = strikes;
}
