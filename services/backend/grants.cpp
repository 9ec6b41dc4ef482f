/*
 * Turns catalogue items, goods and rewards into changes of a player's account. Grant() picks the
 * way by the item's kind; bundles and packs lead back to it for each item they contain, so nested
 * contents are resolved by recursion. Balances and inventory items are changed directly, while
 * consumables, blueprints and assembled weapons are kept in user data, which the game writes as
 * well. Weapons and body parts are first described by a Buildable, through which StateOf() and
 * ChangeState() find the right record. An unknown item or unknown goods refuse the request, which
 * also undoes what was granted before.
 */
#include "services/backend/grants.h"

#include "engine/base/text.h"

namespace {

using Progress = PlayerSettingsData::PlayerProgress;
using Items = OrderedMap<std::string, ItemState>;
using Weapons = std::vector<WeaponState>;

// "Universe::BodyArmor::Name" has the slot "BodyArmor".
std::string SlotOf(const std::string& itemId) {
  // An id without "::" has an empty slot.
  const auto parts = Split(itemId, "::");
  return parts.size() > 1 ? parts[1] : std::string();
}

void Increase(int& stock, int count) {  // stock may be any number, because the game writes it, too
  // Added in 64 bits, so that a stock near the limit stops at INT_MAX instead of overflowing:
  // 2147483640 + 10 gives 2147483647.
  stock = static_cast<int>(std::min<std::int64_t>(std::int64_t{stock} + count, INT_MAX));
}

// Boosts of the same kind follow one another, so that none is wasted: returns when the last one ends.
DateTime StartOfBoost(Call& call, const CatalogItem& boost) {
  const auto kindOf = [](const CatalogItem& one) { return CustomData<BoostInitSettings>(one).BoostType; };
  DateTime from = call.server.clock.Utc();
  for (const InventoryItem& item : call.player.Inventory()) {
    const CatalogItem* other = call.server.economy.Find(item.ItemId);
    const bool delays = other && other->ItemClass == boost.ItemClass && kindOf(*other) == kindOf(boost);
    // An item without an expiration compares as earlier than any date, so it delays nothing.
    if (delays && item.Expiration > from) from = *item.Expiration;
  }
  return from;
}

void GrantBoost(Call& call, const CatalogItem& boost) {
  // Only the parts are granted; the bundle itself doesn't enter the inventory.
  if (boost.Bundle && !boost.Bundle->items->empty()) {  // a bundle of several boosts
    for (const std::string& part : *boost.Bundle->items) Grant(call, call.server.Item(part));
    return;
  }
  const double period =
      boost.Consumption && boost.Consumption->usagePeriod ? *boost.Consumption->usagePeriod : 0;
  const auto running = call.player.Owned(boost.ItemId);
  // StartOfBoost also sees the running instance of this same boost, so its remaining time is kept:
  // with 1 hour left and a period of 24 hours, it ends in 25 hours.
  const DateTime until = StartOfBoost(call, boost) + TimeSpan::FromSeconds(period);
  if (running) {
    call.player.SetExpiration(running->ItemInstanceId, until);
  } else {
    call.player.AddInstance(boost, until);
  }
}

void GrantContents(Call& call, const std::optional<CatalogItem::Contents>& contents) {
  if (!contents) return;
  for (const std::string& itemId : *contents->items) {
    // These two ids are not granted as items; money comes from the currencies credited below.
    if (itemId != "item_gold" && itemId != "item_credits") Grant(call, call.server.Item(itemId));
  }
  for (const auto& [code, amount] : contents->currencies) call.player.Credit(code, amount);
}

void GrantBuildable(Call& call, const CatalogItem& item) {
  if (!call.player.Owned(item.ItemId)) call.player.AddInstance(item);
  if (const auto buildable = FindBuildable(call, item.ItemId)) {
    ChangeState(call, *buildable, [&](BaseItemState& state) {
      state.Paid = state.Assembled = true;
      // Surplus blueprints are kept: 12 stay 12 if 10 are needed, while 4 become 10.
      state.Blueprints = std::max(state.Blueprints, buildable->blueprintsNeeded);
    });
  }
}

}

ItemKind KindOf(const CatalogItem& item) {
  static const std::array<std::pair<std::string_view, ItemKind>, 10> kinds{
      {{"Weapon", ItemKind::Weapon},
       {"Killsign", ItemKind::Killsign},
       {"Skin", ItemKind::Skin},
       {"Character", ItemKind::Character},
       {"BodyPartItem", ItemKind::BodyPart},
       {"ContainerItem", ItemKind::Goods},
       {"Container", ItemKind::Container},
       {"Crate", ItemKind::Crate},
       {"Boost", ItemKind::Boost},
       {"Pack", ItemKind::Pack}}};
  // The order of the table decides if an item has several of these tags: one with both "Weapon"
  // and "Skin" is a weapon.
  for (const auto& [tag, kind] : kinds) {
    if (item.HasTag(tag)) return kind;
  }
  return ItemKind::Other;
}

