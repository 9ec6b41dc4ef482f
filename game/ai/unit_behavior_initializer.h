// Gives an opponent its brain and takes it away: the tree below this object, and the blackboard in it.
// Only the master client's opponents have one.
#pragma once

#include "engine/scene/scene_object.h"

class BehaviorDataHolder;
class NavAgent;
class PatrolPath;
class Tree;
class WallPoint;
class kv_AISync;
class kv_GameManager;
class kv_Gun;
class kv_GunManager;
class kv_PlayerAnimator;
class kv_PlayerDamageManager;
class kv_PlayerMovement;
class kv_RoomMenu;

class UnitBehaviorInitializer : public Component {
 public:
  // A template may set these; otherwise the level's own are taken.
  Ref<PatrolPath> _patrolPath;
  Ref<WallPoint> _wallPoint;
  bool canMove = true;

  // How good a template's bots are.
  bool isForBeginners = false;              // they can beat it
  std::optional<float> lookRange;           // metres; none: the blackboard's own
  float harmToPlayers = 1, harmToBots = 1;  // factors on what the settings say

  Tree* BehaviorTree() const;  // none when it has gone back to its pool, whoever has it now
  const std::shared_ptr<BehaviorDataHolder>& DataHolder() const { return dataHolder; }

  // Takes a tree when there is none, and fills the blackboard anew; target, effects and orders stay.
  virtual void SetDataHolder();
  void ReleaseTree();  // on death, and when another client becomes master: the agent is off from then on

  void SetAtackRange();  // by the gun's reach
  virtual void SetMorkinSettings();

  // The unit's parts, on its root object.
  kv_PlayerMovement* Controller();
  kv_PlayerAnimator* Animator();
  kv_AISync* AISync();
  NavAgent* Agent();
  kv_PlayerDamageManager* DamageManager();
  kv_GunManager* GunManager();
  kv_GameManager* GameManager();
  kv_RoomMenu* RoomMenu();
  kv_Gun* Gun();

 protected:
  void WhenCreated() override;
  void WhenEnabled() override;
  void OnCharacterChanged(std::string name);

  virtual Tree* TakeTree();  // from the pool for this kind of unit
  bool HangIn(Tree* tree);   // below this object; without a tree the object goes to sleep
  std::shared_ptr<BehaviorDataHolder> dataHolder;

 private:
  void SetRoutes();
  void LinkUnit();

  Ref<Tree> _behaviorTree;
  Ref<kv_PlayerMovement> _controller;
  Ref<kv_PlayerAnimator> _animator;
  Ref<kv_AISync> _aiSync;
  Ref<NavAgent> _agent;
  Ref<kv_PlayerDamageManager> _damageManager;
  Ref<kv_GunManager> gunManager;
  Ref<kv_RoomMenu> roomMenu;
};
