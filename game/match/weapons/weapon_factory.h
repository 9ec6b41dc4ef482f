// Templates and settings of weapons, by gun ID.
#pragma once

#include "engine/scene/template.h"
#include "game/match/weapons/gun.h"
#include "services/backend/records/item_settings.h"

namespace WeaponFactory {

// These return null for an unknown ID or a missing template.
std::shared_ptr<Template> GetGun(int GunID);         // the local player's first-person weapon
std::shared_ptr<Template> GetNetworkGun(int GunID);  // for remote players
std::shared_ptr<Template> GetPreviewGun(int GunID);  // for menus
std::shared_ptr<Template> GetAIGun(int GunID);       // for bots
std::shared_ptr<Resource> GetPrefab(const std::string& key);

// Return an inactive copy of a weapon, for reading the values that its template sets.
kv_Gun* GunOf(int GunID);                       // from the template of GetGun
kv_Gun* GetGunByType(kv_Gun::weaponType type);  // from the first template of this type

std::optional<std::vector<std::shared_ptr<GunInitSettings>>> GetGunSettings();  // the packaged list
void Clear();

}
