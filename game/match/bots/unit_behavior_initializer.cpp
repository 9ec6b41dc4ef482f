/*
 * Connects a unit with its tree through a shared blackboard, in the master's game. SetDataHolder
 * does the main work: it makes sure that a tree is attached, fills the blackboard with routes,
 * components and attack settings, and hands it to the tree. It can run repeatedly, such as when
 * the character changes or when a living unit needs a tree again after ReleaseTree. Most
 * components are found from the unit's root and remembered until they are destroyed.
 */
#include "game/match/bots/unit_behavior_initializer.h"

#include "engine/navigation/nav_agent.h"
#include "engine/trees/tree.h"
#include "game/account/character/customization.h"
#include "game/match/bots/ai_sync.h"
#include "game/match/bots/blackboard.h"
#include "game/match/bots/bot_damage.h"
#include "game/match/bots/patrol_path.h"
#include "game/match/bots/trees_controller.h"
#include "game/match/bots/wall_point.h"
#include "game/match/player/player_animator.h"
#include "game/match/player/player_damage_manager.h"
#include "game/match/player/player_movement.h"
#include "game/match/rules/game_manager.h"
#include "game/match/rules/room_menu.h"
#include "game/match/rules/utility_helper.h"
#include "game/match/weapons/gun_manager.h"
#include "services/device/remote_settings.h"
#include "services/rooms/client.h"

namespace {

constexpr float kBurstsBeginWithin = 10;  // metres less than the gun's range
constexpr float kMorkinsLookRange = 250;  // metres

// Returns the component from the unit's root object. Searches again if it has been destroyed.
template <class T>
T* OnRoot(Ref<T>& cache, const Component& initializer) {
  if (!cache) cache = initializer.Owner().Root().Get<T>();
  return cache.Get();
}
template <class T>
T* BelowRoot(Ref<T>& cache, const Component& initializer) {
  if (!cache) cache = initializer.Owner().Root().GetBelow<T>(true);
  return cache.Get();
}

}

void UnitBehaviorInitializer::WhenCreated() {
  // Other games skip TakeTree, so they borrow nothing from the pools. Without a tree, AttachTree
  // has already deactivated this object.
  if (Rooms::IsMaster() && !AttachTree(TakeTree())) return;
  SetDataHolder();
}

void UnitBehaviorInitializer::WhenEnabled() {
  if (!Rooms::IsMaster() && Agent()) Agent()->SetEnabled(false);  // received positions move the unit
  if (AISync() && AISync()->customization)
    AISync()->customization->OnCharacterChanged.Hear(this, &UnitBehaviorInitializer::OnCharacterChanged);
}

// Creates the gun again in the hands of the new character.
void UnitBehaviorInitializer::OnCharacterChanged(std::string) {
  SetDataHolder();
  if (!dataHolder) return;
  // SetDataHolder returns early for a dead unit or outside the master's game, so a blackboard from
  // earlier gets the new gun here.
  dataHolder->Me.Gun = Gun();
  SetAtackRange();
}

Tree* UnitBehaviorInitializer::BehaviorTree() const {
  // The reference stays valid after the pool has moved the tree away, so the tree's place in the
  // scene decides whether it still belongs to this unit.
  return _behaviorTree && _behaviorTree->Owner().IsBelow(Owner()) ? _behaviorTree.Get() : nullptr;
}

Tree* UnitBehaviorInitializer::TakeTree() {
  return TreesController::Instance()->GetBehaviorTree();
}

bool UnitBehaviorInitializer::AttachTree(Tree* tree) {
  _behaviorTree = tree;
  if (!tree) {
    Owner().SetActive(false);
    return false;
  }
  tree->Owner().SetParent(&Owner());
  tree->Owner().SetLocalPosition(Owner().LocalPosition());
  return true;
}

void UnitBehaviorInitializer::ReleaseTree() {
  StopRoutines();
  if (Agent()) Agent()->SetEnabled(false);
  // Null on a second call, so a tree that another unit has borrowed meanwhile is left alone.
  Tree* tree = BehaviorTree();
  if (!tree) return;
  tree->Owner().SetActive(false);  // a boss keeps its tree
  TreesController::Instance()->ReleaseBehaviorTree(tree);
}

