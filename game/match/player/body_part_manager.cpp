/*
 * Collects the colliders, rigid bodies and skinned meshes of a body, and later uses these lists to
 * let it fall. Init() fills them and links each hit box to the damage manager on the root; it runs
 * again when the character changes, as the old parts may be gone. Until death the rigid bodies are
 * kinematic. Ragdolled() then drops the guns, stops the animation, frees the bodies, pushes them
 * and schedules the removal.
 */
#include "game/match/player/body_part_manager.h"

#include "engine/animation/animator.h"
#include "engine/base/text.h"
#include "engine/physics/colliders.h"
#include "engine/physics/layers.h"
#include "engine/physics/rigid_body.h"
#include "engine/picture/renderers.h"
#include "engine/scene/find.h"
#include "engine/time/time.h"
#include "game/account/character/customization.h"
#include "game/match/hud/mini_map.h"
#include "game/match/player/body_part.h"
#include "game/match/player/player_animator.h"
#include "game/match/player/player_damage_manager.h"
#include "game/match/rules/game_manager.h"
#include "game/match/weapons/gun_parts.h"

namespace {

constexpr float kLiesFor = 5;  // seconds until a fallen body is removed

// Returns all components of a type on the body, but not those of the guns in its hands.
template <class T>
std::vector<Ref<T>> PartsOf(const SceneObject& body) {
  std::vector<Ref<T>> parts;
  for (T* part : body.GetAllBelow<T>()) {
    if (!part->Owner().template GetAbove<NetworkGunPart>()) parts.emplace_back(part);
  }
  return parts;
}

}

void kv_BodyPartManager::WhenEnabled() {
  if (customization) customization->OnCharacterChanged.Hear(this, &kv_BodyPartManager::OnCharacterChanged);
}
void kv_BodyPartManager::OnCharacterChanged(const std::string&) {
  // An inactive body is skipped here, so Init() must be called for it once it is active.
  if (Owner().Active()) Init();
}

void kv_BodyPartManager::Init() {
  FindHitBoxes();
  auto* const health = Root().Get<kv_PlayerDamageManager>();
  for (Part& part : HitBoxs) {
    SceneObject& bone = part.m_Collider->Owner();
    // Reuses the component from an earlier Init(), so that a bone never collects a second one
    // here.
    kv_BodyPart* const known = bone.Get<kv_BodyPart>();
    kv_BodyPart& hitBox = known ? *known : bone.Add<kv_BodyPart>();
    // Ignores case: a bone named "Head_01" counts as a head.
    part.m_HeatShot = ToLower(part.name).find("head") != std::string::npos;
    hitBox.TakeHeatShot = part.m_HeatShot;
    hitBox.multiplier = part.m_Multipler;
    hitBox.HealtScript = health;
  }
  mRigidBody = PartsOf<RigidBody>(Owner());
  SkinnedMeshes = PartsOf<SkinnedRenderer>(Owner());
  // Kinematic bodies follow the animated bones instead of gravity and impulses.
  if (!mRigidBody.empty()) SetKinematic(true);
}

void kv_BodyPartManager::FindHitBoxes() {
  HitBoxs.clear();
  for (const Ref<Collider>& collider : PartsOf<Collider>(Owner())) {
    collider->Owner().tag = HitBoxTag;
    HitBoxs.push_back({collider->Owner().name, collider});
  }
}

void kv_BodyPartManager::SetKinematic(bool kinematic) {
  if (!kinematic) {
    // Covers a body that falls before Init() has filled the lists. Its colliders still have to
    // change their layer.
    if (mRigidBody.empty() && HitBoxs.empty()) FindHitBoxes();
    for (const Part& part : HitBoxs) {
      // This goes one way: making the body kinematic again doesn't restore the old layer.
      if (part.m_Collider) part.m_Collider->Owner().layer = Physics::Layer("Fallen");
    }
  }
  for (const Ref<RigidBody>& body : mRigidBody) {
    if (body) body->kinematic = kinematic;
  }
  for (const Ref<SkinnedRenderer>& mesh : SkinnedMeshes) {
    if (mesh && mesh->ActiveAndEnabled()) mesh->updatesOffScreen = !kinematic;
  }
}

// Returns the figure's animator, even if playerAnimator hasn't found it yet.
Animator* kv_BodyPartManager::FigureAnimator() {
  if (Owner().Children().empty()) return nullptr;
  if (Animator* const driven = playerAnimator ? playerAnimator->Anim() : nullptr) return driven;
  auto* const found = Owner().Children().front()->Get<Animator>();
  if (playerAnimator) playerAnimator->SetAnim(found);
  return found;
}

void kv_BodyPartManager::RagdolledGuns(SceneObject* newParent) {
  Animator* const animator = FigureAnimator();
  if (!animator) return;
  SceneObject& figure = animator->Owner();
  for (NetworkGunPart* const part : figure.GetAllBelow<NetworkGunPart>(true)) {
    part->RagdolledGun();
    SceneObject* const above = part->Owner().Parent();
    SceneObject* const mount = above ? above->Parent() : nullptr;
    // A mount with a rigid body is a hand, and stays on its arm.
    if (mount && !mount->Get<RigidBody>()) mount->SetLocalPosition(Vec3(0));
  }
  if (newParent) figure.SetParent(newParent);
  // An enabled animator would keep posing the bones against the physics.
  animator->SetEnabled(false);
}

void kv_BodyPartManager::Ragdolled(Vec3 push) {
  // Must come before the animator is destroyed, because the guns are found through it.
  RagdolledGuns(nullptr);
  if (playerAnimator) {
    Destroy(playerAnimator->Anim());
    playerAnimator->SetEnabled(false);
  }
  // Must precede the push, since kinematic bodies don't react to impulses.
  SetKinematic(false);
  PushBodies(mRigidBody, push * m_ForceFactor);
  Destroy(Get<kv_MiniMapItem>());
  // Detached, the body no longer disappears together with the avatar, and can lie until its own
  // delay ends.
  Owner().SetParent(nullptr);
  Destroy(&Owner(), kLiesFor);
}

void PushBodies(const std::vector<Ref<RigidBody>>& bodies, Vec3 push) {
  // Prevents a division by zero while time stands still. A push of 2 becomes an impulse of 100 in
  // a frame of 0.02 seconds, and 200 in one of 0.01.
  if (Time::FrameTime() <= 0) return;
  for (const Ref<RigidBody>& body : bodies) {
    if (body) body->AddImpulse(push / Time::FrameTime());
  }
}

void kv_BodyPartManager::IgnorePlayerCollider() {
  const SceneObject* const player = FindPlayerRoot(kv_GameManager::m_view);
  Collider* const body = player ? player->Get<Collider>() : nullptr;
  if (!body) return;
  for (const Part& part : HitBoxs) {
    if (part.m_Collider) Physics::Ignore(*part.m_Collider, *body);
  }
}
