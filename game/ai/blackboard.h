// What one opponent knows. The tasks of its tree reach the unit only through this, as the tree's variable
// "DataHolder"; it exists on the master client alone.
#pragma once

#include "engine/scene/scene_object.h"
#include "game/weapons/gun.h"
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

// Somebody who may be attacked, and the player whose team and name count for him.
struct Candidate {
  Ref<SceneObject> avatar;  // a root
  PlayerPtr player;
};

// What all units of a match look up.
class GameVars {
 public:
  kv_GameManager* GameManager();
  void SetGameManager(kv_GameManager* manager);
  kv_RoomMenu* RoomMenu();
  void SetRoomMenu(kv_RoomMenu* menu);

  // Shared by all units and good until the next call. A dead one stays until his object ends.
  const std::vector<Candidate>& AllPlayers();  // the humans with an avatar
  const std::vector<Candidate>& AllBots();     // empty where bots may not spawn

 private:
  Ref<kv_GameManager> _gameManager;
  Ref<kv_RoomMenu> _roomMenu;
};

struct UnitSettings {
  bool IsCaptain = false, IsSoulder = false, IsLoneWolf = false;
  bool CutSceneUnlock = false;
  bool DelayAfterLoseTarget = false;  // lingers after losing its target
};

struct Effects {
  bool InStun = false, InFear = false;
};

struct MovementSettings {
  float TargetReachedDistance = 0.5f;  // metres
  bool CanPatrol = true, CanMove = true;
  bool CanRetreat = false;
  float RetreatHP = 0;
  float WalkSpeed = 0;  // a factor
  bool UseCustomWalkSpeed = false;
  float CustomWalkSpeed = 0;
  float WaitAfterLoseTargetChance = 0;
  bool IsMoveOrderRecieved = false;
  bool WaitAfterLoseTarget = false;
  float PatrolSpeed = 0;
  bool UseCustomPatrolSpeed = false;
  float CustomPatrolSpeed = 0;
  bool RandomPatrol = true;  // instead of the patrol path
  float RandomPatrolRadius = 20;
  Ref<::PatrolPath> PatrolPath;
  Ref<::WallPoint> WallPoint;
  Ref<SceneObject> Target;  // the marker at the place where the unit is to go
};

struct AttackSettings {  // distances in metres, probabilities from 0 to 1
  bool CanShoot = false, IsRangeAttacker = false, IsMeleeAttacker = false;
  float SearchRadius = 20;
  float LookRange = 25;  // nobody farther away is chosen as a target
  float StopFollowRange = 30;
  float StartAtackRange = 5, StartAtackMelee = 2;
  float MinAtackRange = 3, MinAtackMelee = 2.5f;
  float RotationSpeed = 6;
  int GrenadesCount = 2;
  float JumpDistanceBegin = 7, JumpDistanceEnd = 3;
  float AtackJumpProbability = 0.2f, JumpDriftProbability = 0.7f, JumpOnPlayerProbability = 0.7f,
        WalkWallProbability = 0.7f;
  float SprintDistanceEnd = 12;
  float RemoteDmgCoef = 1;  // on the gun's damage against humans
};

// The unit itself. Its initializer links the components.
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
  float BotVsBotDmgCoef = 1;  // on the gun's damage against bots
  Ref<SceneObject> Root;
  BehaviorData::UnitSettings UnitSettings;
  BehaviorData::Effects Effects;
  BehaviorData::MovementSettings MovementSettings;
  BehaviorData::AttackSettings AttackSettings;
  bool IsMovingInProrgess = false;

  bool IsDead() const;  // or was never alive
  bool IsOnMesh() const;

  // These do nothing while the agent is off the mesh or switched off.
  void StopAgent(bool state);
  void SetDestination(Vec3 goal);
  void GoOnTo(const SceneObject* goal);  // an agent that is under way keeps its way
  void Chase(const SceneObject& enemy);  // to where he stands

  // What its figure shows to everybody.
  void ShowWalk();    // as fast as the agent
  void StandStill();  // stops the agent, too

  // Leaps over the link at which the agent stands; a task runs it as a routine and waits while IsJumping().
  // Does nothing while a jump is under way. However it ends, the agent can walk on.
  static Routine JumpParabola(std::shared_ptr<BehaviorDataHolder> holder);
  bool IsJumping() const { return isJumping; }

 private:
  class JumpUnderWay;
  bool isJumping = false;
};

// Whom the unit attacks.
class Enemy {
 public:
  SceneObject* AttackTarget() const { return _attackTarget.Get(); }
  void SetAttackTarget(SceneObject* target);  // with its root and health; none leaves those two as they are
  bool Exist() const;                         // and lives
  bool CanAtack() const { return Exist(); }
  void Reset();  // forgets target and root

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
