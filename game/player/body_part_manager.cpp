/*
 * Defines the component's methods with empty bodies: calling them changes nothing, and their
 * arguments are ignored.
 */
#include "game/player/body_part_manager.h"

void kv_BodyPartManager::WhenEnabled() {}
void kv_BodyPartManager::WhenDisabled() {}
void kv_BodyPartManager::Init() {}
void kv_BodyPartManager::SetKinematic(bool) {}
void kv_BodyPartManager::RagdolledGuns(SceneObject*) {}
void kv_BodyPartManager::Ragdolled(Vec3) {}
void kv_BodyPartManager::IgnorePlayerCollider() {}
void kv_BodyPartManager::OnCharacterChanged(const std::string&) {}
