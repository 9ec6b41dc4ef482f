// The page that shows what a match has changed: experience and level, league and rating. Players can double
// the experience by watching a video.
#pragma once

#include "engine/base/event.h"
#include "game/framework/core/ui_controller.h"
#include "services/backend/records/item_settings.h"

class Button;
class Image;
class LeagueInfoUpdater;
class LocalizationTextUI;
class ScrollBar;
class Text;
struct MatchResultsInfo;

// Counts how often the experience was doubled within a day of server time. Stored in the settings.
struct DoubleExpData {
  static constexpr int MaxCount = 10'000'000;
  double timeFirstReward = 0;  // time of the first doubling, in seconds since 1970; 0: none yet

  int Count() const { return count; }
  void SetCount(int value);  // the day starts when the count becomes 1
  static double CurrentTime();
  void Save() const;
  static DoubleExpData Load();

 private:
  int count = 0;
};

class MatchResultsExperienceView : public UIView {
 public:
  Event<> OnBtnDoubleExpClickEvent;

  // The league. The texts and images in these two lists take its colour.
  std::vector<Ref<Text>> LeagueTextColors;
  std::vector<Ref<Image>> LeagueImageColors;
  Ref<LocalizationTextUI> LeagueName;
  // The rating won or lost. Only the parent of the text that is needed is shown.
  Ref<Text> LeaguePosRatingText, LeagueNegRatingText;
  Ref<Text> LeagueTotalRatingText;
  Ref<LeagueInfoUpdater> NewLeagueAnimator;  // has the triggers "Upgrade" and "Downgrade"
  Ref<SceneObject> LeagueBgVictory, LeagueBgDefeat;
  Ref<Image> ProgressImage;  // a ring that covers three quarters of a circle

  // Experience and level.
  Ref<Text> CurTotalProgressText, NeededTotalProgressText, CurLevelText, NextLevelText;
  Ref<Text> CurProgressText;  // the total from this match
  Ref<ScrollBar> progressBar;
  Ref<Button> BtnDoubleExp;
  Ref<LeagueInfoUpdater> NewLevelAnimator;  // has the trigger "Upgrade"

  // The parts of the total: the match, a booster and a video.
  Ref<Text> MatchBonusText, BoostBonusText;
  Ref<SceneObject> Boost, BoostInactive;
  // One of them is shown: video watched, video available, or neither.
  Ref<SceneObject> Advertising, AdvertisingInactive, AdvertisingDisabled;
  Ref<Text> AdvertisingBonusText;  // may be null

  void OnBtnDoubleExpClick() { OnBtnDoubleExpClickEvent.Raise(); }

  // Returns the player's current experience. Pass it as `oldEXP` in the next call.
  std::int64_t UpdateEXP(std::int64_t oldEXP, int oldLevel, float delay);
  // `shown` is false after a video, to animate the change.
  void UpdateBonuses(int exp, int boostExp, int adExp, bool shown);
  void UpdateLeagueView(int localRating);  // localRating: the change of the rating
  ::DoubleExpData& DoubleExpData();

 private:
  Routine UpdateProgressScrollValue(float value, float toValue, float delay);
  Routine PlayNewLevelAnimation();
  Routine ExpAnimation(int exp, int add, bool first);
  void TintLeague(const LeagueData& league);
  void UpdateLeagueProgress(const LeagueData& current, std::int64_t rating);
  void ShowRatingChange(int localRating);
  Routine LeagueLocalRatingAnimation(int localRating);
  Routine PlayNewLeagueAnimation(bool upgrade);

  // If level or league have changed, the old ones are displayed until the animation for the new ones has
  // played.
  bool leagueInfoUpdateNeeded = false, leagueInfoUpdated = false;
  bool expInfoUpdateNeeded = false, expInfoUpdated = false;
  bool animateExp = true, animateLeague = true;  // the numbers only count up the first time
  std::optional<::DoubleExpData> doubleExpData;
  RoutineHandle filling_, counting_, rating_;  // animations of the level's bar, the experience and the rating
};

class MatchResultsExperienceController : public UIController<MatchResultsExperienceView> {
 public:
  // Call this before the page is first shown.
  void UpdateView(std::shared_ptr<MatchResultsInfo> matchResults);
  void OnFadeOut() { Owner().SetActive(false); }  // called when the page has slid out

 protected:
  void _OnEnable() override;

 private:
  void OnLeagueUpdate();
  void OnExpUpdate();
  void OnBtnDoubleExpClick();
  void OnRewardedVideoFinished();
  void OnRewardedVideoIsNotReady();
  void GetDoubleExperience();

  std::shared_ptr<MatchResultsInfo> mri;
};
