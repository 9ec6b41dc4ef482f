/*
 * Shows received items in up to two popups, one after the other. OpenCrate hands the items to the
 * crate's popup, which passes them to ShowRewards when it closes; that opens the second popup,
 * where Reveal adds the tiles one by one. The items are set while a popup is being filled, because
 * Reveal starts as soon as the popup is enabled.
 */
#include "game/menu/parts/your_reward.h"

#include "engine/scene/template.h"
#include "engine/ui/scroll_view.h"
#include "game/widgets/opening_crate.h"

namespace {

constexpr float kBetween = 0.5f;  // seconds between two tiles
constexpr int kVisible = 4;       // number of tiles visible at once

// Adds up identical items, so that they share a tile.
std::vector<CrateOptionItem> AddedUp(const std::vector<CrateOptionItem>& items) {
  std::vector<CrateOptionItem> sums;
  for (const CrateOptionItem& item : items) {
    const auto same = std::find_if(sums.begin(), sums.end(), [&](const CrateOptionItem& one) {
      return one.ItemType == item.ItemType && one.ItemID == item.ItemID && one.SkinID == item.SkinID;
    });
    if (same == sums.end()) {
      sums.push_back(item);
    } else {
      same->ItemCount += item.ItemCount;
    }
  }
  return sums;
}

int BestRarity(const std::vector<CrateOptionItem>& items) {
  int best = 0;
  for (const CrateOptionItem& item : items) {
    // Items that the catalogue doesn't have are skipped; if none is found, the result is 0.
    if (const auto data = Describe(item)) best = std::max(best, data->Rarity);
  }
  return best;
}

}

void ShowRewards(std::vector<CrateOptionItem> items) {
  if (items.empty()) return;
  ShowPopup<PopupYourRewardView>([&](auto& popup) { popup.DropedItems = std::move(items); });
}

void PopupYourRewardView::WhenEnabled() {
  HidingPopupView::WhenEnabled();
  StartRoutine(Reveal());
}

Routine PopupYourRewardView::Reveal() {
  std::vector<std::shared_ptr<ShopItemsData>> rewards;
  for (const CrateOptionItem& item : AddedUp(DropedItems)) {
    // Unknown items get no tile, so the count below is taken from this list and not from
    // DropedItems.
    if (auto data = Describe(item)) rewards.push_back(std::move(data));
  }
  // Two rewards give a view two tiles wide; six give one of four tiles, which then scrolls.
  const int count = static_cast<int>(rewards.size());
  // Fit the view to the tiles, so that they are centred.
  tiles->place.size.x = tilePitch * static_cast<float>(std::min(count, kVisible));
  for (int i = 0; i < count; ++i) {
    co_await RealSeconds(kBetween);
    Instantiate(*tile, tiles->content.Get(),
                [&](SceneObject& made) { made.Get<RewardItemData>()->OnFillItem(*rewards[i]); });
    // The first four tiles fit, so scrolling starts with the fifth, at i = 4.
    if (i < kVisible) continue;
    co_await NextFrame();  // wait until the tile has been laid out
    tiles->SetHorizontalPosition(1);
  }
}

void PopupYourRewardView::Close() {
  if (!Owner().Active()) return;
  ActivateDefaultTitle();
  // The next opening adds its tiles to the same content, so it must start empty.
  for (SceneObject* one : tiles->content->Children()) Destroy(one);
  HidingPopupView::Close();
}

void PopupYourRewardView::ShowTitle(bool isTournamentSkin) {
  defaultTitle->SetActive(!isTournamentSkin);
  tournamentSkinTitle->SetActive(isTournamentSkin);
}

// --- the crate ---

void OpenCrate(const CrateInitSettings& crate, std::vector<CrateOptionItem> items) {
  if (items.empty()) return;
  const auto fill = [&](PopupCrateView& popup) {
    popup.crate->picture = crate.PreviewIcon;
    popup.crate->rarity = BestRarity(items);
    // Copied rather than moved, because the items are still needed below if the popup can't be
    // shown.
    popup.DropedItems = items;
  };
  if (!ShowPopup<PopupCrateView>(fill)) ShowRewards(std::move(items));
}

void PopupCrateView::Close() {
  if (!Owner().Active()) return;
  HidingPopupView::Close();
  // Empties the list while handing it over, so that the popup doesn't hold on to rewards that have
  // been passed on.
  ShowRewards(std::exchange(DropedItems, {}));
}
