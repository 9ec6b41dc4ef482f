/*
 * Runs a monster's close combat. Each tick closes in on the enemy and turns to it, then either
 * strikes or, once the enemy is beyond the gun's range, ends with success. The first tick in range
 * only opens the attack and sets attackRateTime; later ticks strike whenever the clock has passed
 * it.
 */
#include "game/match/ai/tasks/morkin_melee.h"

#include "engine/animation/animator.h"
#include "engine/navigation/nav_agent.h"
#include "engine/time/time.h"
#include "game/match/bots/ai_sync.h"
#include "game/match/player/player_animator.h"

void MeleeMorkinAttack::WhenStarted() {
  BehaviorData::Unit& me = Me();
  if (!me.IsOnMesh()) return;
  me.GoOnTo(Enemy().AttackTarget());
  if (me.Gun) attackRate = me.Gun->fireRate;
  if (me.Animator) me.Animator->SetGrounded(true);
  if (me.Gun && me.Animator && me.Animator->Anim())
    me.Animator->Anim()->SetFloat("MeleeSpeedCoefficient", me.Gun->meleeSpeed);
  ShowLeap(1);
  Strike(false);
  TakePace();
}

TaskResult MeleeMorkinAttack::EachTick() {
  BehaviorData::Unit& me = Me();
  if (!Enemy().Exist()) {
    Strike(false);
    return TaskResult::Failure;
  }
  if (me.IsDead() || !me.Agent) return TaskResult::Failure;
  if (me.IsJumping() || LeapsToEnemy()) return TaskResult::Running;
  CloseIn();
  FaceEnemy();
  const float distance = Distance(me.Root->Position(), Enemy().AttackTarget()->Position());
  // Whatever gets past this test has a gun, which StartAtack() relies on.
  if (!me.Gun || distance > static_cast<float>(me.Gun->range)) {
    // Makes StartAtack() begin afresh, with a full pause, when the enemy is in range again.
    canAtack = false;
    Strike(false);
    return TaskResult::Success;
  }
  // CloseIn() has just released the agent. With MaxSpeedAfterWave at 5, wave 5 halts it again and
  // wave 6 doesn't.
  me.StopAgent(curWave <= Settings().MaxSpeedAfterWave);  // in later waves, they strike while walking
  StartAtack();
  if (Time::Now() > attackRateTime) {
    attackRateTime = Time::Now() + attackRate;
    Atack();
  }
  return TaskResult::Running;
}

void MeleeMorkinAttack::CloseIn() {
  Me().Chase(*Enemy().AttackTarget());
  Me().AISync->target = Enemy().AttackTarget();
  Me().ShowWalk();
  Me().Agent->speed = _speed;
  Me().StopAgent(false);
}

// The first blow only comes after the usual pause.
void MeleeMorkinAttack::StartAtack() {
  if (std::exchange(canAtack, true)) return;
  Strike(true);
  attackRateTime = Time::Now() + attackRate;
  Me().Gun->bulletsLeft = Me().Gun->bulletsPerClip;
}
