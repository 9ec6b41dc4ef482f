// The ratings and values of weapons and armour that players see.
#include "game/account/character/armor.h"
#include "game/account/character/upgrades.h"
#include "game/account/own.h"
#include "game/match/rules/utility_helper.h"
#include "game/match/weapons/weapon_factory.h"
#include "game/menu/equipment/info_panel.h"

// The fire rate of burst guns counts bursts, not rounds.
static int RoundsPerShot(int gunId) {
  // An unknown gun counts as firing single rounds.
  const kv_Gun* gun = WeaponFactory::GunOf(gunId);
  return gun && gun->Is(kv_Gun::weaponType::Burst) ? gun->roundsPerBurst : 1;
}

std::optional<CurrentWeaponInfoPanel::WeaponParams> CurrentWeaponInfoPanel::GetWeaponParams(
    const GunInitSettings* sett, const WeaponState* state) {
  if (!sett || !state) return {};
  const bool isTournament = IsTournament();
  const GunUpgradeSettings upgrade = UpgradeOf(*sett, *state);
  // Takes a pointer to a member, so that one rule serves all four values. A negative tournament
  // value means that the base value applies. With base 30, upgrade 5 and tournament value 28, the
  // result is 35 normally and 28 in a tournament; with -1 it is 30 there. Upgrades never count in
  // tournaments.
  const auto now = [&](auto stat) {
    const auto special = sett->Tournament.*stat, base = (*sett).*stat;
    if (isTournament) return special >= 0 ? special : base;
    return base + upgrade.*stat;
  };
  // The order must match the fields of WeaponParams, which are filled by position.
  return WeaponParams{now(&GunStats::Damage), now(&GunStats::EffectiveRange), now(&GunStats::BulletsPerClip),
                      now(&GunStats::ReloadTime)};
}

int CurrentWeaponInfoPanel::GetAttackRatio(const GunInitSettings* sett, const WeaponState* state) {
  const auto params = GetWeaponParams(sett, state);
  if (!params) return 0;
  // A magazine of 0 counts as one round. The fire rate is turned into the time between shots, and
  // a burst counts as one shot with the damage of all its rounds: 3 rounds of 20 give 60.
  return kv_UtilityHelper::CalcAttackRatio(std::max(params->bulletsPerClip, 1), 1 / sett->FireRate,
                                           params->reloadTime,
                                           static_cast<float>(params->damage * RoundsPerShot(sett->GunID)));
}
int CurrentWeaponInfoPanel::GetAttackRatio(const PlayerSettingsData::LoadoutData& loadout) {
  const auto profile = Own::Profile();
  const auto ratioOf = [&](int gunId) {
    // The temporary pointers keep both objects alive until the call returns. A missing gun or
    // state adds 0 to the sum.
    return GetAttackRatio(FindItem<GunInitSettings>(gunId).get(), profile->WeaponOf(gunId).get());
  };
  return ratioOf(loadout.PrimaryWeaponID) + ratioOf(loadout.Melee);
}

int WeaponGear::Rating(const Item& gun, const State& state) {
  return CurrentWeaponInfoPanel::GetAttackRatio(&gun, &state);
}

std::vector<float> WeaponGear::Values(const Item& gun, const State& state) {
  // Can't be empty, because both pointers come from references. The order below is that of the
  // panel's bars.
  const auto params = *CurrentWeaponInfoPanel::GetWeaponParams(&gun, &state);
  return {static_cast<float>(params.damage), static_cast<float>(params.effectiveRange),
          static_cast<float>(params.bulletsPerClip), params.reloadTime};
}

int ArmorGear::Rating(const Item& piece, const State& state) {
  return RoundToInt(Armor::DefenseOf(piece, &state));
}

std::vector<float> ArmorGear::Values(const Item& piece, const State& state) {
  // Uses the rounded rating, so the bar and the rating show the same number.
  return {static_cast<float>(Rating(piece, state))};
}
