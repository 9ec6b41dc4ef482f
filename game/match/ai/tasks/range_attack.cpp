/*
 * Drives a bot's gunfight as a chase with bursts inside it. EachTick() handles leaps and the two
 * time limits, then Fight() chases, aims and, while canAtack is set, shoots until attackTime. The
 * distance to the enemy decides when StartAtackRange() opens the next burst. That check comes
 * after the shooting, so a new burst fires on a later tick at the earliest.
 */
#include "game/match/ai/tasks/range_attack.h"

#include "engine/navigation/nav_agent.h"
#include "engine/time/time.h"
#include "game/match/bots/ai_sync.h"
#include "game/match/bots/bot_damage.h"
#include "game/match/bots/weapon_image.h"

namespace {

bool HasPassed(float limit, double since) {
  return limit != -1 && Time::Now() > since + limit;
}

}

void RangeAttack::WhenStarted() {
  lastCheckTime = Time::Now();
  if (lastCheckMovingTime == -1) lastCheckMovingTime = lastCheckTime;
  Me().AISync->WeaponState = "Aimed";
  if (!Me().IsOnMesh()) return;
  Me().GoOnTo(Enemy().AttackTarget());
  if (Me().Gun) attackRate = Me().Gun->fireRate;
}

TaskResult RangeAttack::EachTick() {
  BehaviorData::Unit& me = Me();
  if (me.IsJumping()) return TaskResult::Running;
  if (!Enemy().Exist() || me.IsDead() || !me.Agent) return TaskResult::Failure;
  if (LeapsToEnemy()) return TaskResult::Running;
  // Ends with the target kept, unlike the limit below, which drops it.
  if (HasPassed(checkingTime, lastCheckTime)) {
    me.ShowWalk();
    return TaskResult::Success;
  }
  if (HasPassed(maxMovingTime, lastCheckMovingTime)) {
    DropTarget();
    return TaskResult::Failure;
  }
  return Fight();
}

TaskResult RangeAttack::Fight() {
  BehaviorData::Unit& me = Me();
  const double now = Time::Now();
  const float distance = Distance(me.Root->Position(), Enemy().AttackTarget()->Position());
  Chase();
  AimAtEnemy();
  if (canAtack) {
    // With an atackDelay of 2.5, a burst that began at 10 ends on the first tick after 12.5.
    if (now > attackTime) {
      canAtack = false;
      return TaskResult::Success;
    }
    ShootWhenDue();
    // Shooting counts as progress; otherwise, a time limit could end the task in the middle of a
    // burst.
    lastCheckTime = lastCheckMovingTime = now;
  }
  // An enemy behind a wall isn't near: the bot must continue on its way.
  if (distance <= me.AttackSettings.MinAtackRange && HasFreeLine(me.AttackSettings.MinAtackRange)) {
    lastCheckMovingTime = now;
    // Overrules the release in Chase() earlier in this tick, so the bot stands still at this
    // distance.
    me.StopAgent(true);
    // It shoots before it steps aside. Otherwise, two bots that meet at a corner would both step aside
    // forever, and a bot without room to step aside would never defend itself.
    StartAtackRange();
    return hasShot_ ? TaskResult::Success : TaskResult::Running;
  }
  if (distance <= me.AttackSettings.StartAtackRange) {
    lastCheckMovingTime = now;
    StartAtackRange();
  }
  return TaskResult::Running;
}

void RangeAttack::Chase() {
  Me().Chase(*Enemy().AttackTarget());
  Me().StopAgent(false);
  Me().AISync->target = Enemy().AttackTarget();
  Me().ShowWalk();
}

// Also turns up and down.
void RangeAttack::AimAtEnemy() const {
  if (!Me().Gun) return;
  const Vec3 way = Enemy().AttackTarget()->Position() - Me().Gun->Owner().Position();
  // A zero vector has no direction to look in.
  if (way == Vec3(0)) return;
  // With a RotationSpeed of 5 and a frame of 0.02 seconds, the bot turns a tenth of the remaining
  // way, so it slows down as it comes to bear.
  const float share = Time::FrameTime() * Me().AttackSettings.RotationSpeed;
  Me().Root->SetRotation(Slerp(Me().Root->Rotation(), LookRotation(way), share));
}

void RangeAttack::DropTarget() {
  lastCheckMovingTime = Time::Now();
  // Must be read before the next line clears the target.
  Enemy().LastKnownPos = Enemy().AttackTarget()->Position();
  Enemy().SetAttackTarget(nullptr);
  Me().StandStill();
}

// --- a burst ---

void RangeAttack::StartAtackRange() {
  // Called on each tick within range. Without this return, every call would postpone the next
  // shot, and none would ever be due.
  if (canAtack) return;
  canAtack = true;
  hasShot_ = false;
  attackTime = Time::Now() + atackDelay;
  attackRateTime = Time::Now() + attackRate;
  if (Me().Gun) Me().Gun->bulletsLeft = Me().Gun->bulletsPerClip;
}

// A blocked or empty shot uses up its turn, too. With a rate of 0.3, a shot due at 10 but handled
// at 10.01, in a frame of 0.02 seconds, puts the next one at 10.3 and not at 10.31.
void RangeAttack::ShootWhenDue() {
  if (attackRateTime >= Time::Now()) return;
  const bool shoots = AtackRange();
  hasShot_ |= shoots;
  Me().AISync->WeaponState = shoots ? "Firing" : "Aimed";
  // Keeps the fire rate, even if the game is slow. After a longer delay, makes up for at most one frame.
  attackRateTime = std::max(attackRateTime, Time::Now() - Time::FrameTime()) + attackRate;
}

bool RangeAttack::AtackRange() {
  if (!Me().Gun || Me().Gun->bulletsLeft < 1 || !HasFreeLine(Me().AttackSettings.StartAtackRange))
    return false;
  --Me().Gun->bulletsLeft;
  kv_OnDamageInfo hit;
  hit.mDamage = Damage();
  hit.mHitPoint = Enemy().AttackTarget()->Position() + PlaceOnBody();
  hit.mHeatShot = IsHeadShot(heatShotPercent);
  hit.mWeapon = WeaponImageOf(Me().WeaponType);
  Hit(hit);
  return true;
}

// AtackRange() has checked the gun before it calls this. A gun damage of 50 with an atackCoef of
// 0.4 and a RemoteDmgCoef of 1.5 costs a human 30; against bots, BotVsBotDmgCoef replaces both
// factors.
float RangeAttack::Damage() const {
  const BehaviorData::Unit& me = Me();
  return me.Gun->damage * (Enemy().IsBot ? me.BotVsBotDmgCoef : atackCoef * me.AttackSettings.RemoteDmgCoef);
}
