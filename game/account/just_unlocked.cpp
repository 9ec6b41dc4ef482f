/*
 * Goes through the catalogue's armour and guns, picks those whose unlock level lies within the
 * rise and updates the JustUnlocked mark in the profile's stored states, creating states as
 * needed. Armour and guns are handled separately, and only a group with a changed mark is written
 * to the user data.
 */
#include "game/account/just_unlocked.h"

#include "game/account/character/customization.h"
#include "game/account/character/worn_gear.h"
#include "game/account/playfab_manager.h"

namespace {

struct LevelRise {
  int from, to;
  // The old level is excluded and the new one included: a rise from 3 to 5 unlocks levels 4 and 5,
  // and an unchanged level unlocks nothing.
  bool Unlocks(int level) const { return from < level && level <= to; }
};

// Items of a universe count as new until they are assembled. Others aren't marked. Returns true if this has
// changed the mark.
bool Mark(BaseItemState& state, const std::string& universe) {
  // Without a universe the mark is exchanged for itself, which reports no change.
  const bool isNew = universe.empty() ? state.JustUnlocked : !state.Assembled;
  return std::exchange(state.JustUnlocked, isNew) != isNew;
}

bool MarkArmor(PlayerSettingsData& profile, const LevelRise& rise) {
  const auto catalogue = Customization::CharacterData();
  if (!catalogue) return false;
  bool any = false;
  for (const auto& character : catalogue->Characters) {
    for (const auto* part : {&character->BodyArmor, &character->LegsArmor}) {
      for (const auto& item : part->Items) {
        if (!rise.Unlocks(item->LevelToUnlock)) continue;
        // Uses |= rather than ||, so that Mark() still runs after the first change.
        any |= Mark(*WornGear::StateOf(profile, item->Uid), item->UniverseName);
      }
    }
  }
  return any;
}

bool MarkGuns(PlayerSettingsData& profile, const LevelRise& rise) {
  std::vector<std::shared_ptr<GunInitSettings>> guns;
  if (!PlayFabManager::Instance()->TryGetItemInitSettings("Weapon", guns)) {
    Log::Warning("MarkJustUnlocked() can't load gunData");
    return false;
  }
  bool any = false;
  for (const auto& gun : guns) {
    if (!rise.Unlocks(gun->LevelToUnlock)) continue;
    auto state = profile.WeaponOf(gun->GunID);
    if (!state) {
      state = profile.Weapons.emplace_back(std::make_shared<WeaponState>());
      state->GunID = gun->GunID;
    }
    any |= Mark(*state, gun->UniverseName);
  }
  return any;
}

}

bool MarkJustUnlocked(PlayerSettingsData& profile, int oldLevel, int curLevel) {
  const LevelRise rise{oldLevel, curLevel};
  const bool armor = MarkArmor(profile, rise), guns = MarkGuns(profile, rise);
  auto& backend = *PlayFabManager::Instance();
  if (armor) backend.SetUserData("Items", JsonText(profile.Items), false);
  if (guns) backend.SetUserData("Weapons", JsonText(profile.Weapons), false);
  return armor || guns;
}
