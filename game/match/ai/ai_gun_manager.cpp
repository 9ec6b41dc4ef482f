/*
 * Takes the models of guns from the factory's AI set.
 */
#include "game/match/ai/ai_gun_manager.h"

#include "game/match/weapons/weapon_factory.h"

std::shared_ptr<Template> kv_AIGunManager::ModelOf(int id) const {
  return WeaponFactory::GetAIGun(id);
}
