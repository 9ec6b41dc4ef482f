// Trials, upgrades and building with Golds. These are paid for and stored in one request; the game only loads
// the result. Requests for something that the player already has are free.
#include "services/backend/grants.h"

namespace {

// Prices that weapons and armour have in common, read by name.
int CustomPrice(const CatalogItem& item, const char* name) {
  const Json data = Json::parse(item.CustomData, nullptr, false);
  const auto price = data.is_object() ? data.find(name) : data.end();
  return price != data.end() && price->is_number_integer() ? price->get<int>() : 0;
}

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

}

void AddUpgradeScripts(Operations& scripts) {
  scripts["getTrial"] = {GetTrial};
  scripts["upgradeItem"] = {UpgradeItem};
  scripts["accelerateItemNow"] = {AccelerateItemNow};
}
