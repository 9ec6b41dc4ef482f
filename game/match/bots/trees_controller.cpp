/*
 * Lends trees from two pools, one for bots and one for monsters, and makes a new one only when a
 * pool has none free. A lent tree is attached below its unit; giving it back switches it off and
 * moves it below this object for the next unit. Trees of bosses stay outside the pools and are
 * remembered by kind. The match's manager and the level's paths are looked up when needed, and
 * again after they are destroyed.
 */
#include "game/match/bots/trees_controller.h"

#include "engine/trees/tree.h"
#include "game/account/playfab_manager.h"
#include "game/match/bots/patrol_path.h"
#include "game/match/bots/wall_point.h"
#include "game/match/rules/game_manager.h"
#include "game/match/rules/utility_helper.h"

Tree* TreesController::GetBehaviorTree() {
  // The path only matters when the pool has no free tree, so a tree can be lent even without a
  // manager.
  return Take(_behaviorTrees, GameManager() ? GameManager()->BehaviorTreesPrefab : "");
}
Tree* TreesController::GetMorkinBehaviorTree() {
  return Take(_behaviorMorkinsTrees, GameManager() ? GameManager()->BehaviorTreesMorkinPrefab : "");
}

Tree* TreesController::Take(Pool& pool, const std::string& prefab) {
  for (PooledTree& entry : pool.trees) {
    if (!entry.isAvaible || !entry.tree) continue;
    entry.isAvaible = false;
    entry.tree->Owner().SetActive(true);
    return entry.tree.Get();
  }
  Tree* made = Make(prefab);
  if (!made) return nullptr;
  // Entries are never removed, so the size gives a new number each time: the first name ends in 0,
  // the second in 1.
  made->Owner().name = pool.namePrefix + ToText(pool.trees.size());
  pool.trees.push_back({made, false});
  return made;
}

Tree* TreesController::Make(const std::string& prefab) {
  const auto what = Resources::Load<Template>(prefab);
  return what ? Instantiate(*what).Get<Tree>() : nullptr;
}

// Bosses keep their trees. If the known tree has a parent, it belongs to another boss, and this one gets a
// new tree.
Tree* TreesController::GetBossBehaviorTree(MorkinType kind) {
  Ref<Tree>& recorded = _behaviorBossesTrees[kind];
  if (recorded && !recorded->Owner().Parent()) return recorded.Get();
  if (!GameManager()) return nullptr;
  const auto& bosses = GameManager()->BehaviorTreesBossPrefabs;
  const auto boss =
      std::find_if(bosses.begin(), bosses.end(), [&](const MorkinBosses& each) { return each.Type == kind; });
  // A second living boss of a kind replaces the record. The first keeps its tree, but it is no
  // longer known here.
  if (boss != bosses.end()) recorded = Make(boss->Tree);
  return boss == bosses.end() ? nullptr : recorded.Get();
}

void TreesController::ReleaseBehaviorTree(Tree* tree) {
  if (!tree) return;
  for (Pool* pool : {&_behaviorTrees, &_behaviorMorkinsTrees}) {
    for (PooledTree& entry : pool->trees) {
      // Trees of bosses match no entry and stay as they are.
      if (entry.tree.Get() == tree) Return(entry);
    }
  }
}

void TreesController::DisableAllTrees() {
  for (Pool* pool : {&_behaviorTrees, &_behaviorMorkinsTrees}) {
    for (PooledTree& entry : pool->trees) Return(entry);
  }
}

// A tree that was destroyed with its unit is never available again.
void TreesController::Return(PooledTree& entry) {
  entry.isAvaible = bool(entry.tree);
  if (!entry.tree) return;
  entry.tree->Owner().SetActive(false);
  // Below this object, the tree survives the destruction of its unit and the change of scene.
  entry.tree->Owner().SetParent(&Owner());
}

kv_GameManager* TreesController::GameManager() {
  if (!_gameManager) {
    const auto managers = kv_UtilityHelper::GetRootGameObjects<kv_GameManager>();
    if (!managers.empty()) _gameManager = managers.front();
  }
  return _gameManager.Get();
}
void TreesController::SetGameManager(kv_GameManager* manager) {
  _gameManager = manager;
}

::PatrolPath* TreesController::PatrolPath() {
  if (!_patrolPath) _patrolPath = Find<::PatrolPath>();
  return _patrolPath.Get();
}
::WallPoint* TreesController::WallPoint() {
  if (!_wallPoint) _wallPoint = Find<::WallPoint>();
  return _wallPoint.Get();
}

void TreesController::WhenStarted() {
  StartRoutine(SpareHumansAtFirst());
}

Routine TreesController::SpareHumansAtFirst() {
  const bool hasWon = PlayFabManager::Instance()->GetStatistics("NumOfWins") != 0;
  // With the default delays, 0 wins give 60 seconds and any other value gives 5.
  co_await Seconds(static_cast<float>(hasWon ? PlayerAfterWinTimeDelay : PlayerFirstWinTimeDelay));
  CanAtackPlayer = true;
}
