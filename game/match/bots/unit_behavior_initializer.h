// Gives a bot or monster its behaviour and takes it away again: the tree below this object, and the tree's
// blackboard. Only in the master's game.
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
  // May be set by the template. Otherwise, the level's own are used.
  Ref<PatrolPath> _patrolPath;
  Ref<WallPoint> _wallPoint;
  bool canMove = true;

  // How good the template's bots are.
  bool isForBeginners = false;              // suitable opponents for beginners
  std::optional<float> lookRange;           // metres; empty: the blackboard's default
  float harmToPlayers = 1, harmToBots = 1;  // factors on the damage according to the settings

  Tree* BehaviorTree() const;  // null after it was returned to its pool, even if another unit has it now
  const std::shared_ptr<BehaviorDataHolder>& DataHolder() const { return dataHolder; }

  // Takes a tree if there is none, and updates the blackboard. Target, effects and orders are kept.
  virtual void SetDataHolder();
  // Call this on death, and when another game becomes the master. Also disables the agent.
  void ReleaseTree();

  void SetAtackRange();  // sets the unit's range from its gun's
  virtual void SetMorkinSettings();

  // The unit's components, on its root object.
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

  virtual Tree* TakeTree();     // gets a tree from the pool for this kind of unit
  bool AttachTree(Tree* tree);  // attaches it below this object; null: deactivates this object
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