void UnitBehaviorInitializer::SetDataHolder() {
  if (!Rooms::IsMaster() || (DamageManager() && DamageManager()->IsDead())) return;
  // A tree that is still attached, such as a boss's after ReleaseTree, is only switched on again.
  if (Tree* tree = BehaviorTree()) {
    tree->Owner().SetActive(true);
  } else if (!AttachTree(TakeTree())) {
    return;
  }
  if (Agent()) Agent()->SetEnabled(true);
  if (!dataHolder) dataHolder = std::make_shared<BehaviorDataHolder>();
  SetRoutes();
  LinkUnit();
  // Needs the gun that LinkUnit has just stored.
  SetAtackRange();
  // A pooled tree may have served another unit, so it gets this unit's blackboard on each update.
  _behaviorTree->SetVariableValue("DataHolder", dataHolder);
}

void UnitBehaviorInitializer::SetRoutes() {
  auto& movement = dataHolder->Me.MovementSettings;
  if (!_patrolPath) _patrolPath = TreesController::Instance()->PatrolPath();
  // Only monsters look up the level's wall points, but one set by the template is used for bots
  // too.
  const bool climbs = AISync() && AISync()->IsMorkin();
  if (climbs && !_wallPoint) _wallPoint = TreesController::Instance()->WallPoint();
  if (_patrolPath) movement.PatrolPath = _patrolPath;
  if (_wallPoint) movement.WallPoint = _wallPoint;
  movement.RandomPatrol = !_patrolPath;
  movement.CanMove = canMove;
}

void UnitBehaviorInitializer::LinkUnit() {
  BehaviorData::Unit& me = dataHolder->Me;
  me.AttackSettings.IsRangeAttacker = me.AttackSettings.IsMeleeAttacker = true;
  if (lookRange) me.AttackSettings.LookRange = *lookRange;
  // With harmToBots at 0.5 and a setting of 2, the factor is 1.
  me.BotVsBotDmgCoef = harmToBots * RemoteSettings::GetFloat("BotVsBotDmgCoef", 1);
  me.AttackSettings.RemoteDmgCoef = harmToPlayers * DamageFactorOfPlayer();
  // Must come before SetWeaponType below, so that AISync gets the replaced type too.
  if (me.WeaponType == kv_Gun::weaponType::Pistol) me.WeaponType = kv_Gun::weaponType::Machinegun;

  me.Controller = Controller();
  me.Agent = Agent();
  me.Animator = Animator();
  me.AISync = AISync();
  if (me.AISync) me.AISync->SetWeaponType(me.WeaponType);
  me.DamageManager = DamageManager();
  me.GunManager = GunManager();
  me.GameManager = GameManager();
  me.RoomMenu = RoomMenu();
  me.Gun = Gun();
  me.Root = &Owner().Root();
}

void UnitBehaviorInitializer::SetAtackRange() {
  if (!dataHolder || !dataHolder->Me.Gun) return;
  // A gun with a range of 60 gives 50. Without a gun, the earlier value stays.
  dataHolder->Me.AttackSettings.StartAtackRange =
      static_cast<float>(dataHolder->Me.Gun->range) - kBurstsBeginWithin;
}

void UnitBehaviorInitializer::SetMorkinSettings() {
  // A later SetDataHolder overwrites this if lookRange is set.
  if (dataHolder) dataHolder->Me.AttackSettings.LookRange = kMorkinsLookRange;
}

kv_PlayerMovement* UnitBehaviorInitializer::Controller() {
  return OnRoot(_controller, *this);
}
kv_PlayerAnimator* UnitBehaviorInitializer::Animator() {
  return BelowRoot(_animator, *this);
}
kv_AISync* UnitBehaviorInitializer::AISync() {
  return OnRoot(_aiSync, *this);
}
NavAgent* UnitBehaviorInitializer::Agent() {
  return OnRoot(_agent, *this);
}
kv_PlayerDamageManager* UnitBehaviorInitializer::DamageManager() {
  return OnRoot(_damageManager, *this);
}
kv_GunManager* UnitBehaviorInitializer::GunManager() {
  return BelowRoot(gunManager, *this);
}
kv_GameManager* UnitBehaviorInitializer::GameManager() {
  return kv_UtilityHelper::GetGameManager();
}
kv_RoomMenu* UnitBehaviorInitializer::RoomMenu() {
  if (!roomMenu && GameManager()) roomMenu = GameManager()->Get<kv_RoomMenu>();
  return roomMenu.Get();
}
kv_Gun* UnitBehaviorInitializer::Gun() {
  // Not cached here, because a change of character brings another gun.
  return AISync() ? AISync()->Gun() : nullptr;
}
