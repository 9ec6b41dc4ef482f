/*
 * Works out what each item is ready for, and moves upgrades and trials from start to end in the
 * player's profile. A timer is the stored moment at which it ends, and 0 means none. Screens call
 * EndWhatIsOver, which collects the ids of expired items and passes each to EndUpgrade or
 * EndTrial. These clear the timer, store the change and then raise an event, so a repeated call
 * finds nothing left to end. Items whose upgrade is being bought are kept in paidFor and skipped
 * until the store answers.
 */
#include "game/menu/upgrades/item_progress.h"

#include "engine/base/text.h"
#include "game/account/character/worn_gear.h"
#include "game/account/goods.h"
#include "game/account/own.h"
#include "game/menu/equipment/gear.h"

namespace {

using ItemProgress::Id;
using ItemProgress::Ready;

// --- what an item is ready for ---

template <class Item, class State>
bool HasAllFor(const Item& item, const State& state) {
  using Gear = GearOf<Item>;
  const auto profile = Own::Profile();
  // Null after the last level, so a fully upgraded item never counts as ready.
  const auto* next = NextUpgrade(item, state);
  return profile && next && Gear::Kits(profile->Progress) >= Gear::KitsFor(*next) &&
         profile->Progress.Parts >= next->Parts && Gear::Skill(state) >= Gear::SkillFor(*next);
}

// The first match wins: new, then buildable, then upgradable. With 10 blueprints needed, 7 give
// ForNothing and 10 give ToBeBuilt. An item that needs none counts as built from the start. The
// lock matters just for upgrades, so a locked item can still be marked as new or buildable.
template <class Item, class State>
Ready ReadinessOf(const Item& item, const State& state, bool isLocked) {
  if (state.JustUnlocked) return Ready::ToBeSeen;
  const bool isBuilt = state.Assembled || item.BlueprintsNeeded == 0;
  if (!isBuilt) return state.Blueprints >= item.BlueprintsNeeded ? Ready::ToBeBuilt : Ready::ForNothing;
  const bool isFree = !isLocked && state.Timestamp == 0 && !state.WaitingForUpgrade;
  return isFree && HasAllFor(item, state) ? Ready::ToBeRaised : Ready::ForNothing;
}

template <class Item, class State>
bool IsReadyForAnything(const Item& item, const State& state) {
  const bool mustBeOwned = item.InPack || item.TournamentOnly;
  const bool isLocked = mustBeOwned && !Own::Store().HasItemInInventoty(GearOf<Item>::CatalogueId(item));
  return ReadinessOf(item, state, isLocked) != Ready::ForNothing;
}

// --- ending upgrades and trials ---

std::set<Id> paidFor;  // items whose upgrade is being bought; it ends when the answer arrives

// An item can have both timers. Its trial then continues until the upgrade has ended.
bool IsOver(const Id& id, const BaseItemState& state) {
  if (state.Timestamp != 0) return ItemProgress::IsOver(state.Timestamp) && !paidFor.contains(id);
  return ItemProgress::IsOver(state.TrialTimestamp);
}

// Returns ids instead of ending items inside the loops, so handlers of the raised events can't
// disturb a loop over the profile. In tournament mode the list is empty, so nothing ends by itself
// there.
std::vector<Id> AllThatIsOver() {
  std::vector<Id> over;
  const auto profile = Own::Profile();
  if (!profile || profile->Tournament.TournamentMode()) return over;
  for (const auto& state : profile->Weapons) {
    if (IsOver(state->GunID, *state)) over.emplace_back(state->GunID);
  }
  for (const auto& [id, state] : profile->Items) {
    // Boosts have timers, too, but don't end here.
    const bool isArmor = IsOfSlot(id, "BodyArmor") || IsOfSlot(id, "LegsArmor");
    if (isArmor && IsOver(id, *state)) over.emplace_back(id);
  }
  return over;
}

void EndAll() {
  for (const Id& id : AllThatIsOver()) {
    // Follows the same rule as IsOver above: an upgrade goes first. If the item's trial has
    // expired too, a later pass ends it, once Timestamp is 0.
    ItemProgress::StateOf(id)->Timestamp != 0 ? ItemProgress::EndUpgrade(id) : ItemProgress::EndTrial(id);
  }
}

template <class Item>
void KeepToLastLevel(const Item& item, BaseItemState& state) {
  // With five upgrades in the catalogue, level 6 becomes 5.
  state.UpgradeLevel = std::min(state.UpgradeLevel, static_cast<int>(item.Upgrade.size()));
}

// Armour ids are already catalogue ids; a weapon's number has to be looked up, and gives an empty
// text if it is unknown.
std::string CatalogueIdOf(const Id& id) {
  const int* number = std::get_if<int>(&id);
  if (!number) return std::get<std::string>(id);
  const auto gun = FindItem<GunInitSettings>(*number);
  return gun ? gun->ItemID : "";
}

// For developers: if the console has set "trial_time", trials last that many minutes.
void KeepToTestTime(const Id& id) {
  const int minutes = Own::Store().TrialTimeForTest;
  const auto state = ItemProgress::StateOf(id);
  if (minutes <= 0 || !state) return;
  state->TrialTimestamp = (Own::Store().UtcNow() + TimeSpan::FromMinutes(minutes)).UnixSeconds();
  ItemProgress::Store(id, true);
}

}

