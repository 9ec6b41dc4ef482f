/*
 * Turns the prize bundles of a tournament into records and draws them as tiles. PrizesOf looks up
 * the container that matches each bundle's title and copies its texts, items and picture together
 * with the range of places. A tile keeps its record, so a change of language can fill it again
 * without asking for the data. A separate widget shows how many of the champions' skins the player
 * owns.
 */
#include "game/menu/tournament/tournament_rewards.h"

#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "game/account/catalogue/pictures.h"
#include "game/account/own.h"
#include "game/account/playfab_manager.h"
#include "game/framework/texts/localization.h"
#include "game/framework/texts/localization_text.h"

namespace {

// Puts the number in brackets, as in "Chest of Golds (300)". After a colon, it would look like 300 chests.
std::string Describe(const CatalogItem& item) {
  const std::string name = Localization::GetValue(item.DisplayName, {});
  const auto pack = ReadJson<ConsumableInitSettings>(item.CustomData, item.ItemId);
  // Brackets appear from two pieces up; a single piece, or an item without readable pack data,
  // shows its plain name.
  return pack && pack->packItemCount > 1 ? Format("{0} ({1})", name, pack->packItemCount) : name;
}

// Leaves out items that aren't in the catalogue.
std::string DescribeItems(const std::vector<std::string>& items) {
  std::string text = Localization::GetValue("this_set_includes", {}) + "\n";
  for (const std::string& id : items) {
    if (const auto* item = Own::Store().GetItemFromCatalog(id)) text += Describe(*item) + "\n";
  }
  return text;
}

TournamentRewardData RewardOf(const GameOn::PrizeBundle& bundle, const ContainerInitSettings& container) {
  TournamentRewardData data;
  data.itemID = container.ItemId;
  data.itemName = container.DisplayName;
  data.itemDesc = container.Description;
  data.rankFrom = bundle.rankFrom;
  data.rankTo = bundle.rankTo;
  data.takeDescFromItems = container.takeDescFromItems;
  data.Items = *container.Items;
  data.itemSprite = PictureOf(container.PreviewIcon);
  return data;
}

}

// --- the record ---

std::string TournamentRewardData::Ranks() const {
  // A single place is written as a range too: from 1 to 1 gives "1-1", from 4 to 10 gives "4-10".
  return Format("{0}-{1}", rankFrom, rankTo);
}

std::shared_ptr<ContainerInitSettings> PrizeContainer(const std::string& title) {
  std::vector<std::shared_ptr<ContainerInitSettings>> containers;
  PlayFabManager::Instance()->TryGetItemInitSettings("GameOnContainers", containers);
  // The bundle's title is matched against the container's ItemId, not its display name. The result
  // shares ownership, so it outlives the local list; it is null if nothing matches.
  const auto found = std::ranges::find_if(containers, [&](const auto& one) { return one->ItemId == title; });
  return found == containers.end() ? nullptr : *found;
}

std::vector<TournamentRewardData> PrizesOf(const GameOnManager::MaybeTournament& tournament) {
  std::vector<TournamentRewardData> prizes;
  if (!tournament) return prizes;
  for (const auto& bundle : tournament->prizeBundles) {
    // Bundles without a container are left out and the others keep their order. The rewards popup
    // relies on that order when it hands out medal colours.
    if (const auto container = PrizeContainer(bundle.title)) prizes.push_back(RewardOf(bundle, *container));
  }
  return prizes;
}

// --- the tile ---

void TournamentRewardItemController::_OnEnable() {
  Localization::Instance()->OnChangeLanguageEvent.Hear(this,
                                                       &TournamentRewardItemController::RelocalizeItems);
}

void TournamentRewardItemController::RelocalizeItems() {
  // Passes the view's own record, so inside FillItem `data` and `view.Data` are the same object.
  // Don't clear or move from view.Data there before the texts are filled in.
  FillItem(View().Data);
}

void TournamentRewardItemController::FillItem(const TournamentRewardData& data) {
  TournamentRewardItemView& view = View();
  view.Data = data;
  view._title->text = Localization::GetValue(data.itemName, {});
  view._description->text =
      data.takeDescFromItems ? DescribeItems(data.Items) : Localization::GetValue(data.itemDesc, {});
  view._rank->text = data.Ranks();
  // Without a picture, the tile keeps the one it has.
  if (data.itemSprite) view._image->sprite = data.itemSprite;
}

// --- the champions' skins ---

void TournamentRewardSkinItemView::WhenEnabled() {
  const auto& store = Own::Store();
  const auto* collection = store.GetItemFromCatalog(PlayFabManager::PackTournamentRewardsSkinsId);
  // All three are checked in this order because each is needed to reach the next. If one fails,
  // the widgets stay as they are.
  if (!collection || !collection->Container || collection->Container->items->empty()) return;
  const std::vector<std::string>& skins = *collection->Container->items;
  const auto isOwned = [&store](const std::string& id) { return store.HasItemInInventoty(id); };
  itemName->Get<LocalizationTextUI>()->SetLocalizationKey(collection->DisplayName);
  const auto rule =
      ReadJson<PackTournamentRewardsPrizesSkinsInitSettings>(collection->CustomData, collection->ItemId);
  // The number of wins comes from the item's custom data. If that can't be read, the line is
  // hidden instead of showing a wrong number.
  winsForSkin->Owner().SetActive(rule.has_value());
  if (rule) winsForSkin->SetParameters(rule->Wins);
  maxSkins->text = ToText(skins.size());
  // Counts skins in the inventory, so owning 2 of 5 shows 2 here and 5 in maxSkins.
  openSkins->text = ToText(std::ranges::count_if(skins, isOwned));
}
