/*
 * Looks up what a unit can know of a match and keeps whom it attacks. The match lookups yield null
 * or an empty list, so callers must be ready for none.
 */
#include "game/ai/blackboard.h"

#include "engine/navigation/nav_agent.h"

namespace BehaviorData {

kv_GameManager* GameVars::GameManager() {
  return nullptr;
}
void GameVars::SetGameManager(kv_GameManager*) {}
kv_RoomMenu* GameVars::RoomMenu() {
  return nullptr;
}
void GameVars::SetRoomMenu(kv_RoomMenu*) {}
const std::vector<Candidate>& GameVars::AllPlayers() {
  static std::vector<Candidate> none;
  return none;
}
const std::vector<Candidate>& GameVars::AllBots() {
  return AllPlayers();
}

void Unit::StopAgent(bool) {}
void Unit::SetDestination(Vec3) {}
Routine Unit::JumpParabola(std::shared_ptr<BehaviorDataHolder>) {
  co_return;
}

void Enemy::SetAttackTarget(SceneObject* target) {
  _attackTarget = target;
}
bool Enemy::Exist() const {
  return false;
}
// DamageManager, IsBot and LastKnownPos keep their values and may still describe the former
// target.
void Enemy::Reset() {
  _attackTarget = {};
  Root = {};
}

}
