// A bot's brain without a tree: it turns to the nearest enemy around, fires at him whenever its time has
// come, chases or circles him, and otherwise roams. A bot has either this one or a tree, since both steer its
// agent. It thinks on the master client alone.
//
// In the game only the tutorial's instructor has one. Who fights in a match thinks by content/Trees/, whose
// tasks are in game/ai/tasks/.
#pragma once

#include "game/ai/blackboard.h"
#include "game/match/photon_helper.h"

class kv_AISync;
class kv_Gun;
class kv_PlayerDamageManager;
class kv_PlayerMovement;

class kv_SimpleAI : public kv_PhotonHelper {
 public:
  // Set by the template. Distances are in metres, times in seconds; a gun sets its own range, rate and
  // damage.
  float PatrolRadius = 20, LookRange = 25, FollowRange = 10, StopFollowRange = 20, AttackRange = 5,
        LosseRange = 50, HitRange = 20;
  float AttackRate = 3, UpdatePlayerEach = 5, runAroundRate = 2;
  float RotationLerp = 6, Damage = 20;
  int heatShotPercent = 0;  // of the hits are in the head

  Ref<SceneObject> atackPoint;  // while it is set, the bot goes nowhere else

  SceneObject* Target() const { return target.Get(); }
  void SetTarget(SceneObject* enemy);  // others see it look there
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
  bool Shoot();  // a direct hit with three times the gun's harm; false: it is dead, or nobody can be hurt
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
  double attackTime = 0, runAroundTime = 0;  // until when it waits
  bool Folowing = false;
};
