/*
 * Holds what the bots' behaviour knows about the match: the manager and menu, possible targets
 * among players and bots, and each unit's movement and attack target. AllPlayers and AllBots each
 * keep one static list for all units; a call first removes entries whose avatar has gone and then
 * adds new ones. The returned references show these shared lists, so a later call can change what
 * a caller is iterating over.
 */
#include "game/match/bots/blackboard.h"

#include "engine/navigation/nav_agent.h"
#include "engine/scene/scenes.h"
#include "engine/time/time.h"
#include "game/match/bots/ai_sync.h"
#include "game/match/bots/reach.h"
#include "game/match/player/player_animator.h"
#include "game/match/player/player_damage_manager.h"
#include "game/match/rules/game_manager.h"
#include "game/match/rules/room_menu.h"
#include "game/match/rules/utility_helper.h"
#include "services/rooms/client.h"

namespace BehaviorData {

namespace {

void DropEnded(std::vector<Candidate>& candidates) {
  std::erase_if(candidates, [](const Candidate& candidate) { return !candidate.avatar; });
}

bool IsIn(const std::vector<Candidate>& candidates, const SceneObject& avatar) {
  return std::any_of(candidates.begin(), candidates.end(),
                     [&](const Candidate& candidate) { return candidate.avatar.Get() == &avatar; });
}

bool IsIn(const std::vector<Candidate>& candidates, const PlayerPtr& player) {
  return std::any_of(candidates.begin(), candidates.end(),
                     [&](const Candidate& candidate) { return candidate.player == player; });
}

// Avatars are root objects with the name of their player.
SceneObject* FindAvatar(const Player& player) {
  for (SceneObject* root : Scenes::Roots()) {
    const bool isAvatar = root->tag == "Player" || root->tag == "Enemy";
    // Inactive objects don't count, so a player whose avatar is switched off is treated as having
    // none.
    if (isAvatar && root->Active() && root->name == player.nickname) return root;
  }
  return nullptr;
}

}

kv_GameManager* GameVars::GameManager() {
  // Searched again as long as nothing is found, so callers must expect null.
  if (!_gameManager) _gameManager = kv_UtilityHelper::GetGameManager();
  return _gameManager.Get();
}
void GameVars::SetGameManager(kv_GameManager* manager) {
  _gameManager = manager;
}

kv_RoomMenu* GameVars::RoomMenu() {
  if (!_roomMenu && GameManager()) _roomMenu = GameManager()->Get<kv_RoomMenu>();
  return _roomMenu.Get();
}
void GameVars::SetRoomMenu(kv_RoomMenu* menu) {
  _roomMenu = menu;
}

// If a player has no avatar, because they are dead or haven't spawned yet, searches for it once per frame for
// all units together.
const std::vector<Candidate>& GameVars::AllPlayers() {
  static std::vector<Candidate> players;
  static int lookedIn = -1;
  // Ended entries must go before the sizes are compared, or they would hide that a player lacks an
  // avatar.
  DropEnded(players);
  std::erase_if(players, [](const Candidate& candidate) {
    const auto& room = Rooms::Players();
    return std::find(room.begin(), room.end(), candidate.player) == room.end();
  });
  // With four players in the room and three listed, the first call in a frame searches and later
  // ones return the list as it is. A complete list needs no search.
  if (players.size() >= Rooms::Players().size() || lookedIn == Time::FrameCount()) return players;
  lookedIn = Time::FrameCount();
  for (const PlayerPtr& player : Rooms::Players()) {
    if (IsIn(players, player)) continue;
    SceneObject* avatar = FindAvatar(*player);
    // If two players have the same nickname, both lead to the same avatar, and the first one keeps
    // it.
    if (avatar && !IsIn(players, *avatar)) players.push_back({avatar, player});
  }
  return players;
}

const std::vector<Candidate>& GameVars::AllBots() {
  static std::vector<Candidate> bots;
  DropEnded(bots);
  if (!GameManager() || !GameManager()->BotCanSpawn()) return bots;
  for (const Ref<SceneObject>& bot : GameManager()->Bots()) {
    const auto* twin = bot ? bot->Get<kv_AISync>() : nullptr;
    const auto* health = bot ? bot->Get<kv_PlayerDamageManager>() : nullptr;
    // Health is tested before adding only. A bot that dies later stays listed until its avatar
    // reference is empty, so users of the list must check for death themselves.
    if (!twin || (health && health->IsDead()) || IsIn(bots, *bot)) continue;
    // A stand-alone Player that carries just the team, so that bots fit into the same Candidate
    // type as players.
    auto player = std::make_shared<Player>();
    player->SetProperties({{"Team", std::string(EnumName(twin->Team()))}});
    bots.push_back({bot, std::move(player)});
  }
  return bots;
}

bool Unit::IsDead() const {
  // A unit without a damage manager counts as dead.
  return !DamageManager || DamageManager->IsDead();
}
bool Unit::IsOnMesh() const {
  // The methods below test this before they command the agent; off the mesh, they leave it alone.
  return Agent && Agent->ActiveAndEnabled() && Agent->OnMesh();
}

void Unit::StopAgent(bool state) {
  if (IsOnMesh()) Agent->stopped = state;
}
void Unit::SetDestination(Vec3 goal) {
  if (IsOnMesh()) Agent->SetDestination(goal);
}
void Unit::GoOnTo(const SceneObject* goal) {
  // An agent that is already moving keeps its destination. A stopped one gets the new goal before
  // it is released, so it doesn't set off towards the old one.
  if (!goal || !IsOnMesh() || !Agent->stopped) return;
  Agent->SetDestination(goal->Position());
  Agent->stopped = false;
}

// An enemy that is about to jump, or in the air, is met where it lands. Otherwise, two bots at a ladder would
// keep jumping past each other.
void Unit::Chase(const SceneObject& enemy) {
  if (!Agent) return;
  const auto* jumper = enemy.Get<NavAgent>();
  // An enemy without a NavAgent, or not on a link, is approached by way of GoalAt.
  const std::optional<NavLink> link = jumper ? jumper->Link() : std::nullopt;
  SetDestination(link ? link->end : GoalAt(enemy));
}

void Unit::ShowWalk() {
  // Needs both Agent and AISync to be set.
  AISync->velocity = Agent->Velocity();
}
void Unit::StandStill() {
  StopAgent(true);
  // Zeroed even if the agent couldn't be stopped, so that the walking animation ends in any case.
  AISync->velocity = Vec3(0);
  if (Animator) Animator->velocity = Vec3(0);
}

void Enemy::SetAttackTarget(SceneObject* target) {
  _attackTarget = target;
  if (!target) return;
  // The target may be a part of an avatar, while the damage manager is looked up on its root.
  // Clearing the target leaves Root and DamageManager as they were; Exist is still false, because
  // it tests the target first.
  Root = &target->Root();
  DamageManager = Root->Get<kv_PlayerDamageManager>();
}
bool Enemy::Exist() const {
  return _attackTarget && DamageManager && !DamageManager->IsDead();
}
void Enemy::Reset() {
  _attackTarget = {};
  Root = {};
}

}
