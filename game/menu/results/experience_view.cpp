// Animations and numbers of the experience page.
#include "engine/base/text.h"
#include "engine/time/time.h"
#include "engine/ui/button.h"
#include "engine/ui/scroll_bar.h"
#include "engine/ui/widget_animator.h"
#include "game/account/leagues.h"
#include "game/account/levels.h"
#include "game/account/own.h"
#include "game/account/playfab_manager.h"
#include "game/framework/core/color_helper.h"
#include "game/framework/texts/localization_text.h"
#include "game/menu/results/experience_page.h"
#include "game/widgets/league_info_updater.h"
#include "game/widgets/write_text.h"

namespace {

constexpr float kBarSpeed = 0.3f;  // share of the bar per second
// Seconds until the numbers start to count up; by then, the page has appeared.
constexpr float kCountingDelay = 1.2f;
constexpr float kDoubledDelay = 0.8f;  // seconds until they count up after a video
constexpr float kNewLevelDelay = 3, kNewLeagueDelay = 2;
constexpr float kRatingStep = 0.1f;  // seconds per point

// Large numbers count up in large steps, so that they don't take too long.
struct Step {
  int size;
  float seconds;
};
Step NextStep(int at, int from, int to) {
  // The first step that fits wins. From 0 to 250, the numbers are 0, 100 and 200, then 210 to 250
  // in tens, because another 100 would pass the end.
  for (const Step& step : {Step{100, 0.01f}, Step{10, 0.05f}}) {
    if (to - from > step.size && at <= to - step.size) return step;
  }
  return {1, 0.1f};
}

// Writes both ends of the range. Equal ends are written once, and nothing is written if from is
// above to. The texts are passed by value because the routine continues after its caller has
// returned, when a reference could dangle.
Routine CountUp(int from, int to, std::vector<Ref<Text>> texts) {
  for (int at = from; at <= to;) {
    for (const auto& text : texts) WriteText(text, at);
    const Step step = NextStep(at, from, to);
    co_await Seconds(step.seconds);
    at += step.size;
  }
}

}

// --- experience ---

std::int64_t MatchResultsExperienceView::UpdateEXP(std::int64_t oldEXP, int oldLevel, float delay) {
  const auto profile = Own::Profile();
  if (!profile) return 0;
  const auto& progress = profile->Progress;
  // expInfoUpdated stays set, so a change of level is presented once. While expInfoUpdateNeeded is
  // set, the code below uses the old level.
  if (oldLevel != progress.CurrentLevel && !expInfoUpdated) expInfoUpdateNeeded = expInfoUpdated = true;
  const int level = expInfoUpdateNeeded ? oldLevel : progress.CurrentLevel;
  const int next = NextLevel(level);
  WriteText(CurLevelText, Format("{0:D2}", level));
  WriteText(NextLevelText, Format("{0:D2}", next));
  WriteText(CurTotalProgressText, progress.Experience);

  std::vector<std::int64_t> needed;
  // needed[0] belongs to level and needed[1] to the next one. Without these scores, the bar stays
  // as it is, but a new level is still animated.
  if (PlayFabManager::Instance()->TryGetScoresToLevelUp({level, next}, needed)) {
    WriteText(NeededTotalProgressText, needed[1]);
    // Shows the old level as complete first.
    if (expInfoUpdateNeeded) WriteText(CurTotalProgressText, needed[1]);
    const float reached = ShareOfWay(progress.Experience, needed[0], needed[1]);
    StopRoutine(filling_);
    filling_ = StartRoutine(UpdateProgressScrollValue(ShareOfWay(oldEXP, needed[0], needed[1]),
                                                      expInfoUpdateNeeded ? 1 : reached, delay));
  }
  if (expInfoUpdateNeeded) StartRoutine(PlayNewLevelAnimation());
  return progress.Experience;
}

// Clamping makes the bar stop exactly at toValue. From 0.4 to 0.7, it takes about a second. A
// value at or above toValue is shown at once and doesn't move.
Routine MatchResultsExperienceView::UpdateProgressScrollValue(float value, float toValue, float delay) {
  progressBar->SetSize(value);
  if (value >= toValue) co_return;
  co_await Seconds(delay);
  while (value < toValue) {
    value = std::min(value + Time::FrameTime() * kBarSpeed, toValue);
    progressBar->SetSize(value);
    co_await NextFrame();
  }
}

// The animation raises OnUpdateEvent, which displays the values of the new level.
Routine MatchResultsExperienceView::PlayNewLevelAnimation() {
  // Cleared before the wait, so that UpdateEXP() can already show the new level if it is called in
  // the meantime.
  expInfoUpdateNeeded = false;
  co_await Seconds(kNewLevelDelay);
  NewLevelAnimator->Get<WidgetAnimator>()->SetTrigger("Upgrade");
}

DoubleExpData& MatchResultsExperienceView::DoubleExpData() {
  if (!doubleExpData) doubleExpData = DoubleExpData::Load();
  return *doubleExpData;
}

