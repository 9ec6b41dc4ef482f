#include "content/match/opponents.h"

#include "content/match/avatars.h"
#include "content/match/match_scene.h"
#include "engine/base/names.h"
#include "engine/base/random.h"
#include "engine/navigation/nav_agent.h"
#include "engine/physics/character_mover.h"
#include "engine/physics/layers.h"
#include "engine/scene/template.h"
#include "engine/sound/audio_source.h"
#include "engine/trees/tree.h"
#include "game/account/character/customization.h"
#include "game/framework/scene/helpers/destroy_after.h"
#include "game/framework/scene/skinned_mesh_manager.h"
#include "game/match/ai/ai_tutor.h"
#include "game/match/ai/morkin_behavior_initializer.h"
#include "game/match/ai/tasks/all_tasks.h"
#include "game/match/ai/tree_variables.h"
#include "game/match/arena/random_sounds.h"
#include "game/match/bots/ai_sync.h"
#include "game/match/bots/monster_waves.h"
#include "game/match/bots/patrol_path.h"
#include "game/match/bots/unit_behavior_initializer.h"
#include "game/match/bots/wall_point.h"
#include "game/match/player/body_part_manager.h"
#include "game/match/player/player_animator.h"
#include "game/match/player/player_damage_manager.h"
#include "game/match/player/player_movement.h"
#include "game/match/player/player_settings.h"
#include "game/match/rules/game_manager.h"
#include "game/match/weapons/gun_manager.h"
#include "services/rooms/network_view.h"

namespace {

constexpr float kStreamsPerSecond = 10;
constexpr float kRoaming = 1.5f;   // metres per second, for monsters that haven't found anyone yet
constexpr float kRisingStays = 4;  // seconds until the effect of a rising monster is removed
constexpr float kBossSize = 1.3f;  // relative to other monsters
constexpr float kCallVolume = 0.6f, kCallsFullUpTo = 8;  // full volume up to this distance, in metres
constexpr float kVoiceSpread = 0.1f;   // how much the pitch varies between monsters of a kind
constexpr float kBetweenCalls = 0.4f;  // seconds; in addition, each clip ends with a pause
constexpr const char* kWaysOfRising[] = {"Dig", "Burst", "Heave"};  // in the order of the figure's animations

// Adds the sound source for a monster's calls. At 30 m it is still as loud as the music, but a whole pack
// nearby isn't too loud.
AudioSource& AddCall(SceneObject& object) {
  AudioSource& source = AddSource(object);
  source.volume = kCallVolume;
  source.fullUpTo = kCallsFullUpTo;
  return source;
}

AudioClipItems CallsOf(MorkinType kind) {
  return {{Resources::Load<AudioClip>("Sounds/Monsters/" + std::string(EnumName(kind)))}};
}

// Makes the boss larger than the rest of the pack, so that players recognise him. The scale is relative to
// the middle of his body, so he is also raised.
class BossStature : public Component {
 public:
  // Set in advance: a monster killed while it rises has already left the root when this starts.
  Ref<kv_AISync> twin;

 private:
  void WhenStarted() override {
    if (!twin || twin->MorkinType != MorkinType::BossCorran) return;
    Owner().SetLocalScale(Vec3(kBossSize));
    Owner().SetLocalPosition(Owner().LocalPosition() +
                             kUp * (kBossSize - 1) * kv_PlayerMovement::kRootHeight);
  }
};

// Gives each monster a slightly different pitch, and the boss his own clips.
class OwnVoice : public Component {
 private:
  void WhenStarted() override {
    auto& voice = *Get<RandomSoundFxMFController>();
    voice.audioSource->pitch = Random::Shared().Between(1 - kVoiceSpread, 1 + kVoiceSpread);
    if (voice.AISync->MorkinType == MorkinType::BossCorran)
      voice.AmbienceMonserClips = CallsOf(MorkinType::BossCorran);
  }
};

// Adds the calls that a monster repeats. They tell players which kind it is, and where. They stop when it
// dies.
void AddVoice(SceneObject& monster) {
  SceneObject& mouth = monster.AddChild("Voice");
  AudioSource& source = AddCall(mouth);
  mouth.Add<OwnVoice>();  // first, because the next component already chooses a clip when it starts
  auto& voice = mouth.Add<RandomSoundFxMFController>();
  voice.audioSource = &source;
  voice.AISync = monster.Get<kv_AISync>();
  voice.pace.weitTime = kBetweenCalls;
  voice.AmbienceMClips = CallsOf(MorkinType::Male);
  voice.AmbienceFClips = CallsOf(MorkinType::Female);
  voice.AmbienceMonserClips = CallsOf(MorkinType::Monster1);
}

// Builds a bot without its behaviour.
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

