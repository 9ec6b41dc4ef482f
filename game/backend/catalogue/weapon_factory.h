// The weapons' templates and settings by gun id.
#pragma once

#include "engine/scene/template.h"
#include "game/weapons/gun.h"
#include "services/backend/records/item_settings.h"

namespace WeaponFactory {

// None for an unknown id or a missing template.
std::shared_ptr<Template> GetGun(int GunID);         // the local player's first-person weapon
std::shared_ptr<Template> GetNetworkGun(int GunID);  // on remote players
std::shared_ptr<Template> GetPreviewGun(int GunID);  // in menus
std::shared_ptr<Template> GetAIGun(int GunID);       // the bots'
std::shared_ptr<Resource> GetPrefab(const std::string& key);

// What a template sets, without making a weapon: these specimens never wake.
kv_Gun* GunOf(int GunID);                       // of GetGun
kv_Gun* GetGunByType(kv_Gun::weaponType type);  // of the first template of this type

std::optional<std::vector<std::shared_ptr<GunInitSettings>>> GetGunSettings();  // the packaged list
void Clear();

}
