/*
 * Searches players and bots separately when the task starts, then stores the nearer find as the
 * attack target. The ticks only report whether an enemy exists; they don't search again.
 */
#include "game/match/ai/tasks/choose_enemy.h"

#include "game/match/ai/ai_tutor.h"
#include "game/match/bots/ai_sync.h"
#include "game/match/bots/trees_controller.h"
#include "game/match/player/player_damage_manager.h"

void CheckEnemy::WhenStarted() {
  TransformDistance player;
  // Monsters ignore the CanAtackPlayer switch. For spared players, the search is skipped and
  // player.Transform stays empty.
  const bool sparesPlayers = !TreesController::Instance()->CanAtackPlayer && !Me().AISync->IsMorkin();
  if (!sparesPlayers) player = FindTarget(Match().AllPlayers());
  const TransformDistance bot = FindTarget(Match().AllBots());
  // An empty result has distance -1, so Transform must be tested before the distances are
  // compared. On a tie, the bot is taken.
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
    // Shrinks the search radius: after a find at 12 metres, only a nearer candidate can replace
    // it.
    bound = distance;
  }
  return nearest;
}

bool CheckEnemy::IsEnemy(const BehaviorData::Candidate& candidate) const {
  const SceneObject& root = *candidate.avatar;
  const auto* health = root.Get<kv_PlayerDamageManager>();
  // The unit recognises itself by name, so names must be unique among units.
  if (root.name == Me().Root->name || (health && health->dead) || root.Get<kv_AITutor>()) return false;
  return Me().AISync->GetGameMode() == GameMode::FFA ||
         kv_PhotonHelper::GetTeamEnum(candidate.player) != Me().AISync->Team();
}
