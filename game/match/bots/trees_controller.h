// Lends behaviour trees to the bots and monsters of a match. Trees only exist in the master's game.
#pragma once

#include "engine/base/ordered_map.h"
#include "game/account/catalogue/morkin_settings.h"
#include "game/framework/core/singletons.h"

class PatrolPath;
class Tree;
class WallPoint;
class kv_GameManager;

class TreesController : public DontDestroyMonoSingleton<TreesController> {
 public:
  // Bots only attack humans after this delay, in seconds, which depends on whether the player has ever won.
  // It runs once per process, from the start of the first match with bots, and then sets CanAtackPlayer.
  int PlayerFirstWinTimeDelay = 60, PlayerAfterWinTimeDelay = 5;
  bool CanAtackPlayer = false;

  // These return an active tree. Attach it below the unit. They return null if there is no template.
  Tree* GetBehaviorTree();
  Tree* GetMorkinBehaviorTree();
  Tree* GetBossBehaviorTree(MorkinType kind);  // one per kind, or more if several bosses are alive

  void ReleaseBehaviorTree(Tree* tree);  // returns it to its pool; ignores null and the trees of bosses
  void DisableAllTrees();                // call this before leaving the match's scene

  kv_GameManager* GameManager();
  void SetGameManager(kv_GameManager* manager);
  ::PatrolPath* PatrolPath();  // the level's, or null
  ::WallPoint* WallPoint();    // the level's, or null

 protected:
  void WhenStarted() override;

 private:
  struct PooledTree {
    Ref<Tree> tree;
    bool isAvaible = true;
  };
  struct Pool {
    std::string namePrefix;
    std::vector<PooledTree> trees;
  };
  Tree* Take(Pool& pool, const std::string& prefab);
  static Tree* Make(const std::string& prefab);
  void Return(PooledTree& entry);
  Routine SpareHumansAtFirst();

  Pool _behaviorTrees{"ShareBehaviorTree_", {}}, _behaviorMorkinsTrees{"MorkinsBehaviorTree_", {}};
  OrderedMap<MorkinType, Ref<Tree>> _behaviorBossesTrees;
  Ref<kv_GameManager> _gameManager;
  Ref<::PatrolPath> _patrolPath;
  Ref<::WallPoint> _wallPoint;
};
