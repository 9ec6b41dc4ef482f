/*
 * Holds back a monster's behaviour tree until its animator has reached the walking state. The
 * master of the room starts two routines: one switches off the agent after a moment, the other
 * polls the animator and finally calls SetDataHolder. While rising_ is set, SetDataHolder returns
 * at once, whoever calls it. The look of the rising is chosen in WhenStarted, which isn't limited
 * to the master.
 */
#include "game/match/ai/morkin_behavior_initializer.h"

#include "engine/animation/animator.h"
#include "engine/base/random.h"
#include "engine/navigation/nav_agent.h"
#include "engine/scene/template.h"
#include "game/match/arena/music_controller.h"
#include "game/match/bots/ai_sync.h"
#include "game/match/bots/trees_controller.h"
#include "game/match/player/player_animator.h"
#include "services/rooms/client.h"

namespace {

constexpr float kFirstLook = 0.2f, kNextLook = 0.1f;  // seconds
constexpr float kAgentStays = 0.1f;  // seconds in which the agent finds its place on the ground
constexpr int kBlows = 4;

}

void MorkinBehaviorInitializer::WhenCreated() {
  if (!Rooms::IsMaster()) return;
  rising_ = StartRoutine(GroundUpDelay());
  StartRoutine(DisableAgent());
}

void MorkinBehaviorInitializer::WhenStarted() {
  ::Animator* figure = Animator() ? Animator()->Anim() : nullptr;
  if (!figure) return;
  MusicController::AddMorkins(figure->Owner());
  // HasRisen waits for a state of this animator, so it must keep running even when nobody sees the
  // monster.
  figure->culling = ::Animator::Culling::Always;
  // Also the index into SpawnTypeItems, so the number must stay below the array's size.
  spawnType = Random::Shared().Below(0, static_cast<int>(SpawnTypeItems.size()));
  figure->SetInt("MeleeType", Random::Shared().Below(0, kBlows));
  figure->SetInt("SpawnType", spawnType);
  Animator()->IsMorkin = true;
}

Routine MorkinBehaviorInitializer::DisableAgent() {
  co_await Seconds(kAgentStays);
  if (Agent()) Agent()->SetEnabled(false);
}

Routine MorkinBehaviorInitializer::GroundUpDelay() {
  co_await Seconds(kFirstLook);
  // A monster that is already walking at the first look gets no effect.
  if (!HasRisen()) ShowRising();
  while (!HasRisen()) co_await Seconds(kNextLook);
  // HasRisen has just found both pointers set, with no wait in between. The animation no longer
  // has to run unseen.
  Animator()->Anim()->culling = ::Animator::Culling::Completely;
  // Must come before the call below, which would otherwise take the monster for still rising and
  // do nothing.
  rising_ = {};
  SetDataHolder();
}

bool MorkinBehaviorInitializer::HasRisen() {
  const ::Animator* figure = Animator() ? Animator()->Anim() : nullptr;
  return figure && figure->State().name == "Locomotion";
}

void MorkinBehaviorInitializer::ShowRising() {
  const auto& effect = SpawnTypeItems[static_cast<std::size_t>(spawnType)];
  // Taking off baseOffset puts the effect on the ground: an agent at height 1 with an offset of
  // 0.2 gives 0.8.
  if (effect && Agent())
    Instantiate(*effect, Agent()->Owner().Position() - kUp * Agent()->baseOffset, kNoTurn);
}

Tree* MorkinBehaviorInitializer::TakeTree() {
  TreesController& pool = *TreesController::Instance();
  // Without AISync the monster gets the ordinary tree.
  const bool isBoss = AISync() && AISync()->MorkinType == MorkinType::BossCorran;
  return isBoss ? pool.GetBossBehaviorTree(MorkinType::BossCorran) : pool.GetMorkinBehaviorTree();
}

void MorkinBehaviorInitializer::SetDataHolder() {
  if (rising_) return;
  UnitBehaviorInitializer::SetDataHolder();
  SetMorkinSettings();
}