namespace ItemProgress {

std::shared_ptr<BaseItemState> StateOf(const Id& id) {
  const auto profile = Own::Profile();
  if (!profile) return nullptr;
  if (const int* gun = std::get_if<int>(&id)) return profile->WeaponOf(*gun);
  return profile->Items.Get(std::get<std::string>(id));
}

// Writes the whole list of weapons or of armour, not just this item, and needs a loaded profile.
// Pass false for sendAfter if another SetUserData call with true follows, as in BeginUpgrade and
// EndTrial.
void Store(const Id& id, bool sendAfter) {
  const bool isWeapon = std::holds_alternative<int>(id);
  const PlayerSettingsData& profile = *Own::Profile();
  if (isWeapon)
    PlayFabManager::Instance()->SetUserData(WeaponGear::kUserData, WeaponGear::Text(profile), sendAfter);
  if (!isWeapon)
    PlayFabManager::Instance()->SetUserData(ArmorGear::kUserData, ArmorGear::Text(profile), sendAfter);
}

Ready ReadyFor(const GunInitSettings& gun, const WeaponState& state, bool isLocked) {
  return ReadinessOf(gun, state, isLocked);
}
Ready ReadyFor(const BodyPartItem& piece, const ItemState& state, bool isLocked) {
  return ReadinessOf(piece, state, isLocked);
}

bool WantsAttention(const GunInitSettings& gun, const WeaponState& state) {
  return IsReadyForAnything(gun, state);
}
bool WantsAttention(const BodyPartItem& piece, const ItemState& state) {
  return IsReadyForAnything(piece, state);
}

bool AnythingWantsAttention() {
  const auto profile = Own::Profile();
  if (!profile) return false;
  for (const auto& state : profile->Weapons) {
    const auto gun = FindItem<GunInitSettings>(state->GunID);
    // A new weapon counts even if the catalogue doesn't have it; armour must be found there first.
    if (state->JustUnlocked || (gun && IsReadyForAnything(*gun, *state))) return true;
  }
  return std::ranges::any_of(profile->Items, [](const auto& entry) {
    const auto piece = FindItem<BodyPartItem>(entry.first);
    return piece && IsReadyForAnything(*piece, *entry.second);
  });
}

bool HasAllForUpgrade(const GunInitSettings& gun, const WeaponState& state) {
  return HasAllFor(gun, state);
}
bool HasAllForUpgrade(const BodyPartItem& piece, const ItemState& state) {
  return HasAllFor(piece, state);
}

bool IsOver(double timestamp) {
  // Without the check for 0, an item with no timer would count as expired since 1970.
  return timestamp != 0 && DateTime::FromUnixSeconds(timestamp) <= Own::Store().UtcNow();
}

std::string TimeLeft(double timestamp) {
  // Expired timers stay at 00:00:00 instead of going negative; 3725 seconds left give 01:02:05.
  const TimeSpan left = std::max(DateTime::FromUnixSeconds(timestamp) - Own::Store().UtcNow(), TimeSpan());
  return Format("{0:00}:{1:00}:{2:00}", left.Hours(), left.Minutes(), left.Seconds());
}

void EndWhatIsOver() {
  // Judged by the time known so far, so no request is sent while nothing seems to be over.
  if (AllThatIsOver().empty()) return;
  PlayFabManager& backend = *PlayFabManager::Instance();
  if (backend.CanGetTime()) {
    // EndAll collects the list again when the answer arrives, which leaves out items that have
    // ended or are being paid for by then.
    backend.GetTime(EndAll);
  } else if (Own::Store().ServerDateTime() != DateTime() && !Own::Store().TimeIsUpdating()) {
    EndAll();  // the server was asked a few seconds ago
  }
}

// Uses the server's time or, if that couldn't be loaded, the last one known.
void BeginUpgrade(const Id& id, std::int64_t minutes, int kits, int parts) {
  // The caller must have checked that the kits and parts suffice, for example with
  // HasAllForUpgrade; they are subtracted without a test.
  const auto state = StateOf(id);
  if (!state) return;
  const DateTime end = Own::Store().UtcNow() + TimeSpan::FromMinutes(static_cast<double>(minutes));
  state->Timestamp = end.UnixSeconds();
  state->WaitingForUpgrade = false;
  Store(id, false);
  auto& progress = Own::Profile()->Progress;
  (std::holds_alternative<int>(id) ? progress.WeaponKits : progress.ArmorKits) -= kits;
  progress.Parts -= parts;
  PlayFabManager::Instance()->SetUserData("Progress", JsonText(progress), true);
}

void EndUpgrade(const Id& id) {
  const auto state = StateOf(id);
  // Several screens may report the same end. The first call sets Timestamp to 0, so later ones
  // stop here and can't raise the level twice.
  if (!state || state->Timestamp == 0 || paidFor.contains(id)) return;
  state->Timestamp = 0;
  ++state->UpgradeLevel;
  // Gives the next level its own free acceleration, which ShortenUpgrade uses up.
  state->CanAccelerateForFree = true;
  if (const int* number = std::get_if<int>(&id)) {
    static_cast<WeaponState&>(*state).MasteryScore = 0;  // must be earned again for each level
    if (const auto gun = FindItem<GunInitSettings>(*number)) KeepToLastLevel(*gun, *state);
  } else if (const auto piece = FindItem<BodyPartItem>(std::get<std::string>(id))) {
    KeepToLastLevel(*piece, *state);
  }
  Store(id, true);
  // Raised last, because listeners read the new level from the profile.
  OnUpgradeEnded.Raise(id);
}

void ShortenUpgrade(const Id& id, int minutes) {
  const auto state = StateOf(id);
  if (!state || state->Timestamp == 0) return;
  // Moves the end itself: 30 minutes take 1800 seconds off. If that puts it in the past,
  // EndWhatIsOver finishes the upgrade.
  state->Timestamp -= TimeSpan::FromMinutes(minutes).TotalSeconds();
  state->CanAccelerateForFree = false;
  Store(id, true);
  EndWhatIsOver();
}

void EndTrial(const Id& id) {
  const auto state = StateOf(id);
  if (!state || state->TrialTimestamp == 0) return;
  state->TrialTimestamp = 0;
  Store(id, false);
  const auto& loadouts = Own::Profile()->Loadouts;
  const auto giveBack = [&](const auto& item) {
    for (const auto& loadout : loadouts) WornGear::GiveBack(*loadout, item);
  };
  // Goes through all loadouts, not just the current one. An item built during the trial belongs to
  // the player and stays on.
  if (!state->Assembled) std::visit(giveBack, id);
  PlayFabManager::Instance()->SetUserData("Loadouts", JsonText(loadouts), true);
  OnTrialEnded.Raise(id);
}

void UpgradeForGolds(const Id& id, std::function<void(bool isPaid)> onAnswer) {
  const auto answer = [id, onAnswer = std::move(onAnswer)](bool isPaid) {
    // Removed before the callback, so IsBeingPaid is already false when the page updates itself.
    paidFor.erase(id);
    onAnswer(isPaid);
    if (isPaid) OnUpgradeEnded.Raise(id);
  };
  // Must come before the request, so that the timer can't end the upgrade while the answer is
  // pending.
  paidFor.insert(id);
  Own::Store().UpgradeItem(
      CatalogueIdOf(id), [answer] { answer(true); }, Refused([answer] { answer(false); }));
}

bool IsBeingPaid(const Id& id) {
  return paidFor.contains(id);
}

void TryForGolds(const Id& id, std::function<void(bool isPaid)> onAnswer) {
  const auto begun = [id, onAnswer](int) {
    // Comes before the callback, so the page already sees the changed end of the trial.
    KeepToTestTime(id);
    onAnswer(true);
  };
  Own::Store().GetTrial(CatalogueIdOf(id), begun, Refused([onAnswer] { onAnswer(false); }));
}

}