  agent.baseOffset = movement.kRootHeight;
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

UnitBehaviorInitializer& BuildBot(SceneObject& root) {
  BuildFighter(root);
  root.Get<kv_AISync>()->rifles = {1, 6, 10, 28, 47};  // equally strong weapons
  return root.AddChild("Brain").Add<UnitBehaviorInitializer>();
}

// This bot overlooks most players and causes little damage, so that beginners can win.
void BuildBotForBeginners(SceneObject& root) {
  UnitBehaviorInitializer& brain = BuildBot(root);
  brain.isForBeginners = true;
  brain.lookRange = 8;
  brain.harmToPlayers = 0.3f;
  brain.harmToBots = 0.05f;
}

// A bot that the tutorial controls. It counts as an enemy, but nobody aims at it, and shots pass through it.
void BuildTutor(SceneObject& root) {
  BuildFighter(root).Add<kv_AITutor>().IsAI = true;
  root.Get<kv_PlayerDamageManager>()->mBodyManager->HitBoxTag = "LocalPlayer";
  root.Get<kv_AISync>()->rifles = {1};
}

void BuildMonster(SceneObject& root) {
  BuildFighter(root);
  auto& agent = *root.Get<NavAgent>();
  agent.areas = ~0u;
  agent.speed = kRoaming;
  auto& twin = *root.Get<kv_AISync>();
  twin.gunManager = &root.AddChild("Claws").Add<kv_GunManager>();  // tells the other games about each strike
  twin.gunManager->SetEnabled(false);

  AddVoice(root);
  root.FindChild("Body")->Add<BossStature>().twin = &twin;

  auto& brain = root.AddChild("Brain").Add<MorkinBehaviorInitializer>();
  for (std::size_t way = 0; way < std::size(kWaysOfRising); ++way)
    brain.SpawnTypeItems[way] = Resources::Load<Template>(std::string("Rising/") + kWaysOfRising[way]);
}

std::vector<Ref<SceneObject>> PointsOf(const SceneObject& path) {
  return {path.Children().begin(), path.Children().end()};
}

// Builds the effect of a monster breaking out of the ground.
void BuildRising(SceneObject& root, const std::string& way) {
  Instantiate(TemplateAt("Effects/Rise" + way), &root);
  AudioSource& source = AddCall(root);
  source.clip = Resources::Load<AudioClip>("Sounds/Monsters/rise");
  source.playsAtStart = true;
  root.Add<DestroyAfter>().destroyAfter = kRisingStays;
}

}

void AddOpponents(const MatchScene& match) {
  if (SceneObject* route = match.level.Path("Patrol"))
    route->Add<PatrolPath>()._pathPoints = PointsOf(*route);
  if (SceneObject* walls = match.level.Path("Walls")) walls->Add<WallPoint>()._points = PointsOf(*walls);
  auto& waves = *match.root.Get<MorkinSpawnManager>();
  match.root.Get<kv_GameManager>()->MorkinSpawnManager = &waves;
  waves.spawnSound = &AddSource(match.root.AddChild("WaveCall"), "Signals");
  waves.spawnSound->spatial = false;
  waves.spawnSound->clip = Resources::Load<AudioClip>("Sounds/Monsters/wave");
}

void RegisterOpponents() {
  AddTreeVariables();
  AddTreeTasks();
  Template::Register("Prefabs/AI/Bot_Easy_Team_1", BuildBot);
  Template::Register("Prefabs/AI/Bot_Easy_Team_2", BuildBot);
  Template::Register("Prefabs/AI/Bot_Beginner", BuildBotForBeginners);
  Template::Register("Prefabs/AI/Bot_Tutor", BuildTutor);
  for (const std::string way : kWaysOfRising)
    Template::Register("Rising/" + way, [way](SceneObject& root) { BuildRising(root, way); });
  Template::Register("Prefabs/AI/Bot_Morkin", BuildMonster);
  for (const std::string kind : {"Bot", "Morkin", "Boss"}) {
    Template::Register("Prefabs/AI/" + kind + "Tree",
                       [kind](SceneObject& root) { root.Add<Tree>("Trees/" + kind); });
  }
}
