/*
 * Finds the item in a loadout's slot, picks one of four statuses for it, and keeps the timer of a
 * trial or upgrade running. UpdateWeapon and UpdateArmor look up the catalogue entry and the
 * player's state, and then both go through Show. Show stores the end time and the text field that
 * EachFrame uses from then on, so a later update also replaces or stops the timer. The
 * notification is independent of the item shown: it counts items for the slot across the
 * characters of the loadout's universe.
 */
#include "game/menu/loadout/loadout_tile.h"

#include "engine/base/names.h"
#include "engine/base/text.h"
#include "engine/storage/picture.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "game/account/analytics/analytics_manager.h"
#include "game/account/catalogue/find_item.h"
#include "game/account/catalogue/pictures.h"
#include "game/account/character/customization.h"
#include "game/account/own.h"
#include "game/framework/texts/localization.h"
#include "game/menu/upgrades/item_progress.h"
#include "game/widgets/item_widgets.h"

namespace {

std::shared_ptr<PlayerSettingsData::LoadoutData> LoadoutAt(int index) {
  const auto profile = Own::Profile();
  // Covers a missing profile and an index outside the list, including the -1 that stands for no
  // loadout.
  return profile && index >= 0 && index < std::ssize(profile->Loadouts) ? profile->Loadouts[index] : nullptr;
}

using Signal = void (AnalyticsManager::*)();
struct Signals {
  Signal shown, tapped;
};
// The rows must stay in the order of EquipmentLoadoutTile::Type, whose value is used as the index:
// BodyArmor is 2 and finds the chest signals. A new slot needs a row here.
constexpr Signals kSignals[] = {  // indexed by slot
    {&AnalyticsManager::TrackNewSignalWeapon, &AnalyticsManager::TrackTapNewSignalWeapon},
    {&AnalyticsManager::TrackNewSignalMeleeWeapon, &AnalyticsManager::TrackTapNewSignalMeleeWeapon},
    {&AnalyticsManager::TrackNewSignalArmorChest, &AnalyticsManager::TrackTapNewSignalArmorChest},
    {&AnalyticsManager::TrackNewSignalArmorLeg, &AnalyticsManager::TrackTapNewSignalArmorLeg}};

}

std::shared_ptr<CustomizationCharacter> CharacterOfLoadout(const PlayerSettingsData::LoadoutData& loadout) {
  const auto look = Customization::DeserializeSet(loadout.CustomizationSet);
  return look ? Customization::CharacterOf(*look) : nullptr;
}

// Remembers the last real gun in lastPrimaryWeaponID. With gun 7 and melee weapon 3, a call
// outside an attack stores and returns 7; during the attack PrimaryWeaponID is 3, and the result
// is still 7. If the very first call comes during the attack, nothing is remembered yet, so 3
// itself is returned.
int EquipmentLoadoutTile::MainGunOf(const PlayerSettingsData::LoadoutData& loadout) {
  const int id = loadout.PrimaryWeaponID;
  const bool isInBetween = id == loadout.Melee || id == loadout.Grenade;
  if (!isInBetween || lastPrimaryWeaponID < 0) lastPrimaryWeaponID = id;
  return lastPrimaryWeaponID;
}

void EquipmentLoadoutTile::UpdateWeapon(int curLoadout) {
  const auto loadout = LoadoutAt(curLoadout);
  if (!loadout) return;
  const int gunID = type == Type::PrimaryWeapon ? MainGunOf(*loadout) : loadout->Melee;
  const auto gun = FindItem<GunInitSettings>(gunID);
  const auto state = Own::Profile()->WeaponOf(gunID);
  // Both are needed: the catalogue gives the name, rarity and levels, the state gives the player's
  // progress.
  if (!gun || !state) return;
  Show({gun->GunName, gun->Rarity, static_cast<int>(gun->Upgrade.size()),
        ItemProgress::HasAllForUpgrade(*gun, *state)},
       *state, state->TrialTimestamp > 0);
  previewIcon->sprite = PictureOf(gun->PreviewIcon);
  UpdateNotification(curLoadout);
}

void EquipmentLoadoutTile::UpdateArmor(const CustomizationSet& data, int curLoadout) {
  const auto loadout = LoadoutAt(curLoadout);
  const auto character = loadout ? Customization::CharacterOf(data) : nullptr;
  if (!character) return;
  // The armor set is keyed by the name of the slot's enum value, so renaming a value of Type would
  // break this lookup.
  const std::string armorUid = loadout->ArmorSet.Get(std::string(EnumName(type)));
  const auto state = Own::Profile()->Items.Get(armorUid);
  const auto& pieces = (type == Type::BodyArmor ? character->BodyArmor : character->LegsArmor).Items;
  const auto piece =
      std::find_if(pieces.begin(), pieces.end(), [&](const auto& one) { return one->Uid == armorUid; });
  if (!state || piece == pieces.end()) return;
  const BodyPartItem& info = **piece;
  // A trial whose time has passed doesn't count, so the piece gets one of the other statuses.
  const bool onTrial = state->TrialTimestamp > 0 && !ItemProgress::IsOver(state->TrialTimestamp);
  Show({info.Name, info.Rarity, static_cast<int>(info.Upgrade.size()),
        ItemProgress::HasAllForUpgrade(info, *state)},
       *state, onTrial);
  UpdateNotification(curLoadout);
  if (!info.PreviewIcon.empty()) previewIcon->sprite = PictureOf(info.PreviewIcon);
}

