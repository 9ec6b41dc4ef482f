// Everything that gives something to a player goes through here.
#pragma once

#include "engine/base/names.h"
#include "services/backend/core.h"
#include "services/backend/records/customization_records.h"

// The catalogue's own sorting: the first tag that matches decides.
enum class ItemKind {
  Weapon,
  Killsign,
  Skin,
  Character,
  BodyPart,
  Goods,
  Container,
  Crate,
  Boost,
  Pack,
  Other
};
ItemKind KindOf(const CatalogItem& item);

void Grant(Call& call, const CatalogItem& item, int count = 1);
std::int64_t WinsForSkins(const BackendPlayer& player);      // in tournaments, since the last skin for them
bool HasNothingToGain(Call& call, const CatalogItem& item);  // what is owned once and owned already

// The black market sells out of one container, which the player holds for a day.
bool IsBlackMarket(const CatalogItem& item);
std::optional<InventoryItem> OpenBlackMarket(Call& call);
void CloseBlackMarket(Call& call);
inline constexpr double kBlackMarketHours = 24;
inline constexpr const char* kBlackMarketDay = "blackMarketDay";  // when the day's first container came

// A free crate, free Credits and the black market come anew when the mark of the last one ends: this is the
// end of one that is given now.
DateTime EndOfWait(const BackendState& server, const CatalogItem& mark);
// At the sign-in: none lasts longer than if it were given now. The clock may have run ahead, and been set
// back since.
void ShortenWaits(BackendState& server, const std::string& account);

// "MedKit", "Grenade", "Part", "ArmorKit", "WeaponKit", "GD" and "CS", as packs and crates name them. True
// when the player's data changed, false when his balances did.
bool GrantGoods(Call& call, const std::string& goods, int count);
bool GrantReward(Call& call, const Reward& reward);  // likewise; all kinds but blueprints

// Blueprints of a weapon or an armour, up to what it needs.
struct Buildable {
  std::string itemId, slot;  // the slot of an armour, such as "BodyArmor"
  int gunId = -1;            // of a weapon
  int blueprintsNeeded = 0, levelToUnlock = 0;
};
std::optional<Buildable> FindBuildable(Call& call, const std::string& itemId);  // none: it has no blueprints
std::optional<Buildable> FindGun(Call& call, int gunId);
int OwnedBlueprints(Call& call, const Buildable& item);
void GrantBlueprints(Call& call, const Buildable& item, int count);

// Changes the stored state of a weapon or an armour; a missing one is made.
void ChangeState(Call& call, const Buildable& item, const std::function<void(BaseItemState&)>& change);
BaseItemState StateOf(Call& call, const Buildable& item);
