// What the behaviour tree of a bot or monster knows about its unit, its enemy and the match. The tasks of the
// tree access it through the variable "DataHolder". It only exists in the master's game.
#pragma once

#include "engine/scene/scene_object.h"
#include "game/match/weapons/gun.h"
#include "services/rooms/player.h"

class NavAgent;
class PatrolPath;
class WallPoint;
class kv_AISync;
class kv_GameManager;
class kv_GunManager;
class kv_PlayerAnimator;
class kv_PlayerDamageManager;
class kv_PlayerMovement;
class kv_RoomMenu;

class BehaviorDataHolder;

namespace BehaviorData {

// A possible target, and the player whose team and name it has.
struct Candidate {
  Ref<SceneObject> avatar;  // a root object
  PlayerPtr player;
};

// Objects and lists that all units of a match need.
class GameVars {
 public:
  kv_GameManager* GameManager();
  void SetGameManager(kv_GameManager* manager);
  kv_RoomMenu* RoomMenu();
  void SetRoomMenu(kv_RoomMenu* menu);

  // All units share these lists. They are valid until the next call. Dead players and bots stay in them until
  // their objects are destroyed.
  const std::vector<Candidate>& AllPlayers();  // human players with an avatar
  const std::vector<Candidate>& AllBots();     // empty if bots can't spawn

 private:
  Ref<kv_GameManager> _gameManager;
  Ref<kv_RoomMenu> _roomMenu;
};

struct UnitSettings {
  bool IsCaptain = false, IsSoulder = false, IsLoneWolf = false;
  bool CutSceneUnlock = false;
  bool DelayAfterLoseTarget = false;  // waits after losing its target
};

struct Effects {
  bool InStun = false, InFear = false;
};

struct MovementSettings {
  float TargetReachedDistance = 0.5f;  // metres
  bool CanPatrol = true, CanMove = true;
  bool CanRetreat = false;
  float RetreatHP = 0;
  float WalkSpeed = 0;  // factor of the normal speed
  bool UseCustomWalkSpeed = false;
  float CustomWalkSpeed = 0;
  float WaitAfterLoseTargetChance = 0;
  bool IsMoveOrderRecieved = false;
  bool WaitAfterLoseTarget = false;
  float PatrolSpeed = 0;
  bool UseCustomPatrolSpeed = false;
  float CustomPatrolSpeed = 0;
  bool RandomPatrol = true;  // false: follows the patrol path
  float RandomPatrolRadius = 20;
  Ref<::PatrolPath> PatrolPath;
  Ref<::WallPoint> WallPoint;
  Ref<SceneObject> Target;  // a marker at the unit's destination
};

struct AttackSettings {  // distances in metres, probabilities from 0 to 1
  bool CanShoot = false, IsRangeAttacker = false, IsMeleeAttacker = false;
  float SearchRadius = 20;
  float LookRange = 25;  // farther targets are ignored
  float StopFollowRange = 30;
  float StartAtackRange = 5, StartAtackMelee = 2;
  float MinAtackRange = 3, MinAtackMelee = 2.5f;
  float RotationSpeed = 6;
  int GrenadesCount = 2;
  float JumpDistanceBegin = 7, JumpDistanceEnd = 3;
  float AtackJumpProbability = 0.2f, JumpDriftProbability = 0.7f, JumpOnPlayerProbability = 0.7f,
        WalkWallProbability = 0.7f;
  float SprintDistanceEnd = 12;
  float RemoteDmgCoef = 1;  // factor on the gun's damage to human players
};

// The unit itself. UnitBehaviorInitializer sets its components.
class Unit {
 public:
  Ref<kv_PlayerMovement> Controller;
  Ref<kv_AISync> AISync;
  Ref<NavAgent> Agent;
  Ref<kv_PlayerAnimator> Animator;
  Ref<kv_GameManager> GameManager;
  Ref<kv_PlayerDamageManager> DamageManager;
  Ref<kv_GunManager> GunManager;
  Ref<kv_RoomMenu> RoomMenu;
  kv_Gun::weaponType WeaponType = kv_Gun::weaponType::Pistol;
  Ref<kv_Gun> Gun;
  float BotVsBotDmgCoef = 1;  // factor on the gun's damage to bots
  Ref<SceneObject> Root;
  BehaviorData::UnitSettings UnitSettings;
  BehaviorData::Effects Effects;
  BehaviorData::MovementSettings MovementSettings;
  BehaviorData::AttackSettings AttackSettings;
  bool IsMovingInProrgess = false;

  bool IsDead() const;  // also true without a damage manager
  bool IsOnMesh() const;

  // These do nothing while the agent is disabled or off the mesh.
  void StopAgent(bool state);
  void SetDestination(Vec3 goal);
  void GoOnTo(const SceneObject* goal);  // ignored unless the agent is stopped
  void Chase(const SceneObject& enemy);  // walks to the enemy's position

  // These change the unit's animation in all games.
  void ShowWalk();    // shows the unit walking at the agent's speed
  void StandStill();  // shows the unit standing, and stops the agent

  // Jumps across the link where the agent is waiting. Start it as a routine, then wait while IsJumping() is
  // true. Does nothing during another jump. The agent can walk on afterwards, even if the routine is stopped
  // early.
  static Routine JumpParabola(std::shared_ptr<BehaviorDataHolder> holder);
  bool IsJumping() const { return isJumping; }

 private:
  class JumpUnderWay;
  bool isJumping = false;
};

// The unit's target.
class Enemy {
 public:
  SceneObject* AttackTarget() const { return _attackTarget.Get(); }
  void SetAttackTarget(SceneObject* target);  // also sets Root and DamageManager, unless the target is null
  bool Exist() const;                         // true if it is alive
  bool CanAtack() const { return Exist(); }
  void Reset();  // clears the target and Root

  Ref<SceneObject> Root;
  Ref<kv_PlayerDamageManager> DamageManager;
  bool IsTargetLost = false;
  Vec3 LastKnownPos{0};
  bool IsBot = false;

 private:
  Ref<SceneObject> _attackTarget;
};

}

class BehaviorDataHolder {
 public:
  BehaviorData::GameVars GameVars;
  BehaviorData::Unit Me;
  BehaviorData::Enemy Enemy;
};
