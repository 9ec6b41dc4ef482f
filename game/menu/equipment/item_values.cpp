#include "game/menu/equipment/weapon_info_panel.h"

#include "game/backend/account/playfab_manager.h"
#include "game/backend/character/upgrades.h"
#include "game/framework/services/utility_helper.h"

bool CurrentWeaponInfoPanel::IsTournament() {
  const auto profile = PlayFabManager::Instance()->PlayerSettings();
  return profile && profile->Tournament.TournamentMode();
}

std::optional<CurrentWeaponInfoPanel::WeaponParams> CurrentWeaponInfoPanel::GetWeaponParams(
    const GunInitSettings* sett, const WeaponState* state) {
  if (!sett || !state) return {};
  const bool isTournament = IsTournament();
  const GunUpgradeSettings upgrade = UpgradeOf(*sett, *state);
  const auto now = [&](auto stat) {
    const auto special = sett->Tournament.*stat, base = (*sett).*stat;
    if (isTournament) return special >= 0 ? special : base;
    return base + upgrade.*stat;
  };
  return WeaponParams{now(&GunStats::Damage), now(&GunStats::EffectiveRange), now(&GunStats::BulletsPerClip),
                      now(&GunStats::ReloadTime)};
}

int CurrentWeaponInfoPanel::GetAttackRatio(const GunInitSettings* sett, const WeaponState* state) {
  const auto params = GetWeaponParams(sett, state);
  if (!params) return 0;
  return kv_UtilityHelper::CalcAttackRatio(std::max(params->bulletsPerClip, 1), 1 / sett->FireRate,
                                           params->reloadTime, static_cast<float>(params->damage));
}
