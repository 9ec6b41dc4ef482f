/*
 * Shows how far the player's rating has come through the leagues, and the details of one selected
 * league. Enabling the page loads the list, updates the button of each league, selects the
 * player's own league and shows its details at once. Later selections go through DoLeagueUpdate,
 * which changes `currentItemID` and starts an animation; the details follow when the updater
 * raises its event. All of this relies on `currentItemID` being an index into `LeaguesData`.
 */
#include "game/menu/social/leagues.h"

#include "engine/base/text.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "engine/ui/widget_animator.h"
#include "game/account/catalogue/find_item.h"
#include "game/account/leagues.h"
#include "game/framework/core/color_helper.h"
#include "game/framework/texts/localization.h"
#include "game/framework/texts/localization_text.h"
#include "game/menu/hub/main_scene_connection.h"
#include "game/menu/shell/menu_hud_switcher.h"
#include "game/widgets/item_widgets.h"
#include "game/widgets/league_info_updater.h"
#include "game/widgets/navigation.h"

namespace {

constexpr float kNotReached = 0.35f;  // opacity

// A league named "Gold" gets the key "title_league_gold".
std::string TitleKey(const LeagueData& league) {
  return "title_league_" + ToLower(league.Name);
}

}

// A league that isn't reached yet gets a faded icon, while its bar keeps the full colour.
void LeagueItem::UpdateView(const LeagueData& league, bool isReached, float share) {
  const Color color = kv_ColorHelper::HexToColor(league.Color);
  icon->tint = isReached ? color : color.WithAlpha(kNotReached);
  progress->tint = color;
  progress->fill = share;
  title->SetLocalizationKey(TitleKey(league));
}

void LeaguesController::_OnEnable() {
  LeaguesView& view = View();
  view.OnBtnBattleClickEvent.Hear(this, &LeaguesController::OnBattleBtn);
  view.OnBtnNextClickEvent.Hear(this, &LeaguesController::OnNextBtn);
  view.OnBtnPreviosClickEvent.Hear(this, &LeaguesController::OnPreviosBtn);
  view.LeagueInfoUpdater->OnUpdateEvent.Hear(this, &LeaguesController::OnLeagueUpdate);
  view.ranking->SetActive(false);

  const std::int64_t rating = PlayFabManager::Instance()->GetStatistics("Rating");
  view.CurrentRating->text = ToText(rating);
  LeaguesData = AllLeagues();
  const auto own = PlayFabManager::Instance()->TryGetLeague(-1);
  for (const auto& item : view.leagueItems) {
    // There may be more buttons than leagues; the surplus ones are left as they are.
    if (item->ItemID >= std::ssize(LeaguesData)) continue;
    const LeagueData& league = LeaguesData[item->ItemID];
    const bool isLast = item->ItemID + 1 == std::ssize(LeaguesData);
    // The last league has no next one to progress towards, so its bar stays empty.
    item->UpdateView(league, rating >= league.InitialRating, isLast ? 0 : ShareOfLeague(league, rating));
    if (own && own->Name == league.Name) currentItemID = item->ItemID;
  }
  // Called directly, so the first details appear without the animation.
  OnLeagueUpdate();
}

void LeaguesController::DoLeagueUpdate(int itemID) {
  // With five leagues, -1 becomes 0 and 5 becomes 4. The inner maximum is for an empty list, where
  // the upper bound would otherwise be -1, below the lower one, which std::clamp doesn't allow.
  const int index = std::clamp(itemID, 0, std::max(0, static_cast<int>(LeaguesData.size()) - 1));
  if (index == currentItemID) return;
  // Must come before the assignment below, because the direction depends on the previous
  // selection.
  View().LeagueInfoUpdater->Get<WidgetAnimator>()->SetTrigger(index > currentItemID ? "Left" : "Right");
  // Changed before the details are, so another press during the animation already counts from the
  // new league, and OnLeagueUpdate shows the latest selection.
  currentItemID = index;
  ShowArrows();
}

void LeaguesController::ShowArrows() {
  View().NextButton->SetEnabled(currentItemID + 1 < std::ssize(LeaguesData));
  View().PreviousButton->SetEnabled(currentItemID > 0);
  for (const auto& item : View().leagueItems) item->chosen->SetActive(item->ItemID == currentItemID);
}

void LeaguesController::OnLeagueUpdate() {
  // With an empty list even index 0 is out of range, and the details stay untouched.
  if (currentItemID >= std::ssize(LeaguesData)) return;
  LeaguesView& view = View();
  const LeagueData& league = LeaguesData[currentItemID];
  const Color color = kv_ColorHelper::HexToColor(league.Color);
  view.CurrentLeagueName->SetLocalizationKey(TitleKey(league));
  view.CurrentLeagueName->Get<Text>()->color = view.CurrentLeagueIcon->tint = color;
  view.CurrentMin->text = ToText(league.InitialRating);
  const bool isLast = currentItemID + 1 == std::ssize(LeaguesData);
  // A league ends one point before the next begins: if that starts at 1000, this shows 999. The
  // number takes the place of a key here.
  view.CurrentMax->SetLocalizationKey(isLast ? "title_infinity"
                                             : ToText(LeaguesData[currentItemID + 1].InitialRating - 1));
  view.MatchBonusAvailable->SetActive(league.MatchBonus > 0);
  view.MatchBonusUnavailable->SetActive(league.MatchBonus < 1);
  view.MatchBonusValue->text = "+" + ToText(league.MatchBonus);
  ShowReward(league);
  ShowArrows();
}

void LeaguesController::ShowReward(const LeagueData& league) {
  View().WelcomeReward->SetActive(!league.WelcomeReward.empty());
  const auto crate = FindItem<CrateInitSettings>(league.WelcomeReward);
  if (!crate) return;
  View().WelcomeRewardText->text = ToUpper(Localization::GetValue(crate->DisplayName, crate->DisplayName));
  View().WelcomeRewardImage->UpdateView(crate->PreviewIcon, false);
}

// If the ranking is open on top of this page, only closes that.
void LeaguesController::OnBackBtn() {
  if (!View().ranking->ActiveSelf()) return MenuPageController::OnBackBtn();
  View().ranking->SetActive(false);
  Get<MenuHUDSwitcher>()->Switch();
}

void LeaguesController::OnBattleBtn() {
  Owner().Root().Get<MainSceneConnection>()->BattleNow();
}
