/*
 * Drives a bot frame by frame, but only in the master's game; elsewhere the agent is switched off
 * and EachFrame returns at once. Without a target, PickTarget searches PlayersInRoom, a list that
 * a timer rebuilds, and the bot patrols. With a target, Fight measures the distance once and lets
 * it decide about turning, attacking and moving. Movement goes through GoTo, while attackTime and
 * runAroundTime space out attacks and changes of position.
 */
#include "game/match/ai/simple_ai.h"

#include "engine/base/random.h"
#include "engine/navigation/nav_agent.h"
#include "engine/physics/casts.h"
#include "engine/time/time.h"
#include "game/match/bots/ai_sync.h"
#include "game/match/bots/bot_damage.h"
#include "game/match/player/player_damage_manager.h"
#include "game/match/player/player_movement.h"
#include "services/rooms/client.h"

namespace {

constexpr float kFirstList = 1;       // seconds
constexpr float kFollowsWithin = 10;  // metres less than the gun's range
constexpr float kHarm = 3;            // factor of the gun's damage

}

// --- set-up ---

void kv_SimpleAI::WhenCreated() {
  Agent = Get<NavAgent>();
  AISync = Get<kv_AISync>();
  StartTimer("UpdateList", kFirstList, UpdatePlayerEach, &kv_SimpleAI::UpdateList);
}
void kv_SimpleAI::WhenEnabled() {
  RandomPatrol();
}
void kv_SimpleAI::WhenDisabled() {
  RandomPatrol();
}
void kv_SimpleAI::WhenStarted() {
  Agent->SetEnabled(Rooms::IsMaster());
  attackTime = runAroundTime = Time::Now();
  // Must come before SetAtackRange, which multiplies the gun's damage by this factor.
  remoteDmgCoef = DamageFactorOfPlayer();
  SetAtackRange();
}
// The agent follows the role of master, so the bot goes on moving in the new master's game and
// stops being steered in the old one.
void kv_SimpleAI::WhenMasterSwitched(const PlayerPtr&) {
  Agent->SetEnabled(Rooms::IsMaster());
}

// Keeps both copies of the target equal. Null clears them, and PickTarget searches again in the
// next frame.
void kv_SimpleAI::SetTarget(SceneObject* enemy) {
  target = enemy;
  AISync->target = enemy;
}
kv_Gun* kv_SimpleAI::Gun() {
  if (!gun) gun = Owner().GetBelow<kv_Gun>(true);
  return gun.Get();
}
std::string kv_SimpleAI::WeaponImage() const {
  return AISync->WeaponImage();
}

// Without a gun, the template's values stay. PickTarget calls this again, so a gun that was not
// there at the start still counts. A range of 40 gives an AttackRange of 40 and a FollowRange of
// 30.
void kv_SimpleAI::SetAtackRange() {
  if (!Gun()) return;
  AttackRange = static_cast<float>(gun->range);
  FollowRange = AttackRange - kFollowsWithin;
  AttackRate = gun->fireRate;
  Damage = gun->damage * remoteDmgCoef;
}

// Builds a copy, so somebody who joins becomes a candidate only at the next run of the timer.
void kv_SimpleAI::UpdateList() {
  PlayersInRoom = match_.AllPlayers();
  const auto& bots = match_.AllBots();
  PlayersInRoom.insert(PlayersInRoom.end(), bots.begin(), bots.end());
}

// --- each frame ---

void kv_SimpleAI::EachFrame() {
  if (!Rooms::IsMaster()) return;
  if (target) {
    Fight();
  } else {
    PickTarget();
    if (!HasPath()) RandomPatrol();
  }
  AISync->velocity = Agent->Velocity();
}

void kv_SimpleAI::PickTarget() {
  float nearest = LookRange;
  SceneObject* enemy = nullptr;
  for (const auto& [avatar, player] : PlayersInRoom) {
    if (!avatar || (GetGameMode() != GameMode::FFA && GetTeamEnum(player) == AISync->Team())) continue;
    const float distance = Distance(avatar->Position(), Owner().Position());
    // The list contains this bot too, at distance 0, so the first test keeps it from choosing
    // itself. The second leaves only candidates nearer than the best so far.
    if (distance == 0 || distance >= nearest) continue;
    nearest = distance;
    enemy = avatar.Get();
  }
  if (!enemy) return;
  SetAtackRange();
  SetTarget(enemy);
}

