// The behaviour of a bot without a behaviour tree. It turns to the nearest enemy, shoots at intervals, and
// chases or circles the enemy; otherwise, it patrols. Don't use it together with a tree, because both control
// the agent. It only runs in the master's game.
//
// In the game, only the tutorial's instructor uses it. The bots and monsters of matches use the trees in
// content/Trees/, whose tasks are in game/match/ai/tasks/.
#pragma once

#include "game/match/bots/blackboard.h"
#include "game/match/rules/photon_helper.h"

class kv_AISync;
class kv_Gun;
class kv_PlayerDamageManager;
class kv_PlayerMovement;

class kv_SimpleAI : public kv_PhotonHelper {
 public:
  // Set by the template. Distances are in metres, times in seconds. The gun replaces the range, rate and
  // damage.
  float PatrolRadius = 20, LookRange = 25, FollowRange = 10, StopFollowRange = 20, AttackRange = 5,
        LosseRange = 50, HitRange = 20;
  float AttackRate = 3, UpdatePlayerEach = 5, runAroundRate = 2;
  float RotationLerp = 6, Damage = 20;
  int heatShotPercent = 0;  // percentage of hits to the head

  Ref<SceneObject> atackPoint;  // if set, the bot only goes there

  SceneObject* Target() const { return target.Get(); }
  void SetTarget(SceneObject* enemy);  // also makes the bot look at it, in all games
  kv_Gun* Gun();
  std::string WeaponImage() const;

 protected:
  void WhenCreated() override;
  void WhenEnabled() override;
  void WhenStarted() override;
  void WhenDisabled() override;
  void EachFrame() override;
  void WhenMasterSwitched(const PlayerPtr& master) override;
  virtual void Attack();

  void PickTarget();
  void Look();
  void CheckAtackTime(float distance);
  // Hits the target directly, with three times the gun's damage. False if the bot is dead, or the target
  // can't be damaged.
  bool Shoot();
  Ref<kv_AISync> AISync;

 private:
  void SetAtackRange();
  void UpdateList();
  void Fight();
  void RandomPatrol();
  void Follow();
  void StopFollow();
  bool HasPath() const;
  bool GoTo(Vec3 around, float radius);

  Ref<SceneObject> target;
  Ref<NavAgent> Agent;
  Ref<kv_Gun> gun;
  BehaviorData::GameVars match_;
  std::vector<BehaviorData::Candidate> PlayersInRoom;
  float remoteDmgCoef = 1;
  double attackTime = 0, runAroundTime = 0;  // when the bot may attack or change its position again
  bool Folowing = false;
};