// Returns true if the goods were stored in the user data, and false if they went to a balance.
bool GrantGoods(Call& call, const std::string& goods, int count) {
  if (goods == "GD" || goods == "CS") {
    call.player.Credit(goods, count);
    return false;
  }
  if (goods == "MedKit" || goods == "Grenade") {
    call.player.Change<Items>("Items", [&](Items& items) { Increase(items[goods].Amount, count); });
    return true;
  }
  call.player.Change<Progress>("Progress", [&](Progress& progress) {
    if (goods == "ArmorKit") return Increase(progress.ArmorKits, count);
    if (goods == "WeaponKit") return Increase(progress.WeaponKits, count);
    if (goods == "Part") return Increase(progress.Parts, count);
    Refuse(BackendError::kRefused, "Unknown goods: " + goods);  // or players would pay for nothing
  });
  return true;
}

bool GrantReward(Call& call, const Reward& reward) {
  switch (reward.kind) {
    case RewardKind::Parts:
      return GrantGoods(call, "Part", reward.amount);
    case RewardKind::Credits:
      return GrantGoods(call, "CS", reward.amount);
    case RewardKind::Golds:
      return GrantGoods(call, "GD", reward.amount);
    default:
      // The other kinds go by their own names, so GrantGoods refuses those that it doesn't know.
      return GrantGoods(call, std::string(EnumName(reward.kind)), reward.amount);
  }
}

// `count` matters only for goods and boosts. Other items are granted once, whatever it is.
void Grant(Call& call, const CatalogItem& item, int count) {
  switch (KindOf(item)) {
    case ItemKind::Weapon:
      return GrantBuildable(call, item);
    case ItemKind::BodyPart:
      return GrantBuildable(call, item);
    case ItemKind::Goods: {
      const auto goods = CustomData<ConsumableInitSettings>(item);
      // A pack of 5 granted 3 times adds 15.
      if (goods.isPack) GrantGoods(call, goods.packItemID, goods.packItemCount * count);
      return;
    }
    case ItemKind::Boost:
      // One at a time, because each boost starts where the one before ends: 3 boosts of an hour
      // last 3 hours.
      for (int i = 0; i < count; ++i) GrantBoost(call, item);
      return;
    case ItemKind::Pack:
      // The pack itself is held only once, but its contents are granted again each time.
      if (!call.player.Owned(item.ItemId)) call.player.AddInstance(item);
      GrantContents(call, item.Container);
      return GrantContents(call, item.Bundle);
    default:
      if (item.Bundle) return GrantContents(call, item.Bundle);  // goods sold for real money
      if (!call.player.Owned(item.ItemId)) call.player.AddInstance(item);
  }
}

// Accounts from before the service counted wins use the number that the game has stored.
std::int64_t WinsForSkins(const BackendPlayer& player) {
  // -1 stands for "not counted yet", so a counted 0 still takes precedence over the game's number.
  const auto counted = player.Private(kTournamentWins, -1);
  return counted >= 0 ? counted : player.Read<PlayerSettingsData::TournamentData>("Tournament").winsForSkins;
}

// Goods and boosts add up, so there is always something to gain. A weapon or body part also counts
// as owned if the user data says it is assembled, even without an inventory item.
bool HasNothingToGain(Call& call, const CatalogItem& item) {
  const ItemKind kind = KindOf(item);
  if (kind == ItemKind::Goods || kind == ItemKind::Boost) return false;
  const auto buildable = FindBuildable(call, item.ItemId);
  return call.player.Owned(item.ItemId) || (buildable && StateOf(call, *buildable).Assembled);
}

bool IsBlackMarket(const CatalogItem& item) {
  return item.ItemClass.find("BMContainer") != std::string::npos;
}
std::optional<InventoryItem> OpenBlackMarket(Call& call) {
  for (const InventoryItem& held : call.player.Inventory()) {
    const CatalogItem* item = call.server.economy.Find(held.ItemId);
    if (item && IsBlackMarket(*item)) return held;
  }
  return {};
}
// Looks again after each removal, so that none remains if the player holds several.
void CloseBlackMarket(Call& call) {
  while (const auto held = OpenBlackMarket(call)) call.player.RemoveInstance(held->ItemInstanceId);
}

