// For `./run --show Menu/…`: equipment in every possible state. It exists only in this game's memory.
#include "content/menu/visit_gear.h"

#include "game/account/own.h"
#include "game/menu/equipment/gear.h"

namespace {

constexpr int kTwinSparrows = 0, kRanger = 1, kDoorman = 2, kMachete = 12, kNightHerons = 15,
              kLongbarrel = 16;
constexpr const char *kPlatedVest = "Kestrun::BodyArmor::Armor2",
                     *kBulwarkVest = "Kestrun::BodyArmor::Armor3";

// Adds the minutes to the UtcNow of Own::Store, so In(25) is 1500 seconds after that clock's
// present.
double In(int minutes) {
  return (Own::Store().UtcNow() + TimeSpan::FromMinutes(minutes)).UnixSeconds();
}

}

// Writes straight into the given profile. The results of WeaponOf, FindItem and StateFor are
// dereferenced at once, so each of the six weapons and both vests must be found.
void Equip(PlayerSettingsData& profile) {
  WeaponState& ranger = *profile.WeaponOf(kRanger);
  ranger.KillsNumber = 1204, ranger.ShotsNumber = 18230, ranger.GoodShotsNumber = 5340;
  ranger.MasteryScore = 40, ranger.UpgradeLevel = 2;
  profile.WeaponOf(kDoorman)->Blueprints = 8;
  profile.WeaponOf(kNightHerons)->Blueprints = 6;
  profile.WeaponOf(kLongbarrel)->JustUnlocked = true;
  profile.WeaponOf(kMachete)->TrialTimestamp = In(25);
  WeaponState& sparrows = *profile.WeaponOf(kTwinSparrows);
  // The assembled flag goes with a time still ahead: 73 minutes here, 145 for the second vest
  // below.
  sparrows.Assembled = true, sparrows.Timestamp = In(73);

  const auto stateOf = [&](const char* id) {
    return ArmorGear::StateFor(profile, *FindItem<BodyPartItem>(id));
  };
  stateOf(kPlatedVest)->Blueprints = 5;
  stateOf(kBulwarkVest)->Assembled = true;
  stateOf(kBulwarkVest)->Timestamp = In(145);
}