void MatchResultsExperienceView::UpdateBonuses(int exp, int boostExp, int adExp, bool shown) {
  const int all = exp + boostExp + adExp;
  const bool mayDouble = exp > 1 && DoubleExpData().Count() < DoubleExpData::MaxCount;
  // An old count that is still running would overwrite the numbers written below.
  StopRoutine(counting_);
  WriteText(MatchBonusText, exp);
  WriteText(CurProgressText, all);
  // Must come before animateExp is cleared, since its value decides whether the match's own
  // experience is counted from 0 or just the bonus is added.
  if (animateExp || !shown) counting_ = StartRoutine(ExpAnimation(exp, all, animateExp));
  animateExp = false;
  Show(Boost, boostExp > 0);
  Show(BoostInactive, boostExp < 1);
  WriteText(BoostBonusText, boostExp);
  // At most one of these three is shown. If adExp is positive but exp is 1 or less, none is.
  Show(Advertising, adExp > 0 && exp > 1);
  Show(AdvertisingInactive, adExp < 1 && mayDouble);
  Show(AdvertisingDisabled, adExp < 1 && !mayDouble);
  WriteText(AdvertisingBonusText, adExp);
}

// add is the final sum, not the difference. With 120 for the match and a boost of 30, it is 150:
// first, both texts count to 120, then the sum goes on to 150. If first is false, the sum starts
// at 120.
Routine MatchResultsExperienceView::ExpAnimation(int exp, int add, bool first) {
  const std::vector<Ref<Text>> both{MatchBonusText, CurProgressText}, sum{CurProgressText};
  WriteText(CurProgressText, first ? 0 : exp);
  if (first) {
    WriteText(MatchBonusText, 0);
    co_await Seconds(kCountingDelay);
    co_await CountUp(0, exp, both);
  } else {
    co_await Seconds(kDoubledDelay);
  }
  co_await CountUp(exp, add, sum);
}

// --- the league ---

void MatchResultsExperienceView::UpdateLeagueView(int localRating) {
  const auto& backend = *PlayFabManager::Instance();
  if (!Own::Profile()) return;
  // This rating already includes the match. With 1020 now and a change of 30, the old league is
  // the one for 990.
  const int rating = backend.GetStatistics("Rating");
  const auto oldLeague = backend.TryGetLeague(rating - localRating), newLeague = backend.TryGetLeague(rating);
  if (!oldLeague || !newLeague) return;
  if (oldLeague->Name != newLeague->Name && !leagueInfoUpdated)
    leagueInfoUpdateNeeded = leagueInfoUpdated = true;

  const LeagueData& league = leagueInfoUpdateNeeded ? *oldLeague : *newLeague;
  WriteText(LeagueTotalRatingText, rating);
  LeagueName->SetLocalizationKey("title_league_" + ToLower(newLeague->Name) + "_xxx");
  TintLeague(league);
  // Until the change of league is presented, the old rating is measured against the old league, as
  // the new one belongs to another league.
  UpdateLeagueProgress(league, leagueInfoUpdateNeeded ? rating - localRating : rating);
  ShowRatingChange(localRating);
  if (leagueInfoUpdateNeeded) {
    if (localRating >= 0) RememberLeague(newLeague->Name);
    StartRoutine(PlayNewLeagueAnimation(localRating >= 0));
  }
}

// Changes colours, but not opacities.
void MatchResultsExperienceView::TintLeague(const LeagueData& league) {
  const Color color = kv_ColorHelper::HexToColor(league.Color);
  for (const auto& text : LeagueTextColors) {
    text->color = color.WithAlpha(text->color.a);
    text->shadow = color.WithAlpha(text->shadow.a);
  }
  for (const auto& image : LeagueImageColors) image->tint = color.WithAlpha(image->tint.a);
}

void MatchResultsExperienceView::UpdateLeagueProgress(const LeagueData& current, std::int64_t rating) {
  ProgressImage->fill = kWholeRing * ShareOfLeague(current, rating);
}

void MatchResultsExperienceView::ShowRatingChange(int localRating) {
  const bool isLoss = localRating < 0;
  const auto& text = isLoss ? LeagueNegRatingText : LeaguePosRatingText;
  Show(LeagueBgVictory, !isLoss);
  Show(LeagueBgDefeat, isLoss);
  LeaguePosRatingText->Owner().Parent()->SetActive(!isLoss);
  LeagueNegRatingText->Owner().Parent()->SetActive(isLoss);
  StopRoutine(rating_);
  // The exchange comes first in the condition, so the flag is cleared even if the rating didn't
  // change. Later calls write the number directly, without its sign.
  if (std::exchange(animateLeague, false) && localRating != 0) {
    rating_ = StartRoutine(LeagueLocalRatingAnimation(localRating));
  } else {
    WriteText(text, std::abs(localRating));
  }
}

Routine MatchResultsExperienceView::LeagueLocalRatingAnimation(int localRating) {
  const Ref<Text> text = localRating < 0 ? LeagueNegRatingText : LeaguePosRatingText;
  WriteText(text, 0);
  co_await Seconds(kCountingDelay);
  // Includes 0 and the final number: a change of 25 takes 26 steps, or 2.6 seconds.
  for (int shown = 0; shown <= std::abs(localRating); ++shown) {
    WriteText(text, shown);
    co_await Seconds(kRatingStep);
  }
}

// The animation raises OnUpdateEvent, which displays the values of the new league.
Routine MatchResultsExperienceView::PlayNewLeagueAnimation(bool upgrade) {
  leagueInfoUpdateNeeded = false;
  co_await Seconds(kNewLeagueDelay);
  NewLeagueAnimator->Get<WidgetAnimator>()->SetTrigger(upgrade ? "Upgrade" : "Downgrade");
}
