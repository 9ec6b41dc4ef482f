// The store's goods. Refusals are errors where the game would take any result for a success and show what was
// bought.
#include "services/backend/grants.h"

namespace {

// Second slots for both consumables are sold together. Players who have only one of them have paid for both.
Json BuySecondSlots(Call& call, int price) {
  using Slots = OrderedMap<std::string, int>;
  constexpr int kTwoSlots = 2;
  const Slots slots = call.player.Read<Slots>("Slots");
  // The larger number decides: with two slots for MedKit and one for Grenade, the maximum is 2,
  // and the missing slot is added without another payment.
  const bool isPaid = std::max(slots.Get("MedKit"), slots.Get("Grenade")) >= kTwoSlots;
  if (!isPaid && !call.player.TryPay("GD", price)) return 0;
  call.player.Change<Slots>("Slots",
                            [](Slots& changed) { changed["MedKit"] = changed["Grenade"] = kTwoSlots; });
  // Copies the text that the change above has just stored, so it must come after it.
  call.player.SetPrivateText(kPaidSlots, *call.player.UserData("Slots"));
  return 1;
}

// Sells either a pack or, with the flag "slot", the second slots. The result is 1 if the purchase
// went through and 0 if it couldn't be paid.
Json BuyConsumablesPack(Call& call) {
  const std::string type = call.arguments.Text("type");
  // Must come first: the lines below treat everything that isn't "MedKit" as "Grenade".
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
  // The player holds an instance of the container; what it offers is listed in the catalogue under
  // the same item id.
  const auto held = OpenBlackMarket(call);
  const CatalogItem* container = held ? call.server.economy.Find(held->ItemId) : nullptr;
  if (!container || !container->Container) return {};
  const auto& contents = *container->Container->items;
  const bool offers = std::find(contents.begin(), contents.end(), itemId) != contents.end();
  // The tiny pack of parts counts as offered by any open container, even if its contents don't
  // list it.
  return offers || itemId == "parts_pack_tiny" ? held : std::nullopt;
}

// Sells an item, or blueprints for one, from the store or the black market. All checks come before
// the payment and the payment before the goods. A refusal is thrown, so the transaction around the
// request isn't committed.
Json AddItem(Call& call) {
  const std::string type = call.arguments.Text("type"), itemId = call.arguments.Text("itemID");
  const int count = call.arguments.Int("count", 1, 100);
  const bool isBlueprint = type == "Blueprint";
  // For blueprints, itemId names the item to be built, while the goods sold, and so the price, are
  // those of the catalogue's "blueprints". The black market is searched for that name too.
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
    // Widened before multiplying: a price of 30,000,000 times 100 is 3,000,000,000, which doesn't
    // fit into an int.
    call.player.Pay(price->code, std::int64_t{price->amount} * count);
  } else {
    // Paid for by watching a video: once for each item and container.
    const std::string mark = container ? "free:" + container->ItemInstanceId + ":" + itemId : std::string();
    // Without a container the mark is empty, so that is tested first. One video pays for a single
    // piece, hence the limit on count. As the mark contains the container's instance, the next
    // container offers the item again; as it contains itemId, blueprints of different items count
    // separately.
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
  // The id comes from the game and may name any goods, so both the kind and the pack's own flag
  // are checked.
  if (KindOf(item) != ItemKind::Pack || !pack.IsFree) Refuse(BackendError::kRefused, "The pack isn't free");
  if (pack.BuyOneTime && call.player.Owned(item.ItemId))
    Refuse(BackendError::kRefused, "The pack is owned already");
  CheckShownPrice(call, item);
  // A pack marked as free may still have a price in the catalogue, which is then paid.
  if (const auto price = FirstPrice(item)) call.player.Pay(price->code, price->amount);
  Grant(call, item);
  return true;
}

constexpr int kContainersADay = 2;  // one by default, and one for watching a video

// Opens a container, at most two in each period of kBlackMarketHours. The period starts with the
// first container taken in it, not at midnight.
Json BlackMarketAddNew(Call& call) {
  const CatalogItem& item = call.server.Item(call.arguments.Text("itemId"));
  if (!item.HasTag("BlackMarket") || !item.Consumption)
    Refuse(BackendError::kRefused, "Not a container of the black market");
  const bool replaces = call.arguments.Has("replaces") && call.arguments.Flag("replaces");  // after a video
  // Only a replacement may end a container that is still running.
  if (!replaces && OpenBlackMarket(call)) Refuse(BackendError::kRefused, "The old container still runs");
  const auto now = static_cast<std::int64_t>(call.server.Now());
  const auto dayBegan = call.player.Private(kBlackMarketDay);
  const bool isNewDay =  // even when the clock has been set back
      std::abs(static_cast<double>(now - dayBegan)) >= kBlackMarketHours * 3600;
  // A new period starts counting from 0. Within one, the first container raises the number to 1
  // and the second to 2, and a third is refused.
  const auto taken = isNewDay ? 0 : call.player.Private("blackMarketTaken");
  if (taken >= kContainersADay) Refuse(BackendError::kRefused, "No more containers today");
  if (isNewDay) call.player.SetPrivate(kBlackMarketDay, now);
  call.player.SetPrivate("blackMarketTaken", taken + 1);
  // The old container is closed before the new one is added, so that the two aren't open together.
  CloseBlackMarket(call);
  call.player.AddInstance(item, EndOfWait(call.server, item));
  // Only a replacement moves this time; the container given by default leaves it as it was.
  if (replaces) {
    call.player.Change<PlayerSettingsData::PlayerProgress>("Progress", [&](auto& progress) {
      progress.FreeBMRefreshTime = call.server.clock.Utc() + TimeSpan::FromHours(kBlackMarketHours);
    });
  }
  return true;
}

// An inventory item with an end time serves as the timer: as long as the player owns it, no more
// Credits are given.
Json AddFreeCurrency(Call& call) {
  const CatalogItem& mark = call.server.Item("free_currency");
  if (call.player.Owned(mark.ItemId)) Refuse(BackendError::kRefused, "The free Credits aren't due yet");
  // Computed once and used twice, so that the time in the player's record agrees with the end of
  // the item.
  const DateTime end = EndOfWait(call.server, mark);
  call.player.AddInstance(mark, end);
  call.player.Credit("CS", call.server.economy.rules.freeCredits);
  call.player.Change<PlayerSettingsData::PlayerProgress>(
      "Progress", [&](auto& progress) { progress.FreeCreditsTime = end; });
  return true;
}

}

void AddStoreScripts(Operations& scripts) {
  scripts["buyConsumablesPack"] = {BuyConsumablesPack};
  scripts["addItem"] = {AddItem};
  scripts["getFreePack"] = {GetFreePack};
  scripts["blackMarketAddNew"] = {BlackMarketAddNew};
  scripts["addFreeCurrency"] = {AddFreeCurrency};
}
