/*
 * Welcomes the player to the league that NewLeague() returns and grants its crate when the popup
 * closes. Enabling marks the league as opened and draws it; closing rolls the crate and sends the
 * items to the wallet. Success reloads the player's data, then queues the crate's opening and a
 * popup for a further new league; failure takes the mark back. The queue's Reward turn is reserved
 * while the answer is awaited.
 */
#include "game/menu/welcome/new_league.h"

#include "engine/base/text.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "game/account/catalogue/find_item.h"
#include "game/account/goods.h"
#include "game/account/leagues.h"
#include "game/account/own.h"
#include "game/account/wallet.h"
#include "game/framework/core/color_helper.h"
#include "game/framework/texts/localization_text.h"
#include "game/menu/hub/popup_queue.h"
#include "game/menu/parts/your_reward.h"
#include "game/menu/paying/crate_roll.h"
#include "game/widgets/item_widgets.h"

namespace {

// Only changes the loaded profile. The backend stores this itself when it grants the crate.
void Mark(const std::string& league, bool wasOpened) {
  if (const auto profile = Own::Profile()) profile->Progress.LeagueWasOpened.Set(league, wasOpened);
}

void ShowWhatCame(const std::shared_ptr<const CrateInitSettings>& crate,
                  const std::vector<CrateOptionItem>& items) {
  Log::Write("OnAddItemCrateSuccess");
  // Holds its own crate and items, as the popup has already let go of them. The flag is ignored:
  // the crate is shown however the reload ends.
  const auto show = [crate, items](bool) {
    PopupQueue::Add(PopupQueue::Turn::Reward, [crate, items] { OpenCrate(*crate, items); });
    if (NewLeague()) PopupQueue::Add(PopupQueue::Turn::League, [] { ShowPopup<PopupNewLeagueView>(); });
  };
  Own::Store().GetCombinedInfo(show);
}

// Makes the next menu offer the crate again.
void OfferAgain(const std::string& league) {
  Log::Write("OnAddItemCrateFail");
  Mark(league, false);
  PopupQueue::Drop(PopupQueue::Turn::Reward);
}

}

void PopupNewLeagueView::WhenEnabled() {
  HidingPopupView::WhenEnabled();
  // Clears what an earlier showing left, so that leaving early below can't grant an old crate.
  crate = nullptr;
  const auto league = NewLeague();
  if (!league) return Owner().SetActive(false);
  leagueName = league->Name;
  // Set before the crate is granted; OfferAgain() reverts it if the request fails.
  Mark(leagueName, true);
  ShowLeague(*league);
}

void PopupNewLeagueView::ShowLeague(const LeagueData& league) {
  const int rating = PlayFabManager::Instance()->GetStatistics("Rating");
  const Color color = kv_ColorHelper::HexToColor(league.Color);
  // Each image keeps its own transparency and takes only the league's hue.
  for (const auto& image : coloredImages) image->tint = color.WithAlpha(image->tint.a);
  progressImage->tint = bigTitle->Get<Text>()->color = color;
  progressImage->fill = kWholeRing * ShareOfLeague(league, rating);
  bigTitle->SetLocalizationKey("title_league_" + ToLower(league.Name));
  ratingText->text = ToText(rating);
  // If no crate is found, the preview isn't updated and closing grants nothing.
  crate = FindItem<CrateInitSettings>(league.WelcomeReward);
  if (crate) WelcomeRewardImage->UpdateView(crate->PreviewIcon, false);
}

void PopupNewLeagueView::Close() {
  if (!Owner().Active()) return;
  AddCrateItems();
  HidingPopupView::Close();
}

void PopupNewLeagueView::AddCrateItems() {
  // Emptying the member means that a second close can't grant the crate twice.
  const auto opened = std::exchange(crate, nullptr);
  if (!opened) return;
  // Rolled once, so that the items sent to the wallet are the same ones shown afterwards.
  const auto items = RollCrate(*opened);
  const auto success = [opened, items] { ShowWhatCame(opened, items); };
  const auto fail = [league = leagueName] { OfferAgain(league); };
  PopupQueue::Expect(PopupQueue::Turn::Reward);
  Own::Wallet().AddLeagueCrateItems(opened->ItemID, items, success, Refused(fail, "reward_fail"));
}