DateTime EndOfWait(const BackendState& server, const CatalogItem& mark) {
  const EconomyRules& rules = server.economy.rules;
  // An item with consumption data but no period has a wait of 0 seconds: it ends at once. Only
  // items without such data use the hours of the rules.
  if (mark.Consumption)
    return server.clock.Utc() + TimeSpan::FromSeconds(mark.Consumption->usagePeriod.value_or(0));
  return server.clock.Utc() +
         TimeSpan::FromHours(KindOf(mark) == ItemKind::Crate ? rules.freeCrateHours : rules.freeCreditsHours);
}

// Cuts every wait down to what it would be if it started now, for example after the clock was set
// back: a free crate due in 30 hours becomes due in 12 if freeCrateHours is 12. Shorter waits stay
// as they are.
void ShortenWaits(BackendState& server, const std::string& account) {
  BackendPlayer player(server, account);
  for (const InventoryItem& held : player.Inventory()) {
    const CatalogItem* mark = held.Expiration ? server.economy.Find(held.ItemId) : nullptr;
    if (!mark || KindOf(*mark) == ItemKind::Boost) continue;  // boosts may last longer
    const DateTime end = EndOfWait(server, *mark);
    if (held.Expiration > end) player.SetExpiration(held.ItemInstanceId, end);
  }
  const auto now = static_cast<std::int64_t>(server.Now());
  // The stored value is in Unix seconds. Unless it lies in the future, the refresh time below is
  // left alone too.
  if (player.Private(kBlackMarketDay) <= now) return;
  player.SetPrivate(kBlackMarketDay, now);
  player.Change<Progress>("Progress", [&](Progress& progress) {
    const DateTime end = server.clock.Utc() + TimeSpan::FromHours(kBlackMarketHours);
    // The earlier time wins, so this can't prolong a wait.
    progress.FreeBMRefreshTime = std::min(progress.FreeBMRefreshTime, end);
  });
}

std::optional<Buildable> FindBuildable(Call& call, const std::string& itemId) {
  const CatalogItem* item = call.server.economy.Find(itemId);
  if (item && KindOf(*item) == ItemKind::Weapon) {
    const auto gun = CustomData<GunInitSettings>(*item);
    return Buildable{itemId, {}, gun.GunID, gun.BlueprintsNeeded, gun.LevelToUnlock};
  }
  if (item && KindOf(*item) == ItemKind::BodyPart) {
    const auto part = CustomData<BodyPartItem>(*item);
    // The gun number -1 marks a body part: StateOf and ChangeState then use the record "Items"
    // instead of "Weapons".
    return Buildable{itemId, SlotOf(itemId), -1, part.BlueprintsNeeded, part.LevelToUnlock};
  }
  return {};
}

std::optional<Buildable> FindGun(Call& call, int gunId) {
  const CatalogItem* gun = call.server.economy.FindGun(gunId);
  return gun ? FindBuildable(call, gun->ItemId) : std::nullopt;
}

// Returns a copy of the part that weapons and items have in common, so changes to it aren't
// stored; use ChangeState for that. A gun without a record yields the default state.
BaseItemState StateOf(Call& call, const Buildable& item) {
  if (item.gunId >= 0) {
    for (const WeaponState& state : call.player.Read<Weapons>("Weapons")) {
      if (state.GunID == item.gunId) return state;
    }
    return {};
  }
  return call.player.Read<Items>("Items").Get(item.itemId);
}

// Creates the record if there is none, fills in its ids, and only then calls `change`, which can
// therefore rely on them. The whole list is stored afterwards.
void ChangeState(Call& call, const Buildable& item, const std::function<void(BaseItemState&)>& change) {
  if (item.gunId < 0) {
    call.player.Change<Items>("Items", [&](Items& items) {
      ItemState& state = items[item.itemId];
      // A type that is already stored is kept.
      if (state.Type.empty()) state.Type = item.slot;
      state.ItemID = item.itemId;
      change(state);
    });
    return;
  }
  call.player.Change<Weapons>("Weapons", [&](Weapons& weapons) {
    auto state = std::find_if(weapons.begin(), weapons.end(),
                              [&](const auto& one) { return one.GunID == item.gunId; });
    if (state == weapons.end()) {
      // Adding an element may move the others, so the iterator is taken anew from emplace.
      state = weapons.emplace(weapons.end());
      state->GunID = item.gunId;
    }
    state->ItemID = item.itemId;
    change(*state);
  });
}

int OwnedBlueprints(Call& call, const Buildable& item) {
  return StateOf(call, item).Blueprints;
}

// Adds up to the number needed: 8 + 5 gives 10 if 10 are needed. The check beforehand keeps a
// higher stock, such as 12, from being cut to 10. This doesn't assemble the item.
void GrantBlueprints(Call& call, const Buildable& item, int count) {
  ChangeState(call, item, [&](BaseItemState& state) {
    if (state.Blueprints < item.blueprintsNeeded)
      state.Blueprints = std::min(state.Blueprints + count, item.blueprintsNeeded);
  });
}
