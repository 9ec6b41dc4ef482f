#include "game/match/ai/tasks/conditions.h"

#include "engine/navigation/nav_agent.h"
#include "game/match/ai/ai_tutor.h"
#include "game/match/bots/ai_sync.h"
#include "game/match/bots/trees_controller.h"
#include "game/match/player/player_damage_manager.h"

namespace {

constexpr float kOrderedPace = 1;  // speed for orders that have none

}

bool IsMoveOrderRecieved::Holds() const {
  auto& movement = Me().MovementSettings;
  if (!movement.IsMoveOrderRecieved) return false;
  movement.WalkSpeed = movement.UseCustomWalkSpeed ? movement.CustomWalkSpeed : kOrderedPace;
  return true;
}

bool IsTargetClearlyVisible::Holds() const {
  return Enemy().Root && Me().Controller && !Me().AttackSettings.IsRangeAttacker;
}

// --- choosing a target ---

void CheckEnemy::WhenStarted() {
  TransformDistance player;
  const bool sparesPlayers = !TreesController::Instance()->CanAtackPlayer && !Me().AISync->IsMorkin();
  if (!sparesPlayers) player = FindTarget(Match().AllPlayers());
  const TransformDistance bot = FindTarget(Match().AllBots());
  const bool takesPlayer = player.Transform && (!bot.Transform || player.Distance < bot.Distance);
  const TransformDistance& taken = takesPlayer ? player : bot;
  if (!taken.Transform) return;
  Enemy().SetAttackTarget(taken.Transform.Get());
  Enemy().IsBot = !takesPlayer;
}

CheckEnemy::TransformDistance CheckEnemy::FindTarget(
    const std::vector<BehaviorData::Candidate>& candidates) const {
  TransformDistance nearest;
  float bound = Me().AttackSettings.LookRange;
  for (const auto& candidate : candidates) {
    if (!candidate.avatar || !IsEnemy(candidate)) continue;
    const float distance = Distance(candidate.avatar->Position(), Me().Root->Position());
    if (distance == 0 || distance >= bound) continue;
    nearest = {candidate.avatar, distance};
    bound = distance;
  }
  return nearest;
}

bool CheckEnemy::IsEnemy(const BehaviorData::Candidate& candidate) const {
  const SceneObject& root = *candidate.avatar;
  const auto* health = root.Get<kv_PlayerDamageManager>();
  if (root.name == Me().Root->name || (health && health->dead) || root.Get<kv_AITutor>()) return false;
  return Me().AISync->GetGameMode() == GameMode::FFA ||
         kv_PhotonHelper::GetTeamEnum(candidate.player) != Me().AISync->Team();
}

TaskResult SeesEnemy::EachTick() {
  const bool sees = Enemy().Exist() && HasFreeLine(Me().AttackSettings.LookRange);
  return sees ? TaskResult::Success : TaskResult::Failure;
}

TaskResult IsEnemyOutOfReach::EachTick() {
  const BehaviorData::Unit& me = Me();
  const bool hasArrived =
      me.Agent && me.Agent->RemainingDistance() <= me.MovementSettings.TargetReachedDistance;
  const bool isOut = hasArrived && Enemy().Exist() && !HasFreeLine(me.AttackSettings.LookRange);
  return isOut ? TaskResult::Success : TaskResult::Failure;
}