// In tournaments, there are no trials, and upgrades have no effect.
void EquipmentLoadoutTile::Show(const Item& item, const BaseItemState& state, bool onTrial) {
  // A tournament always uses the default status for the text, and the loop below hides the status
  // objects, so neither a trial nor an upgrade is visible.
  const bool isTournament = Own::Profile()->Tournament.TournamentMode();
  const auto& shown = isTournament ? defaultStatus : StatusOf(item, state, onTrial);
  // The statuses are told apart by address. `shown` must therefore stay a reference to a member; a
  // copy would match none of them.
  const bool isTrial = &shown == &trialStatus;
  for (const auto* status : {&defaultStatus, &readyStatus, &upgradingStatus, &trialStatus}) {
    // An item without upgrade levels has no status to show unless it is on trial.
    const bool isShown = status == &shown && !isTournament && (isTrial || item.levels > 0);
    if (status->statusObject) status->statusObject->SetActive(isShown);
  }
  countdown = shown.countdownText;
  // A trial and an upgrade keep their ends in different fields. 0 makes EachFrame return at once.
  endsAt = isTrial ? state.TrialTimestamp : &shown == &upgradingStatus ? state.Timestamp : 0;
  // A trial shows the item's highest level, not the player's. With 5 levels and a player at level
  // 2, the text is 5 during a trial and 2 otherwise.
  shown.upgradeLevelText->text = ToText(isTrial ? item.levels : state.UpgradeLevel);
  if (itemName) itemName->text = ToUpper(Localization::GetValue(item.name, {}));
  if (auto* rarity = Owner().GetBelow<RarityView>(true)) rarity->UpdateView(item.rarity);
}

auto EquipmentLoadoutTile::StatusOf(const Item& item, const BaseItemState& state, bool onTrial) const
    -> const EquipmentLoadoutTileStatus& {
  // The order sets the priority: a running upgrade hides a trial, and a trial hides the mark for a
  // possible upgrade. Outside the menu, upgradingStatus and readyStatus have no object, so those
  // cases fall through to the next one.
  if (upgradingStatus.statusObject && state.Timestamp > 0) return upgradingStatus;
  if (onTrial) return trialStatus;
  return readyStatus.statusObject && item.isReady ? readyStatus : defaultStatus;
}

// In the menu, also ends trials and upgrades that have run out. In a match, they end when the player returns
// to the menu.
void EquipmentLoadoutTile::EachFrame() {
  if (endsAt <= 0) return;
  countdown->text = ItemProgress::TimeLeft(endsAt);
  // upgradingStatus has an object only in the menu, which is how the tile knows where it is.
  if (upgradingStatus.statusObject && ItemProgress::IsOver(endsAt)) ItemProgress::EndWhatIsOver();
}

// --- items that are new, can be built or can be upgraded ---

int EquipmentLoadoutTile::CountOfWanted(const std::string& universeName, Type type) {
  const auto profile = Own::Profile();
  const auto characters = Customization::CharacterData();
  if (!profile || !characters) return 0;
  std::set<ItemProgress::Id> wanted;  // a set, because several characters can use the same item
  const auto look = [&](const ItemProgress::Id& id, const auto& item, const auto& state) {
    if (item && state && ItemProgress::WantsAttention(*item, *state)) wanted.insert(id);
  };
  // Goes through the universe's characters, not just the loadout's own, so that the player also
  // learns of items for the others. A gun that two of them can use counts once.
  for (const auto& character : characters->Characters) {
    if (character->UniverseName != universeName) continue;
    if (type == Type::BodyArmor || type == Type::LegsArmor) {
      for (const auto& piece : (type == Type::BodyArmor ? character->BodyArmor : character->LegsArmor).Items)
        look(piece->Uid, piece, profile->Items.Get(piece->Uid));
    } else {
      for (const auto& gun :
           (type == Type::PrimaryWeapon ? character->PrimaryWeapon : character->Melee).Items)
        look(gun.GunID, FindItem<GunInitSettings>(gun.GunID), profile->WeaponOf(gun.GunID));
    }
  }
  return static_cast<int>(wanted.size());
}

// Expects a profile and a valid `curLoadout`, and uses both without checking. The callers have
// already returned if either is missing.
void EquipmentLoadoutTile::UpdateNotification(int curLoadout) {
  if (!notification || Own::Profile()->Tournament.TournamentMode()) return;
  const auto character = CharacterOfLoadout(*LoadoutAt(curLoadout));
  if (!character) return;
  const int count = CountOfWanted(character->UniverseName, type);
  notification->SetActive(count > 0);
  notificationCount->text = ToText(count);
  // The signal is sent at each update that finds something, not just when the mark first appears.
  if (count > 0) std::invoke(kSignals[static_cast<int>(type)].shown, AnalyticsManager::Instance());
}

void EquipmentLoadoutTile::OnClick() const {
  // A tap counts only while the mark is visible. Tiles outside the menu have no notification and
  // report nothing.
  if (notification && notification->Active())
    std::invoke(kSignals[static_cast<int>(type)].tapped, AnalyticsManager::Instance());
}
