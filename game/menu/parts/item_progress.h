// What a weapon or a piece of armour is ready for, and the end of its upgrades and trials.
//
// Several screens show the same countdown. Whichever sees it run out says so; the thing is ended once, and
// all who listen are told. It is named by its id, since each load of the profile makes all states anew.
#pragma once

#include <variant>

#include "engine/base/event.h"

struct BaseItemState;
struct BodyPartItem;
struct GunInitSettings;
struct ItemState;
struct WeaponState;

namespace ItemProgress {

using Id = std::variant<int, std::string>;  // a weapon's number, or a piece's id

// Its state is good for one call; none: the player doesn't have it. Changes are stored in the profile.
std::shared_ptr<BaseItemState> StateOf(const Id& id);
void Store(const Id& id, bool sendAfter);

inline Event<Id> OnUpgradeEnded, OnTrialEnded;  // the profile holds the new state already

// What the player should look at. In tournaments nothing is marked: the screens don't ask then.
enum class Ready { ForNothing, ToBeSeen, ToBeBuilt, ToBeRaised };

// For lists, which know whether a level, a pack or a tournament still locks the thing. A running upgrade or
// trial comes before all this there.
Ready ReadyFor(const GunInitSettings& gun, const WeaponState& state, bool isLocked);
Ready ReadyFor(const BodyPartItem& piece, const ItemState& state, bool isLocked);

// For the counts at slots and universes: what comes in a pack or from a cup is raised only by its owner.
bool WantsAttention(const GunInitSettings& gun, const WeaponState& state);
bool WantsAttention(const BodyPartItem& piece, const ItemState& state);
bool AnythingWantsAttention();  // among all that he has

// Whether kits, parts and skill are enough for the next level; not whether it may begin now.
bool HasAllForUpgrade(const GunInitSettings& gun, const WeaponState& state);
bool HasAllForUpgrade(const BodyPartItem& piece, const ItemState& state);

// Of the stored ends of upgrades and trials; 0 is none. What is left is shown in hours, minutes and seconds.
bool IsOver(double timestamp);
std::string TimeLeft(double timestamp);

// Ends whatever has run out, after asking the server for its time. To be called again until it has happened,
// as often as one likes: each second, or in each frame of a countdown that stands at zero.
void EndWhatIsOver();

// At once, and only what runs. Whoever holds the thing on trial has the old one back, unless he has built it.
void EndUpgrade(const Id& id);
void EndTrial(const Id& id);
void ShortenUpgrade(const Id& id, int minutes);  // once for each level: what a video has earned

// Raises it by a level at once for Golds, also when the page is left before the answer comes. Until then no
// countdown can end a running upgrade, or the Golds would buy nothing.
void UpgradeForGolds(const Id& id, std::function<void(bool isPaid)> onAnswer);
bool IsBeingPaid(const Id& id);

// Starts a trial for Golds, also when the page is left before the answer comes.
void TryForGolds(const Id& id, std::function<void(bool isPaid)> onAnswer);

}
