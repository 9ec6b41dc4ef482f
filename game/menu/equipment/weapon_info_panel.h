// A gun's strength as players read it.
#pragma once

#include <optional>

struct GunInitSettings;
struct WeaponState;

class CurrentWeaponInfoPanel {
 public:
  struct WeaponParams {
    int damage = 0, effectiveRange = 0, bulletsPerClip = 0;
    float reloadTime = 0;  // seconds
  };

  // With its upgrades, or the tournament's values while he is in one. Nothing for an unknown gun.
  static std::optional<WeaponParams> GetWeaponParams(const GunInitSettings* sett, const WeaponState* state);
  static int GetAttackRatio(const GunInitSettings* sett, const WeaponState* state);  // likewise 0
  static bool IsTournament();
};
