/*
 * Shows the experience and rating from a match, and doubles the experience when a video has been
 * watched. UpdateView only stores the results; _OnEnable displays them. The animators for league
 * and level then call back, so that the view is updated again with the new values. A finished
 * video is first counted and saved, then GetDoubleExperience changes the profile, sends it to the
 * service and redraws the page.
 */
#include "game/menu/results/experience_page.h"

#include "engine/storage/settings.h"
#include "engine/ui/button.h"
#include "game/account/analytics/analytics_manager.h"
#include "game/account/just_unlocked.h"
#include "game/account/levels.h"
#include "game/account/own.h"
#include "game/account/playfab_manager.h"
#include "game/framework/platform/ads_manager.h"
#include "game/match/match_results_info.h"
#include "game/widgets/league_info_updater.h"
#include "game/widgets/rewarded_video.h"
#include "game/widgets/write_text.h"

namespace {

constexpr const char* kStoredAs = "DoubleExpData";
constexpr double kDay = 86400;       // seconds
constexpr float kFirstDelay = 1.2f;  // seconds until the level's bar moves
constexpr float kNewLevelDelay = 3;  // seconds until it moves after the animation for a new level

struct StoredDoublings {
  double timeFirstReward = 0;
  int Count = 0;
  FIELDS(StoredDoublings, timeFirstReward, Count)
};

}

// --- counting the doublings ---

double DoubleExpData::CurrentTime() {
  return Own::Store().UtcNow().UnixSeconds();
}

void DoubleExpData::SetCount(int value) {
  count = value;
  // A start time that is already set is kept, so loading a count of 1 doesn't begin a new day.
  if (count == 1 && timeFirstReward == 0) timeFirstReward = CurrentTime();
}

void DoubleExpData::Save() const {
  Settings::SetText(kStoredAs, JsonText(StoredDoublings{timeFirstReward, count}));
}

// Missing or unreadable text gives an empty count, and so does a stored day that is over: after
// 90000 seconds, 90000 / 86400 is about 1.04, which is more than 1.
DoubleExpData DoubleExpData::Load() {
  DoubleExpData data;
  const std::string text = Settings::GetText(kStoredAs);
  const auto stored = text.empty() ? std::nullopt : ReadJson<StoredDoublings>(text, kStoredAs);
  if (!stored) return data;
  // Must be set before SetCount, which would otherwise take a stored count of 1 for a new first
  // doubling.
  data.timeFirstReward = stored->timeFirstReward;
  data.SetCount(stored->Count);
  // A time in the future comes from a clock that was wrong.
  return std::abs(CurrentTime() - data.timeFirstReward) / kDay > 1 ? DoubleExpData() : data;
}

// --- the page ---

void MatchResultsExperienceController::UpdateView(std::shared_ptr<MatchResultsInfo> matchResults) {
  mri = std::move(matchResults);
}

void MatchResultsExperienceController::_OnEnable() {
  auto& view = View();
  view.OnBtnDoubleExpClickEvent.Hear(this, &MatchResultsExperienceController::OnBtnDoubleExpClick);
  view.NewLeagueAnimator->OnUpdateEvent.Hear(this, &MatchResultsExperienceController::OnLeagueUpdate);
  view.NewLevelAnimator->OnUpdateEvent.Hear(this, &MatchResultsExperienceController::OnExpUpdate);
  auto& videos = *AdsManager::Instance();
  videos.OnRewardedVideoFinishedEvent.Hear(this, &MatchResultsExperienceController::OnRewardedVideoFinished);
  videos.OnRewardedVideoIsNotReady.Hear(this, &MatchResultsExperienceController::OnRewardedVideoIsNotReady);
  if (!mri) return;
  view.UpdateLeagueView(mri->Rating);
  // The returned experience is kept as the starting point for the next update of the bar.
  mri->OldEXP = view.UpdateEXP(mri->OldEXP, mri->OldLevel, kFirstDelay);
  view.UpdateBonuses(mri->EXP, mri->BoostEXP, mri->AdEXP, true);
}

void MatchResultsExperienceController::OnLeagueUpdate() {
  if (mri) View().UpdateLeagueView(mri->Rating);
}
void MatchResultsExperienceController::OnExpUpdate() {
  // After the animation for a new level, the bar fills from 0 instead of from the old experience.
  if (mri) mri->OldEXP = View().UpdateEXP(0, mri->OldLevel, kNewLevelDelay);
}

// --- the video ---

void MatchResultsExperienceController::OnBtnDoubleExpClick() {
  if (View().DoubleExpData().Count() != DoubleExpData::MaxCount) AdsManager::Instance()->ShowRewardedVideo();
}

void MatchResultsExperienceController::OnRewardedVideoFinished() {
  auto& doublings = View().DoubleExpData();
  doublings.SetCount(doublings.Count() + 1);
  doublings.Save();
  GetDoubleExperience();
}

void MatchResultsExperienceController::OnRewardedVideoIsNotReady() {
  TellNoVideo();
}

void MatchResultsExperienceController::GetDoubleExperience() {
  auto& backend = *PlayFabManager::Instance();
  const auto profile = backend.PlayerSettings();
  if (!profile || !mri) return;
  auto& progress = profile->Progress;
  // Remembers the experience before the bonus, so that the bar moves from there.
  mri->OldEXP = progress.Experience;
  // The bonus equals the match and booster parts together. With EXP 100, BoostEXP 50 and AdEXP 0,
  // AdEXP becomes 150 and the player's experience grows by 150.
  mri->AdEXP += mri->EXP + mri->BoostEXP;
  progress.Experience += mri->AdEXP;
  AnalyticsManager::Instance()->TrackAdWatch("Exp Doubling");
  // Needs the increased experience, and must run before the next two steps: MarkJustUnlocked takes
  // the new level, and the saved progress has to contain it.
  RaiseLevel(progress);
  MarkJustUnlocked(*profile, mri->OldLevel, progress.CurrentLevel);
  backend.SetUserData("Progress", JsonText(progress), true);

  auto& view = View();
  mri->OldEXP = view.UpdateEXP(mri->OldEXP, mri->OldLevel, kFirstDelay);
  view.UpdateBonuses(mri->EXP, mri->BoostEXP, mri->AdEXP, false);
  // With the button hidden, the same match can't be doubled again from here.
  view.BtnDoubleExp->Owner().SetActive(false);
}
