// Tells what a weapon or piece of armour is ready for, and begins and ends its upgrades and trials.
//
// Several screens may show the same countdown. Each of them may report that it has run out, but the upgrade
// or trial ends only once, and then raises an event. Items are identified by id, since each load of the
// profile creates new state objects.
#pragma once

#include <variant>

#include "engine/base/event.h"

struct BaseItemState;
struct BodyPartItem;
struct GunInitSettings;
struct ItemState;
struct WeaponState;

namespace ItemProgress {

using Id = std::variant<int, std::string>;  // a weapon's number, or the id of a piece of armour

// The item's state, or null if the player doesn't have it. Don't keep it beyond the current call. Call Store
// to save changes.
std::shared_ptr<BaseItemState> StateOf(const Id& id);
void Store(const Id& id, bool sendAfter);

inline Event<Id> OnUpgradeEnded, OnTrialEnded;  // raised after the profile has been updated

// Why an item is marked for the player: it is new, can be built, or can be upgraded. Nothing is marked in
// tournaments; pages don't call these functions there.
enum class Ready { ForNothing, ToBeSeen, ToBeBuilt, ToBeRaised };

// Used by lists, which know whether the item is still locked by a level, a pack or a tournament. During an
// upgrade or a trial, they show that instead.
Ready ReadyFor(const GunInitSettings& gun, const WeaponState& state, bool isLocked);
Ready ReadyFor(const BodyPartItem& piece, const ItemState& state, bool isLocked);

// For the counters on slots and universes: true if the item is new, can be built or can be upgraded. Items
// from packs or tournaments can only be upgraded if the player owns them.
bool WantsAttention(const GunInitSettings& gun, const WeaponState& state);
bool WantsAttention(const BodyPartItem& piece, const ItemState& state);
bool AnythingWantsAttention();  // true if WantsAttention is true for any item

// Whether the player has enough kits, parts and skill for the next level. Doesn't check whether the upgrade
// could start now.
bool HasAllForUpgrade(const GunInitSettings& gun, const WeaponState& state);
bool HasAllForUpgrade(const BodyPartItem& piece, const ItemState& state);

// These take the stored end of an upgrade or trial, where 0 means none. TimeLeft returns hours, minutes and
// seconds.
bool IsOver(double timestamp);
std::string TimeLeft(double timestamp);

// Asks the server for the time, then ends all upgrades and trials that have run out. Call it repeatedly until
// that has happened, each second or even each frame: it sends at most one request in seven seconds. In
// between, it uses the last answer.
void EndWhatIsOver();

// Takes the kits and parts, and begins an upgrade to the next level.
void BeginUpgrade(const Id& id, std::int64_t minutes, int kits, int parts);

// These act immediately, and do nothing if none is running. After a trial, loadouts with the item get their
// previous one back, unless the player has built it in the meantime.
void EndUpgrade(const Id& id);
void EndTrial(const Id& id);
void ShortenUpgrade(const Id& id, int minutes);  // the reward for watching a video, once per level

// Buys the next level with Golds. Works even if the page closes before the answer arrives. Until then, a
// running upgrade can't end by itself: the player would have paid for nothing.
void UpgradeForGolds(const Id& id, std::function<void(bool isPaid)> onAnswer);
bool IsBeingPaid(const Id& id);

// Buys a trial with Golds. Works even if the page closes before the answer arrives.
void TryForGolds(const Id& id, std::function<void(bool isPaid)> onAnswer);

}
