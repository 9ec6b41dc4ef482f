// Grants everything that players receive.
#pragma once

#include "engine/base/names.h"
#include "services/backend/call.h"
#include "services/backend/records/customization_records.h"

// The kinds of catalogue items. An item's first matching tag decides.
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
std::int64_t WinsForSkins(const BackendPlayer& player);      // tournament wins since the last prize skin
bool HasNothingToGain(Call& call, const CatalogItem& item);  // already owned, and a second one is useless

// The black market sells the contents of one container, which the player holds for a day.
bool IsBlackMarket(const CatalogItem& item);
std::optional<InventoryItem> OpenBlackMarket(Call& call);
void CloseBlackMarket(Call& call);
inline constexpr double kBlackMarketHours = 24;
inline constexpr const char* kBlackMarketDay = "blackMarketDay";  // time of the day's first container

// A free crate, free Credits and the black market leave a marking item in the inventory, and are available
// again when it expires. Returns when such an item expires if it is granted now.
DateTime EndOfWait(const BackendState& server, const CatalogItem& mark);
// Called at sign-in. Shortens waits that are longer than if they began now, because the server's clock was
// ahead and has been set back.
void ShortenWaits(BackendState& server, const std::string& account);

// Grants goods by their names in packs and crates: "MedKit", "Grenade", "Part", "ArmorKit", "WeaponKit", "GD"
// and "CS". Returns true if user data changed, false if the balances did.
bool GrantGoods(Call& call, const std::string& goods, int count);
bool GrantReward(Call& call, const Reward& reward);  // the same, for all kinds except blueprints

// A weapon or piece of armour that players assemble from blueprints.
struct Buildable {
  std::string itemId, slot;  // slot: only for armour, such as "BodyArmor"
  int gunId = -1;            // only for weapons
  int blueprintsNeeded = 0, levelToUnlock = 0;
};
std::optional<Buildable> FindBuildable(Call& call, const std::string& itemId);  // empty if it has none
std::optional<Buildable> FindGun(Call& call, int gunId);
int OwnedBlueprints(Call& call, const Buildable& item);
void GrantBlueprints(Call& call, const Buildable& item, int count);  // at most the number needed

// Changes the stored state of a weapon or piece of armour. Creates it if it is missing.
void ChangeState(Call& call, const Buildable& item, const std::function<void(BaseItemState&)>& change);
BaseItemState StateOf(Call& call, const Buildable& item);
