// Lends behaviour trees to the opponents of a match. They exist on the master client alone.
#pragma once

#include "engine/base/ordered_map.h"
#include "game/ai/morkin_settings.h"
#include "game/framework/core/singletons.h"

class PatrolPath;
class Tree;
class WallPoint;
class kv_GameManager;

class TreesController : public DontDestroyMonoSingleton<TreesController> {
 public:
  int PlayerFirstWinTimeDelay = 60, PlayerAfterWinTimeDelay = 5;  // seconds; the first for who has never won
  bool CanAtackPlayer = false;  // humans may be targets: once that delay has passed, counted for the process

  // The tree is awake and runs. Whoever takes it hangs it below his unit; none without a template.
  Tree* GetBehaviorTree();
  Tree* GetMorkinBehaviorTree();
  Tree* GetBossBehaviorTree(MorkinType kind);  // one for each kind, and more while several bosses live

  void ReleaseBehaviorTree(Tree* tree);  // back to its pool; a boss's tree and none are passed over
  void DisableAllTrees();                // before the match's scene ends

  kv_GameManager* GameManager();
  void SetGameManager(kv_GameManager* manager);
  ::PatrolPath* PatrolPath();  // the level's, or none; so with the next
  ::WallPoint* WallPoint();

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
