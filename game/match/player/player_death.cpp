// What happens when an avatar or a bot dies. kill_points.cpp decides who gets points for it.
#include "engine/physics/character_mover.h"
#include "engine/picture/camera.h"
#include "engine/scene/find.h"
#include "engine/scene/template.h"
#include "game/framework/rooms/player_properties.h"
#include "game/framework/scene/helpers/destroy_after.h"
#include "game/framework/scene/skinned_mesh_manager.h"
#include "game/match/bots/ai_sync.h"
#include "game/match/bots/unit_behavior_initializer.h"
#include "game/match/player/body_part_manager.h"
#include "game/match/player/fullscreen_fx.h"
#include "game/match/player/player_damage_manager.h"
#include "game/match/player/player_movement.h"
#include "game/match/player/ragdoll.h"
#include "game/match/rules/utility_helper.h"
#include "services/backend/records/player_settings_data.h"
#include "services/rooms/client.h"

namespace {

constexpr float kRespawnSeconds = 5;
constexpr float kAvatarStays = 0.15f;   // seconds until the dead avatar is destroyed
constexpr float kRagdollStays = 7;      // seconds
constexpr float kRagdollLower = 0.96f;  // metres below the avatar's root

}

// After the master has changed, the service accepts deaths from both masters for a while. Only the first one
// counts.
void kv_PlayerDamageManager::SyncDie(const Death& death) {
  if (dead) return;
  m_LastShot = death.from;
  health = 0;
  if (!isMine() && death.from == LocalName()) {
    if (const auto weapon = GetPlayerWeaponState(death.weaponId)) {
      ++weapon->MasteryScore;
      ++weapon->KillsNumber;
    }
    const FullscreenFX* effects = kv_UtilityHelper::FullscreenFX();
    if (effects && effects->Kill) effects->Kill->SetActive(true);
  }
  Die(death);
}

void kv_PlayerDamageManager::Die(Death death) {
  dead = true;
  FallDown();
  if (isMine()) {
    if (death.weapon == FallMethod) death.weapon = "image_empty";
    EndLife(death);
  } else if (death.from == LocalName()) {
    IsTeammate() ? AddTeammateKill(death) : AddKill(death);
  }
  if (isLocalBot() && AISync) {
    AISync->Respawn(kRespawnSeconds);
    if (auto* brain = AISync->BehaviorInitializer()) brain->ReleaseTree();
    AISync->SendStats();
  }
  if (Rooms::IsMaster()) AddBotKill(death);
  RewardHelpers(death.from);
}

// Hides the avatar. Its root stays active for a moment, to handle the death.
void kv_PlayerDamageManager::FallDown() {
  if (m_charactercontroller) m_charactercontroller->SetEnabled(false);
  if (!isMine() && mBodyManager) mBodyManager->Ragdolled(attackDirection);
  if (DecalScript) DecalScript->SetIsDead(true);
  for (SceneObject* child : std::vector(Owner().Children())) child->SetActive(false);
}

void kv_PlayerDamageManager::EndLife(const Death& death) {
  const bool isOwnFault = death.from == LocalName();
  PlayerProperties::PostDeaths(Rooms::LocalPlayer(), 1,
                               isOwnFault ? std::nullopt : std::optional(death.from));
  LeaveRagdoll(death);
  if (isOwnFault) AddPenalty(death.weaponType);
  if (auto* movement = Get<kv_PlayerMovement>()) movement->SetEnabled(false);
  StartRoutine(DestroyThis());
}

// The ragdoll takes over the body and the guns, shows the killer, and waits for the respawn.
void kv_PlayerDamageManager::LeaveRagdoll(const Death& death) {
  if (!m_Ragdoll) return;
  SceneObject& ragdoll =
      Instantiate(*m_Ragdoll, Owner().Position() - kUp * kRagdollLower, Owner().Rotation());
  if (mBodyManager) {
    mBodyManager->SetKinematic(false);
    mBodyManager->RagdolledGuns(&ragdoll);
  }
  if (auto* end = ragdoll.Get<DestroyAfter>()) end->destroyAfter = kRagdollStays;
  auto* const wait = ragdoll.Get<kv_Ragdoll>();
  if (!wait) return;
  if (const auto* eyes = Owner().GetBelow<Camera>(true)) wait->SeeOnFrom(*eyes);
  wait->RespawnAfter(kRespawnSeconds, m_LastShot, death.weapon, death.rarity, death.level, attackDirection);
}

Routine kv_PlayerDamageManager::DestroyThis() {
  co_await Seconds(kAvatarStays);
  Rooms::Destroy(&Owner());
}

void kv_PlayerDamageManager::CheatKillSelf() {
  if (isMine()) SyncDie({.from = "Rookfall", .weapon = "Realgun", .weaponType = {}, .headShot = true});
}
