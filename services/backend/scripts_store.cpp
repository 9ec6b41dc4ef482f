// Trials, upgrades, purchases of goods, and prizes. Refusals are errors where the game would take any result
// for a success and show the reward.
#include "services/backend/grants.h"

namespace {

// Prices that weapons and armour have in common, read by name.
int CustomPrice(const CatalogItem& item, const char* name) {
  const Json data = Json::parse(item.CustomData, nullptr, false);
  const auto price = data.is_object() ? data.find(name) : data.end();
  return price != data.end() && price->is_number_integer() ? price->get<int>() : 0;
}

// Trials, upgrades and assembled items are paid for and stored in one request; the game only loads the
// result. Requests for something that the player already has are free.
Json GetTrial(Call& call) {
  const CatalogItem& item = call.server.Item(call.arguments.Text("itemId"));
  const int price = CustomPrice(item, "TrialPrice"), minutes = call.server.economy.rules.trialMinutes;
  const auto buildable = FindBuildable(call, item.ItemId);
  if (!buildable || price <= 0) return 0;
  const BaseItemState held = StateOf(call, *buildable);
  if (held.Assembled || held.TrialTimestamp > call.server.Now()) return minutes;
  if (!call.player.TryPay("GD", price)) return 0;
  ChangeState(call, *buildable,
              [&](BaseItemState& state) { state.TrialTimestamp = call.server.Now() + 60 * minutes; });
  return minutes;
}

// Empty if there is no higher level.
std::optional<int> PriceOfNextLevel(const CatalogItem& item, const Buildable& buildable, int level) {
  const auto priceIn = [index = static_cast<std::size_t>(level)](const auto& levels) {
    return index < levels.size() ? std::optional(levels[index].UpgradeNowPrice) : std::nullopt;
  };
  return buildable.gunId >= 0 ? priceIn(CustomData<GunInitSettings>(item).Upgrade)
                              : priceIn(CustomData<BodyPartItem>(item).Upgrade);
}

Json UpgradeItem(Call& call) {
  const CatalogItem& item = call.server.Item(call.arguments.Text("itemId"));
  const auto buildable = FindBuildable(call, item.ItemId);
  if (!buildable) return false;
  const int level = std::max(0, StateOf(call, *buildable).UpgradeLevel);
  if (call.arguments.Has("level") && call.arguments.Int("level", 1, INT_MAX) <= level) return true;
  const auto price = PriceOfNextLevel(item, *buildable, level);
  if (!price || !call.player.TryPay("GD", *price)) return false;
  ChangeState(call, *buildable, [&](BaseItemState& state) {
    state.UpgradeLevel = level + 1;
    state.Timestamp = 0;
    state.CanAccelerateForFree = true;
    state.WaitingForUpgrade = false;
    if (buildable->gunId >= 0) static_cast<WeaponState&>(state).MasteryScore = 0;  // must be earned again
  });
  return true;
}

Json AccelerateItemNow(Call& call) {
  const CatalogItem& item = call.server.Item(call.arguments.Text("itemId"));
  const auto buildable = FindBuildable(call, item.ItemId);
  if (!buildable) return false;
  if (StateOf(call, *buildable).Assembled) return true;
  const int price = CustomPrice(item, "AccelerateNowPrice");  // 0: only in packs and as a prize
  if (price <= 0 || !call.player.TryPay("GD", price)) return false;
  ChangeState(call, *buildable, [&](BaseItemState& state) {
    state.Assembled = true;
    state.JustUnlocked = false;
    state.Blueprints = std::max(state.Blueprints, buildable->blueprintsNeeded);
  });
  return true;
}

// Second slots for both consumables are sold together. Players who have only one of them have paid for both.
Json BuySecondSlots(Call& call, int price) {
  using Slots = OrderedMap<std::string, int>;
  constexpr int kTwoSlots = 2;
  const Slots slots = call.player.Read<Slots>("Slots");
  const bool isPaid = std::max(slots.Get("MedKit"), slots.Get("Grenade")) >= kTwoSlots;
  if (!isPaid && !call.player.TryPay("GD", price)) return 0;
  call.player.Change<Slots>("Slots",
                            [](Slots& changed) { changed["MedKit"] = changed["Grenade"] = kTwoSlots; });
  call.player.SetPrivateText(kPaidSlots, *call.player.UserData("Slots"));
  return 1;
}

Json BuyConsumablesPack(Call& call) {
  const std::string type = call.arguments.Text("type");
  if (type != "MedKit" && type != "Grenade") Refuse(BackendError::kInvalidParameters, "Unknown consumable");
  const CatalogItem& item = call.server.Item(type == "MedKit" ? "medkit_pack_big" : "grenade_pack_big");
  const auto pack = CustomData<ConsumableInitSettings>(item);
  if (call.arguments.Flag("slot")) return BuySecondSlots(call, pack.slotPrice);
  const auto price = FirstPrice(item);
  if (!price || !call.player.TryPay(price->code, price->amount)) return 0;
  GrantGoods(call, type, pack.packItemCount);
  return 1;
}

// The open black market, if it offers the item.
std::optional<InventoryItem> BlackMarketWith(Call& call, const std::string& itemId) {
  const auto held = OpenBlackMarket(call);
  const CatalogItem* container = held ? call.server.economy.Find(held->ItemId) : nullptr;
  if (!container || !container->Container) return {};
  const auto& contents = *container->Container->items;
  const bool offers = std::find(contents.begin(), contents.end(), itemId) != contents.end();
  return offers || itemId == "parts_pack_tiny" ? held : std::nullopt;
}

Json AddItem(Call& call) {
  const std::string type = call.arguments.Text("type"), itemId = call.arguments.Text("itemID");
  const int count = call.arguments.Int("count", 1, 100);
  const bool isBlueprint = type == "Blueprint";
  const std::string offered = isBlueprint ? "blueprints" : itemId;
  const CatalogItem& offer = call.server.Item(offered);
  const bool isBlackMarket = call.arguments.TextOr("tag", "") == "BlackMarket";
  const auto container = isBlackMarket ? BlackMarketWith(call, offered) : std::nullopt;
  if (isBlackMarket && !container) Refuse(BackendError::kRefused, "The black market doesn't offer this item");
  const auto buildable = isBlueprint ? FindBuildable(call, itemId) : std::nullopt;
  if (isBlueprint && !buildable) Refuse(BackendError::kInvalidParameters, "The item has no blueprints");
  if (isBlueprint ? OwnedBlueprints(call, *buildable) >= buildable->blueprintsNeeded
                  : HasNothingToGain(call, offer))
    Refuse(BackendError::kRefused, "The player has it already");
  CheckShownPrice(call, offer);
  if (const auto price = FirstPrice(offer)) {
    call.player.Pay(price->code, std::int64_t{price->amount} * count);
  } else {
    // Paid for by watching a video: once for each item and container.
    const std::string mark = container ? "free:" + container->ItemInstanceId + ":" + itemId : std::string();
    if (!container || count > 1 || call.player.Private(mark.c_str()) != 0)
      Refuse(BackendError::kRefused, "Not for sale");
    call.player.SetPrivate(mark.c_str(), 1);
  }
  if (isBlueprint) {
    GrantBlueprints(call, *buildable, count);
  } else {
    Grant(call, offer, count);
  }
  return true;
}

Json GetFreePack(Call& call) {
  const CatalogItem& item = call.server.Item(call.arguments.Text("packId"));
  const auto pack = CustomData<PackInitSettings>(item);
  if (KindOf(item) != ItemKind::Pack || !pack.IsFree) Refuse(BackendError::kRefused, "The pack isn't free");
  if (pack.BuyOneTime && call.player.Owned(item.ItemId))
    Refuse(BackendError::kRefused, "The pack is owned already");
  CheckShownPrice(call, item);
  if (const auto price = FirstPrice(item)) call.player.Pay(price->code, price->amount);
  Grant(call, item);
  return true;
}

constexpr int kContainersADay = 2;  // one by default, and one for watching a video

Json BlackMarketAddNew(Call& call) {
  const CatalogItem& item = call.server.Item(call.arguments.Text("itemId"));
  const bool isBlackMarket = std::find(item.Tags.begin(), item.Tags.end(), "BlackMarket") != item.Tags.end();
  if (!isBlackMarket || !item.Consumption)
    Refuse(BackendError::kRefused, "Not a container of the black market");
  const bool replaces = call.arguments.Has("replaces") && call.arguments.Flag("replaces");  // after a video
  if (!replaces && OpenBlackMarket(call)) Refuse(BackendError::kRefused, "The old container still runs");
  const auto now = static_cast<std::int64_t>(call.server.Now());
  const auto dayBegan = call.player.Private(kBlackMarketDay);
  const bool isNewDay =  // even when the clock has been set back
      std::abs(static_cast<double>(now - dayBegan)) >= kBlackMarketHours * 3600;
  const auto taken = isNewDay ? 0 : call.player.Private("blackMarketTaken");
  if (taken >= kContainersADay) Refuse(BackendError::kRefused, "No more containers today");
  if (isNewDay) call.player.SetPrivate(kBlackMarketDay, now);
  call.player.SetPrivate("blackMarketTaken", taken + 1);
  CloseBlackMarket(call);
  call.player.AddInstance(item, EndOfWait(call.server, item));
  if (replaces) {
    call.player.Change<PlayerSettingsData::PlayerProgress>("Progress", [&](auto& progress) {
      progress.FreeBMRefreshTime = call.server.clock.Utc() + TimeSpan::FromHours(kBlackMarketHours);
    });
  }
  return true;
}

Json AddFreeCurrency(Call& call) {
  const CatalogItem& mark = call.server.Item("free_currency");
  if (call.player.Owned(mark.ItemId)) Refuse(BackendError::kRefused, "The free Credits aren't due yet");
  const DateTime end = EndOfWait(call.server, mark);
  call.player.AddInstance(mark, end);
  call.player.Credit("CS", call.server.economy.rules.freeCredits);
  call.player.Change<PlayerSettingsData::PlayerProgress>(
      "Progress", [&](auto& progress) { progress.FreeCreditsTime = end; });
  return true;
}

void GrantPrize(Call& call, const std::string& container) {
  const CatalogItem& item = call.server.Item(container);
  if (!item.Container) Refuse(BackendError::kRefused, "The prize is no container");
  for (const std::string& itemId : *item.Container->items) {
    const CatalogItem& prize = call.server.Item(itemId);
    if (KindOf(prize) != ItemKind::Goods && call.player.Owned(itemId)) {
      call.player.Credit("GD", call.server.economy.rules.duplicatePrizeGolds);
    } else {
      Grant(call, prize);
    }
  }
  for (const auto& [code, amount] : item.Container->currencies) call.player.Credit(code, amount);
}

// Allows each account to be only one player in each tournament, so that a modified game can't claim the
// prizes of others.
bool IsOwnAward(Call& call, const TournamentAward& award) {
  auto& data = call.server.data;
  data.Run("INSERT OR IGNORE INTO prize_players VALUES (?, ?, ?)", award.match, call.player.Id(),
           award.player);
  auto row = data.Read("SELECT player FROM prize_players WHERE match = ? AND account = ?", award.match,
                       call.player.Id());
  return row.Next() && row.Text(0) == award.player;
}

// Informs the tournament service only after the grant has been stored: if something fails before, the prizes
// can be claimed again.
Json ClaimPrizes(Call& call) {
  const std::string session = call.arguments.Text("sessionId"), key = call.arguments.Text("sessionApiKey");
  const auto& tournaments = call.server.options.tournaments;
  const auto awards =
      tournaments.claim ? tournaments.claim(session, key, call.arguments.Texts("prizesList")) : std::nullopt;
  if (!awards) Refuse(BackendError::kRefused, "Unknown tournament session");
  std::vector<std::string> granted;
  for (const TournamentAward& award : *awards) {
    if (!IsOwnAward(call, award)) continue;
    if (call.server.data.Run("INSERT OR IGNORE INTO prizes VALUES (?, ?)", award.awardedPrizeId,
                             call.player.Id()) > 0) {
      GrantPrize(call, award.container);
    }
    granted.push_back(award.awardedPrizeId);
  }
  if (granted.empty() && !awards->empty()) Refuse(BackendError::kRefused, "The prizes of another player");
  if (!granted.empty() && tournaments.fulfill) {
    call.server.afterFlush.push_back(
        [&tournaments, session, key, granted] { tournaments.fulfill(session, key, granted); });
  }
  return true;
}

Json GetTournamentSkin(Call& call) {
  const CatalogItem& prizes = call.server.Item("TournamentRewardsPrizesSkins");
  const int needed = CustomData<PackTournamentRewardsPrizesSkinsInitSettings>(prizes).Wins;
  const auto wins = WinsForSkins(call.player);
  const int shown = call.player.Read<PlayerSettingsData::TournamentData>("Tournament").winsForSkins;
  if (std::min<std::int64_t>(wins, shown) < needed)
    Refuse(BackendError::kRefused, "The tournament skin isn't due yet");
  call.player.SetPrivate(kTournamentWins, std::max<std::int64_t>(0, wins - shown));
  if (!prizes.Container) return "";
  for (const std::string& skin : *prizes.Container->items) {
    if (call.player.Owned(skin)) continue;
    Grant(call, call.server.Item(skin));
    return skin;
  }
  return "";
}

}

void AddStoreScripts(Operations& scripts) {
  scripts["getTrial"] = {GetTrial};
  scripts["upgradeItem"] = {UpgradeItem};
  scripts["accelerateItemNow"] = {AccelerateItemNow};
  scripts["buyConsumablesPack"] = {BuyConsumablesPack};
  scripts["addItem"] = {AddItem};
  scripts["getFreePack"] = {GetFreePack};
  scripts["blackMarketAddNew"] = {BlackMarketAddNew};
  scripts["addFreeCurrency"] = {AddFreeCurrency};
  scripts["makeHTTPClaimPrizes"] = {ClaimPrizes};
  scripts["getTournamentSkin"] = {GetTournamentSkin};
}
