#include "content/match/opponents.h"

#include "content/match/avatars.h"
#include "content/match/match_scene.h"
#include "engine/navigation/nav_agent.h"
#include "engine/physics/character_mover.h"
#include "engine/physics/layers.h"
#include "engine/scene/template.h"
#include "engine/trees/tree.h"
#include "game/ai/ai_sync.h"
#include "game/ai/tasks/all_tasks.h"
#include "game/ai/tree_variables.h"
#include "game/ai/unit_behavior_initializer.h"
#include "game/backend/character/customization.h"
#include "game/player/body_part_manager.h"
#include "game/player/player_animator.h"
#include "game/player/player_damage_manager.h"
#include "game/player/player_movement.h"
#include "game/player/player_settings.h"
#include "game/scene/skinned_mesh_manager.h"
#include "services/rooms/network_view.h"

namespace {

constexpr float kRootHeight = 0.9f;  // above the ground, where a standing mover's root comes to rest
constexpr float kStreamsPerSecond = 10;
constexpr std::uint32_t kWalkedOn = 1;  // the areas of the ground; monsters crawl on the others, too

// All that is a bot's but its brain.
SceneObject& BuildFighter(SceneObject& root) {
  root.layer = Physics::Layer("Movers");
  root.Add<kv_PlayerSettings>();
  auto& view = root.Add<NetworkView>();
  auto& mover = root.Add<CharacterMover>();
  auto& agent = root.Add<NavAgent>();
  auto& twin = root.Add<kv_AISync>();
  auto& damage = root.Add<kv_PlayerDamageManager>();
  const auto& movement = root.Add<kv_PlayerMovement>();
  AddSource(root);
  AddSteps(root);
  const AvatarBody body = AddAvatarBody(root);

  agent.baseOffset = kRootHeight;
  agent.speed = movement.walkSpeed;
  agent.areas = kWalkedOn;
  view.observed = &twin;
  view.streamsPerSecond = kStreamsPerSecond;
  twin.customization = &body.look;
  twin.m_PlayerAnimation = &body.animator;
  damage.mBodyManager = &body.hitBoxes;
  damage.DecalScript = &body.marks;
  damage.m_charactercontroller = &mover;
  damage.m_Ragdoll = Resources::Load<Template>("Ragdoll");
  for (kv_PhotonHelper* part : root.GetAllBelow<kv_PhotonHelper>(true)) part->IsAI = true;
  return root;
}

void BuildBot(SceneObject& root) {
  BuildFighter(root).AddChild("Brain").Add<UnitBehaviorInitializer>();
}

}

void AddOpponents(const MatchScene&) {}

void RegisterOpponents() {
  AddTreeVariables();
  AddTreeTasks();
  Template::Register("Prefabs/AI/Bot_Easy_Team_1", BuildBot);
  Template::Register("Prefabs/AI/Bot_Easy_Team_2", BuildBot);
  Template::Register("Prefabs/AI/BotTree", [](SceneObject& root) { root.Add<Tree>("Trees/Bot"); });
}
