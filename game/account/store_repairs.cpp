// Repairs a stored profile when it is loaded.
#include "engine/storage/settings.h"
#include "game/account/character/customization.h"
#include "game/account/character/worn_gear.h"
#include "game/account/playfab_store.h"
#include "game/account/tournament/game_on_api.h"
#include "game/account/tournament/tournament_time.h"
#include "services/device/device.h"

namespace {

using WornGear::kArmorSlots, WornGear::Loadout;

}

// If the stored text couldn't be read, `part` has only default values, which mustn't replace it.
void PlayFabStore::CommitRepair(const std::string& key, const Json& part) {
  if (!damagedKeys.contains(key)) CommitUserData(key, JsonText(part));
}

// Copies the loadouts that the default profile unlocks, together with their armour.
void PlayFabStore::UnlockLoadouts(const LoadoutList& defaults) {
  PlayerSettingsData& profile = *playerSettings;
  // This and the code below need playerSettings to be loaded, since it is dereferenced without a
  // test.
  if (profile.Loadouts.empty()) profile.Loadouts = defaults;
  bool isUnlocked = false, isArmorAdded = false;
  for (std::size_t i = 0; i < std::min(profile.Loadouts.size(), defaults.size()); ++i) {
    // Skips what the player has already unlocked, so their own choices there aren't overwritten.
    // Only positions that both lists have are compared: with 3 stored loadouts and 5 defaults, the
    // first 3.
    if (!defaults[i]->Unlocked || profile.Loadouts[i]->Unlocked) continue;
    profile.Loadouts[i] = defaults[i];
    isUnlocked = true;
    for (const char* slot : kArmorSlots) {
      const std::string piece = defaults[i]->ArmorSet.Get(slot);
      // A piece that the profile already has keeps its state; a fresh ItemState would discard its
      // progress.
      if (piece.empty() || profile.Items.Contains(piece)) continue;
      profile.Items.Set(piece, std::make_shared<ItemState>(slot));
      isArmorAdded = true;
    }
  }
  if (isUnlocked) CommitRepair("Loadouts", profile.Loadouts);
  if (isArmorAdded) CommitRepair("Items", profile.Items);
  // With 3 loadouts, 5 becomes 2 and -1 becomes 0. With none, the inner max() makes the upper
  // bound 0 instead of -1, because std::clamp needs a lower bound that isn't above the upper one.
  profile.CurrentLoadout =
      std::clamp(profile.CurrentLoadout, 0, std::max(0, static_cast<int>(profile.Loadouts.size()) - 1));
}

// --- items in loadouts that the player may no longer use ---

namespace {

struct LostItems {
  std::vector<int> guns;
  std::vector<std::string> armor;
};

// If the store has no such list, the result is empty, so nothing counts as lost and no loadout is
// changed because of it.
template <class T>
std::vector<std::shared_ptr<T>> Catalogue(const PlayFabStore& store, const char* list) {
  const auto* items = store.ItemInitSettings<T>(list);
  return items ? *items : std::vector<std::shared_ptr<T>>();
}

// An item that needs no blueprints is free to use. Any other needs a stored state with a trial or
// with Assembled set: with BlueprintsNeeded at 10 and no state, the result is false. The trial's
// timestamp is only compared with 0, not with the current time.
template <class Item>
bool MayBeUsed(const Item& item, const BaseItemState* state) {
  return item.BlueprintsNeeded <= 0 || (state && (state->TrialTimestamp != 0 || state->Assembled));
}

template <class Test>
bool IsWorn(const PlayerSettingsData& profile, Test test) {
  // Locked loadouts are left out here, as they are in CheckItemsInLoadouts().
  return std::any_of(profile.Loadouts.begin(), profile.Loadouts.end(),
                     [&](const auto& loadout) { return loadout->Unlocked && test(*loadout); });
}

// Walks through the catalogue, not the loadouts, so a gun ID that the catalogue doesn't contain is
// never reported as lost.
std::vector<int> LostGuns(const PlayFabStore& store, const PlayerSettingsData& profile) {
  std::vector<int> lost;
  for (const auto& gun : Catalogue<GunInitSettings>(store, "Weapon")) {
    const auto isHeld = [id = gun->GunID](const Loadout& loadout) {
      return loadout.PrimaryWeaponID == id || loadout.Melee == id;
    };
    if (!MayBeUsed(*gun, profile.WeaponOf(gun->GunID).get()) && IsWorn(profile, isHeld))
      lost.push_back(gun->GunID);
  }
  return lost;
}

std::vector<std::string> LostArmor(const PlayFabStore& store, const PlayerSettingsData& profile) {
  std::vector<std::string> lost;
  for (const auto& piece : Catalogue<BodyPartItem>(store, "BodyPartItem")) {
    const auto isHeld = [&id = piece->Uid](const Loadout& loadout) {
      return std::any_of(kArmorSlots.begin(), kArmorSlots.end(),
                         [&](const char* slot) { return loadout.ArmorSet.Get(slot) == id; });
    };
    if (!MayBeUsed(*piece, profile.Items.Get(piece->Uid).get()) && IsWorn(profile, isHeld))
      lost.push_back(piece->Uid);
  }
  return lost;
}

bool ReplaceGun(int& worn, int lost, const CustomizationCharacter::Weapon& own) {
  if (worn != lost || own.Items.empty()) return false;
  worn = own.Items.front().GunID;
  return true;
}

bool ReplaceArmor(Loadout& loadout, const char* slot, const std::string& lost,
                  const CustomizationCharacter& character) {
  const auto& own = character.ActiveItems;
  // Takes the character's first active item that fits the slot. There may be none, which is why
  // the next line compares with end() before the iterator is dereferenced.
  const auto replacement =
      std::ranges::find_if(own, [slot](const std::string& id) { return IsOfSlot(id, slot); });
  if (loadout.ArmorSet.Get(slot) != lost || replacement == own.end()) return false;
  loadout.ArmorSet.Set(slot, *replacement);
  return true;
}

// Puts back what the player used before, or else the character's first weapons and armour.
bool ReplaceLostItems(Loadout& loadout, const LostItems& lost) {
  const auto look = Customization::DeserializeSet(loadout.CustomizationSet);
  const auto character = look ? Customization::CharacterOf(*look) : nullptr;
  // Without a readable look there is no character to take replacements from, so the loadout stays
  // as it is.
  if (!character) return false;
  bool isChanged = false;
  for (const int gun : lost.guns) {
    // The || stops at the first success: a replacement is tried only if GiveBack() changed
    // nothing, and the melee weapon only if the primary one wasn't replaced.
    isChanged |= WornGear::GiveBack(loadout, gun) ||
                 ReplaceGun(loadout.PrimaryWeaponID, gun, character->PrimaryWeapon) ||
                 ReplaceGun(loadout.Melee, gun, character->Melee);
  }
  for (const std::string& piece : lost.armor) {
    isChanged |= WornGear::GiveBack(loadout, piece);
    // Unlike with guns, the slots are tried even after GiveBack() has succeeded. The |= operator
    // evaluates its right side each time, and a slot that no longer holds the lost piece is left
    // alone.
    for (const char* slot : kArmorSlots) isChanged |= ReplaceArmor(loadout, slot, piece, *character);
  }
  return isChanged;
}

}

