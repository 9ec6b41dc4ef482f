#include "game/match/ai/tasks/morkin_chase.h"

#include "engine/base/random.h"
#include "engine/navigation/nav_agent.h"
#include "game/match/bots/ai_sync.h"
#include "game/match/bots/wall_point.h"
#include "game/match/player/player_animator.h"

namespace {

constexpr float kBlowChance = 0.3f;                                 // per tick, next to the target
constexpr float kWallNear = 5, kWallReached = 2, kLeapEnds = 1.6f;  // metres
constexpr float kOrdinaryAcceleration = 8, kLeapAcceleration = 40;  // metres per second squared
constexpr float kRushLength = 11;                                   // metres
constexpr float kRushSpeed = 8, kAsideSpeed = 14, kOntoSpeed = 9;   // metres per second
constexpr float kShortestAside = 2, kLongestAside = 2.2f;           // metres
constexpr float kDetour = 1.3f;    // a way is a detour if it is longer than the jump by this factor
constexpr float kInTheAir = 1.2f;  // seconds, when jumping aside
constexpr int kToTheLeft = 1, kPast = 3, kLeaps = 4;

}

void MorkinMoveToEnemy::WhenStarted() {
  if (!Me().IsOnMesh()) return;
  Me().GoOnTo(Enemy().AttackTarget());
  Strike(false);
  TakePace();
  Me().Agent->speed = _speed;
}

TaskResult MorkinMoveToEnemy::EachTick() {
  BehaviorData::Unit& me = Me();
  if (me.IsDead()) return TaskResult::Failure;
  if (me.IsJumping()) return TaskResult::Running;
  if (!Enemy().Exist() || !me.Agent) return TaskResult::Failure;
  // If it has arrived below an enemy who stands on something, it waits there. Otherwise, it would go on
  // patrol.
  if (!me.Agent->HasPath()) me.Chase(*Enemy().AttackTarget());
  if (!me.IsOnMesh() || !me.Agent->HasPath()) {
    me.StopAgent(true);
    return TaskResult::Failure;
  }
  me.ShowWalk();
  const float left = me.Agent->RemainingDistance();
  if (isDrift) {
    if (left <= kLeapEnds || !IsFinite(left) || me.Agent->Link()) EndLeap();
    return TaskResult::Running;
  }
  if (LeapsToEnemy()) return TaskResult::Running;
  CrawlWhereNeeded();
  if (isGoWall) {
    isGoWall = left > kWallReached;
    return TaskResult::Running;
  }
  const float distance = Distance(me.Root->Position(), Enemy().AttackTarget()->Position());
  if (me.Gun && distance <= static_cast<float>(me.Gun->range)) {
    me.StandStill();
    if (Random::Shared().Share() < kBlowChance) Atack();
    return TaskResult::Success;
  }
  Approach(distance);
  return TaskResult::Running;
}

void MorkinMoveToEnemy::Approach(float distance) {
  const auto& settings = Me().AttackSettings;
  if (distance >= settings.SprintDistanceEnd) return Run(_maxSpeed);
  if (distance < settings.JumpDistanceEnd || distance > settings.JumpDistanceBegin || !Leaps()) Run(_speed);
}

void MorkinMoveToEnemy::Run(float speed) {
  Me().StopAgent(false);
  Me().Agent->speed = speed;
  Me().Chase(*Enemy().AttackTarget());
  Me().AISync->target = Enemy().AttackTarget();
}

// --- jumps ---

// Compares a single random number with the probability of each action in turn.
bool MorkinMoveToEnemy::Leaps() {
  const float draw = Random::Shared().Share();
  const auto& odds = Me().AttackSettings;
  if (draw <= odds.WalkWallProbability && curWave <= Settings().CantGoOnWallWave && GoesToWall()) return true;
  if (draw <= odds.AtackJumpProbability && curWave >= Settings().CanAllJumpAfterWave) return LeapAround();
  if (draw > odds.JumpOnPlayerProbability || curWave < Settings().JumpOnPlayerAfterWave) return false;
  ShowLeap(0);
  Me().Chase(*Enemy().AttackTarget());
  Begin(kOntoSpeed, Me().Agent->acceleration);
  return true;
}

bool MorkinMoveToEnemy::GoesToWall() {
  const Vec3 place = Me().Agent->Owner().Position();
  const auto& walls = Me().MovementSettings.WallPoint;
  SceneObject* wall = walls ? walls->GetNearestPoint(place) : nullptr;
  if (!wall || lastWall_ == wall || Distance(wall->Position(), place) >= kWallNear) return false;
  lastWall_ = wall;
  isGoWall = true;
  Me().SetDestination(wall->Position());
  Me().AISync->target = Enemy().AttackTarget();
  return true;
}

// Jumps aside, or in later waves past the target. Returns false if there is no room.
bool MorkinMoveToEnemy::LeapAround() {
  Random& dice = Random::Shared();
  const SceneObject& unit = Me().Agent->Owner();
  const int type = dice.Between(1, kLeaps);
  if (type == kPast && curWave > Settings().GoOnBackAfterWave) {
    if (!AimJump(unit.Forward() * kRushLength)) return false;
    ShowLeap(0);
    Begin(kRushSpeed, kLeapAcceleration);
    return true;
  }
  const Vec3 aside = type == kToTheLeft ? -unit.Right() : unit.Right();
  if (!AimJump(aside * dice.Between(kShortestAside, kLongestAside))) return false;
  ShowLeap(type);
  Me().Animator->SetGrounded(false);
  landing_ = StartRoutine(CheckGounded());
  Begin(kAsideSpeed, kLeapAcceleration);
  return true;
}

// Makes the jump's end the destination. Returns false if there is no room: if the end is behind a wall or
// ledge, the monster would dash all the way around, and next to a wall, the jump would end immediately.
bool MorkinMoveToEnemy::AimJump(Vec3 jump) {
  Me().SetDestination(Me().Agent->Owner().Position() + jump);
  const float way = Me().Agent->RemainingDistance();
  return way > kLeapEnds && way < Length(jump) * kDetour;
}

void MorkinMoveToEnemy::Begin(float speed, float acceleration) {
  isDrift = true;
  Me().Agent->speed = speed;
  Me().Agent->acceleration = acceleration;
  Me().StopAgent(false);
  Me().AISync->target = Enemy().AttackTarget();
}

void MorkinMoveToEnemy::EndLeap() {
  StopRoutine(landing_);
  isDrift = false;
  SetSpeed(kWalk);
  Me().Agent->speed = _speed;
  Me().Agent->acceleration = kOrdinaryAcceleration;
  ShowLeap(0);
  Me().Animator->SetGrounded(true);
}

Routine MorkinMoveToEnemy::CheckGounded() {
  co_await Seconds(kInTheAir);
  if (Me().Animator) Me().Animator->SetGrounded(true);
}