void kv_SimpleAI::Fight() {
  const float distance = Distance(Owner().Position(), target->Position());
  if (distance < LookRange) {
    Look();
  } else if (!HasPath()) {
    RandomPatrol();
  }
  // This may clear the target, so code after it in the same frame must test target before using
  // it.
  if (distance < AttackRange) CheckAtackTime(distance);
  // With a StopFollowRange of 20 and a gun range of 40, the bot chases between 20 and 30 metres
  // and circles below 20. Without a path, it takes the second branch at any distance.
  if (distance > StopFollowRange && distance < FollowRange && HasPath()) {
    Follow();
  } else if (distance < StopFollowRange || !HasPath()) {
    StopFollow();
  }
  if (distance >= LosseRange && !HasPath()) RandomPatrol();
}

void kv_SimpleAI::Look() {
  const Vec3 way = target ? target->Position() - Owner().Position() : Vec3(0);
  if (way == Vec3(0) || !Gun()) return;
  // Turns by a share of the remaining angle: with a RotationLerp of 6 and a frame of 1/60 second,
  // a tenth of it.
  Owner().SetRotation(Slerp(Owner().Rotation(), LookRotation(way), Time::FrameTime() * RotationLerp));
}

// --- movement ---

bool kv_SimpleAI::HasPath() const {
  return Agent->HasPath();
}

// Goes to a random place near `around`. False if the bot isn't on the mesh.
bool kv_SimpleAI::GoTo(Vec3 around, float radius) {
  if (!Agent || !Agent->ActiveAndEnabled() || !Agent->OnMesh()) return false;
  if (auto* movement = Get<kv_PlayerMovement>()) movement->run = bool(atackPoint);
  // An atackPoint overrides both parameters, so patrolling, following and circling all lead to it.
  if (atackPoint) return Agent->SetDestination(atackPoint->Position()), true;
  const auto place = NearestOnMesh(around + Random::Shared().InUnitSphere() * radius, radius, kWalkedOn);
  // If no place is found, the old destination stays, but the result is still true, so StopFollow
  // starts its wait anyway.
  if (place) Agent->SetDestination(place->position);
  return true;
}

void kv_SimpleAI::RandomPatrol() {
  GoTo(Owner().Position(), PatrolRadius);
}
void kv_SimpleAI::Follow() {
  // Finishes the current path first. Otherwise, each frame would draw another random place near
  // the enemy.
  if (Folowing && HasPath()) return;
  Folowing = GoTo(target ? target->Position() : Vec3(0), HitRange) && !atackPoint && HasPath();
}
// Moves at most once per runAroundRate. The wait starts only if GoTo succeeded, so a bot off the
// mesh tries again in the next frame.
void kv_SimpleAI::StopFollow() {
  if (Time::Now() <= runAroundTime) return;
  if (GoTo(target ? target->Position() : Vec3(0), StopFollowRange))
    runAroundTime = Time::Now() + runAroundRate;
}

// --- attack ---

void kv_SimpleAI::CheckAtackTime(float distance) {
  if (Time::Now() <= attackTime) return;
  // Set before the tests below, so an attempt that fails, for example because a wall is in the
  // way, also uses up the whole interval.
  attackTime = Time::Now() + AttackRate;
  if (distance > HitRange || !target) return;
  const auto* health = target->Get<kv_PlayerDamageManager>();
  if (health && health->IsDead()) return SetTarget(nullptr);
  CastFilter others;
  others.skip = &Owner();
  const Vec3 from = Owner().Position();
  const auto hit = Physics::Ray(from, target->Position() - from, AttackRange, others);
  // The ray may hit a child object, so the roots are compared. Anything else that it meets first
  // prevents the attack.
  if (hit && &hit->object->Root() == &target->Root()) Attack();
}

// Relies on CheckAtackTime having found a target.
void kv_SimpleAI::Attack() {
  auto* victim = target->Root().Get<kv_PlayerDamageManager>();
  if (!victim) return;
  kv_OnDamageInfo hit;
  hit.mDamage = Damage;
  hit.mDirection = Owner().Position();
  hit.mHitPoint = Vec3(1);
  hit.mFrom = "AI";
  victim->GetDamage(hit);
}

// Needs a target, because it is used before any test.
bool kv_SimpleAI::Shoot() {
  const auto* own = Get<kv_PlayerDamageManager>();
  auto* victim = VictimOf(*AISync, target->Root());
  if (!victim || !Gun() || (own && own->IsDead())) return false;
  kv_OnDamageInfo hit;
  // Calculated from the gun and not from Damage, so remoteDmgCoef has no part in this value.
  hit.mDamage = gun->damage * kHarm;
  hit.mHitPoint = target->Position() + PlaceOnBody();
  hit.mHeatShot = IsHeadShot(heatShotPercent);
  hit.mWeapon = WeaponImage();
  gun->bulletsLeft = gun->clipsLeft = 10;  // the bot never has to reload
  HitDirectly(*victim, *AISync, gun, hit);
  return true;
}