// Returns whether a loadout was changed. This method doesn't commit the loadouts itself, so the
// caller has to act on the result.
bool PlayFabStore::CheckItemsInLoadouts() {
  if (!playerSettings) return false;
  // Both lists are made before the loop, while the loadouts still hold the lost items; IsWorn()
  // would miss them after a replacement.
  const LostItems lost{LostGuns(*this, *playerSettings), LostArmor(*this, *playerSettings)};
  const bool isAnyLost = !lost.guns.empty() || !lost.armor.empty();
  bool isChanged = false;
  for (const auto& loadout : playerSettings->Loadouts) {
    if (!loadout->Unlocked) continue;
    if (isAnyLost) isChanged |= ReplaceLostItems(*loadout, lost);
    // Runs even if nothing was lost, and after the replacements, so that it sees the final items.
    isChanged |= WornGear::MatchLook(*loadout);
  }
  return isChanged;
}

// --- the tournament and the device ---

void PlayFabStore::EndLapsedTournament() {
  const double end = playerSettings->Tournament.dateEnd;
  // An end of 0 or less isn't treated as a date, so such a tournament never lapses here.
  if (end > 0 && TournamentTime::HasCome(end)) ResetCurrentTournament();
}

void PlayFabStore::ResetCurrentTournament() {
  if (!playerSettings) return;
  playerSettings->TakeCareerLoadout();
  CommitUserData("CurrentLoadout", JsonText(playerSettings->CurrentLoadout));
  // A copy, because the next statement clears the names that are needed right after it.
  const PlayerSettingsData::TournamentData old = playerSettings->Tournament;
  playerSettings->Tournament = {};
  playerSettings->Tournament.lastTournament =
      old.lastTournament.empty() ? old.currentTournament : old.lastTournament;
  CommitUserData("Tournament", JsonText(playerSettings->Tournament));
  // Clears the values held in memory at once. TournamentReset() then starts the server's script,
  // and its result is only logged.
  for (auto& [name, value] : statistics) {
    if (name.starts_with("TNM_")) value = 0;
  }
  TournamentReset();
}

// Saves the token in the profile, so that the tournament service also recognises the player on their other
// devices.
void PlayFabStore::KeepTournamentToken() {
  std::string& token = playerSettings->Progress.tournamentToken;
  // A token that is already stored is kept, even if this device has another one.
  if (!token.empty() || !GameOnAPI::Instance()->PlayerRegistred()) return;
  token = GameOnAPI::Instance()->PlayerToken();
  CommitRepair("Progress", playerSettings->Progress);
}

// Saves the device's model, but only after the player has accepted the privacy terms.
void PlayFabStore::KeepDeviceModel() {
  if (Settings::GetInt("RookfallGDPRIsRead") == 0) return;
  std::string& model = playerSettings->Info.LastDeviceModel;
  // The model is filled in once, so a later device doesn't replace it. Nothing is written if the
  // loaded data has no Info.
  if (!userData.Contains("Info") || !model.empty()) return;
  model = Device::Facts().model;
  CommitRepair("Info", playerSettings->Info);
}
