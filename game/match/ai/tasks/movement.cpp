/*
 * Walks units to a place or an enemy, or lets them wait, one tick at a time. Both walks deal with
 * death and jumps before they look at the agent's path, and stay Running during a leap. The
 * destination of MoveToPos lives on the blackboard, so it outlasts a restart of the task until
 * GiveUp() clears it. MovementWait moves nothing and only counts down two timers.
 */
#include "game/match/ai/tasks/movement.h"

#include "engine/animation/animator.h"
#include "engine/base/random.h"
#include "engine/navigation/nav_agent.h"
#include "engine/time/time.h"
#include "game/match/bots/ai_sync.h"
#include "game/match/player/player_animator.h"

namespace {

// The comparison is strict: with a limit of 2 and a start at 10, this is still false at 12 and
// true just after it.
bool HasPassed(float limit, double since) {
  return limit != -1 && Time::Now() > since + limit;
}

}

// --- to a place ---

void MoveToPos::WhenStarted() {
  lastCheckTime = Time::Now();
  // Set only once. If each start renewed it, a tree that restarts this task often would never
  // reach maxMovingTime.
  if (lastCheckMovingTime == -1) lastCheckMovingTime = lastCheckTime;
  if (!Me().IsOnMesh()) return;
  Me().GoOnTo(Me().MovementSettings.Target.Get());
  if (Me().AISync->IsMorkin()) Strike(false);
}

TaskResult MoveToPos::EachTick() {
  BehaviorData::Unit& me = Me();
  if (!me.Animator || !me.Agent) return TaskResult::Failure;
  if (me.IsDead()) {
    me.StopAgent(true);
    return TaskResult::Failure;
  }
  if (me.IsJumping()) return TaskResult::Running;
  if (!me.AISync->IsMorkin()) PutBladeAway();
  if (LeapsOverLink()) return TaskResult::Running;
  if (me.AISync->IsMorkin()) CrawlWhereNeeded();
  if (needRotate) FaceEnemy();
  return Walk();
}

TaskResult MoveToPos::Walk() {
  BehaviorData::Unit& me = Me();
  // This exit keeps the destination, so the next start can resume the same walk.
  if (HasPassed(checkingTime, lastCheckTime)) {
    me.ShowWalk();
    return TaskResult::Failure;
  }
  if (HasPassed(maxMovingTime, lastCheckMovingTime)) {
    GiveUp();
    return TaskResult::Failure;
  }
  if (!me.MovementSettings.Target || !me.Agent->HasPath()) {
    me.StopAgent(true);
    return TaskResult::Failure;
  }
  // With a TargetReachedDistance of 0.26, a unit 0.3 away walks on, and one exactly 0.26 away has
  // arrived.
  if (me.Agent->RemainingDistance() > me.MovementSettings.TargetReachedDistance) {
    me.StopAgent(false);
    me.ShowWalk();
    return TaskResult::Running;
  }
  GiveUp();
  me.AISync->target = nullptr;
  return TaskResult::Failure;
}

// Clears the destination, whether it was reached or not.
void MoveToPos::GiveUp() {
  lastCheckMovingTime = Time::Now();
  Me().StandStill();
  Me().MovementSettings.Target = nullptr;
}

// --- to the enemy ---

void MoveToEnemy::WhenStarted() {
  if (!Me().Agent) return;
  Me().Agent->crossesLinks = true;
  if (!Me().IsOnMesh()) return;
  Me().GoOnTo(Enemy().AttackTarget());
  PutBladeAway();
}

TaskResult MoveToEnemy::EachTick() {
  BehaviorData::Unit& me = Me();
  if (me.IsDead()) return TaskResult::Failure;
  if (me.IsJumping()) return TaskResult::Running;
  if (!Enemy().Exist() || !me.Agent) return TaskResult::Failure;
  // LeapsToEnemy() uses the agent and the enemy's target, so the checks above must come first.
  if (me.IsOnMesh() && LeapsToEnemy()) return TaskResult::Running;
  if (!me.Agent->HasPath()) {
    me.StopAgent(true);
    return TaskResult::Failure;
  }
  // A unit without a gun can't succeed here; it follows until one of the checks above fails.
  if (me.Gun && me.Agent->RemainingDistance() <= static_cast<float>(me.Gun->range)) {
    me.StandStill();
    return TaskResult::Success;
  }
  me.StopAgent(false);
  me.ShowWalk();
  me.Chase(*Enemy().AttackTarget());
  me.AISync->target = Enemy().AttackTarget();
  return TaskResult::Running;
}

// --- waiting ---

void MovementWait::WhenStarted() {
  Random& dice = Random::Shared();
  const bool waits = Me().AttackSettings.IsRangeAttacker;
  // Zero drops below zero on the first tick that takes any time, so melee units wait only if they
  // linger.
  usualWaitTime = waits ? dice.Between(usualWaitTimeMin, usualWaitTimeMax) : 0;
  loseTargetWaitTime = dice.Between(loseTargetWaitTimeMin, loseTargetWaitTimeMax);
  enemyExist = Enemy().Exist();
}

TaskResult MovementWait::EachTick() {
  usualWaitTime -= Time::FrameTime();
  loseTargetWaitTime -= Time::FrameTime();
  const BehaviorData::Unit& me = Me();
  // A reference, so that clearing it below changes the unit's own setting and not a copy.
  bool& lingers = Me().UnitSettings.DelayAfterLoseTarget;
  // An enemy that was already there at the start doesn't cut the wait short.
  if (Enemy().Exist() && !enemyExist) return TaskResult::Success;
  if (me.MovementSettings.IsMoveOrderRecieved) {
    lingers = false;
    return TaskResult::Success;
  }
  if (me.Effects.InFear || me.Effects.InStun) return TaskResult::Success;
  // With timers of 1.2 and 5, a unit normally goes on after 1.2 seconds, but one that lingers
  // without an enemy stays for 5.
  if (usualWaitTime < 0 && (!lingers || Enemy().Exist())) return TaskResult::Success;
  if (loseTargetWaitTime >= 0) return TaskResult::Running;
  lingers = false;
  return TaskResult::Success;
}
