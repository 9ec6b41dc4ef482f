// A match with one player on a field of 30 m, and bots whose behaviour trees only count how often they run.
#pragma once

#include "engine/navigation/nav_agent.h"
#include "engine/physics/colliders.h"
#include "engine/scene/frame.h"
#include "engine/scene/template.h"
#include "engine/trees/tree.h"
#include "game/framework/core/app_controller.h"
#include "game/match/ai/tree_variables.h"
#include "game/match/bots/ai_sync.h"
#include "game/match/bots/blackboard.h"
#include "game/match/bots/trees_controller.h"
#include "game/match/bots/unit_behavior_initializer.h"
#include "game/match/player/player_animator.h"
#include "game/match/player/player_damage_manager.h"
#include "game/match/rules/game_manager.h"
#include "services/rooms/client.h"
#include "services/rooms/network_view.h"

// Provides the parts from which the bot tests build a match: a bot prefab, a tree that counts its
// ticks, a field and a game manager. PrepareSkirmish has to run before a bot is spawned, since it
// registers the templates and the tree they load. Within it, the variable types and CountTicks are
// registered before the tree file that names them. BuildField and AddMatch then create the scene
// objects.
class CountTicks : public Action {
 public:
  FIELDS(CountTicks, dataHolder)
  std::shared_ptr<BehaviorDataHolderSharedVariable> dataHolder;
  // Shared by all instances of the task, so bots are told apart by their data holder. A holder's
  // first tick creates its entry at zero and raises it to 1.
  inline static std::map<const BehaviorDataHolder*, int> ticks;

 protected:
  TaskResult EachTick() override {
    ++ticks[dataHolder->Value().get()];
    // The task never finishes, so the tree stays on it and comes back here on its next tick.
    return TaskResult::Running;
  }
};

inline void BuildSkirmishBot(SceneObject& root) {
  // The right side of an assignment is evaluated first, so kv_AISync is added before the
  // NetworkView that observes it.
  root.Add<NetworkView>().observed = &root.Add<kv_AISync>();
  root.Get<kv_AISync>()->IsAI = true;
  root.Add<kv_PlayerDamageManager>().IsAI = true;
  root.Add<NavAgent>();
  SceneObject& body = root.AddChild("Body");
  body.Add<CapsuleCollider>();
  auto& figure = body.Add<kv_PlayerAnimator>();
  root.Get<kv_AISync>()->m_PlayerAnimation = &figure;
  root.AddChild("Brain").Add<UnitBehaviorInitializer>();
}

inline void PrepareSkirmish() {
  AddTreeVariables();
  TreeTypes::AddTask<CountTicks>();
  Resources::Add("Trees/Counting", std::make_shared<TreeFile>(Json::parse(
                                       R"({ "variables": { "DataHolder": "BehaviorDataHolderSharedVariable" },
      "needs": ["DataHolder"], "root": { "task": "CountTicks" } })")));
  // All three names lead to the counting tree, so the choice of tree doesn't matter until a test
  // registers another one under such a name.
  for (const char* tree : {"BotTree", "MorkinTree", "BossTree"}) {
    Template::Register(std::string("Prefabs/AI/") + tree,
                       [](SceneObject& root) { root.Add<Tree>("Trees/Counting"); });
  }
  Template::Register("Prefabs/AI/Bot", BuildSkirmishBot);
}

// Two platforms are 2 m and 4 m away from the ground, which has links to them.
inline void BuildField() {
  // Each block is 1 m high with its centre at -0.5, so the walkable top is at height 0. The ground
  // ends at 15 m; the platforms begin at 22 - 5 = 17 m along z and 24 - 5 = 19 m along x.
  const std::vector<NavBlock> blocks{{.centre = {0, -0.5f, 0}, .size = {30, 1, 30}},
                                     {.centre = {0, -0.5f, 22}, .size = {10, 1, 10}},
                                     {.centre = {24, -0.5f, 0}, .size = {10, 1, 10}}};
  Create("Ground").Add<NavMesh>().Bake(
      blocks, {{{0, 0, 14.5f}, {0, 0, 17.4f}, true}, {{14.5f, 0, 0}, {19.5f, 0, 0}, true}});
}

inline kv_GameManager& AddMatch() {
  return Create("Match").Add<kv_GameManager>();
}
