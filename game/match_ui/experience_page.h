// What the match has brought: experience and level, league and rating. A video doubles the experience.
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

// How often the experience was doubled within a day of the service's time; stored in the settings.
struct DoubleExpData {
  static constexpr int MaxCount = 10'000'000;
  double timeFirstReward = 0;  // seconds since 1970; 0: none yet

  int Count() const { return count; }
  void SetCount(int value);  // the first one starts the day
  static double CurrentTime();
  void Save() const;
  static DoubleExpData Load();

 private:
  int count = 0;
};

class MatchResultsExperienceView : public UIView {
 public:
  Event<> OnBtnDoubleExpClickEvent;

  // The league. Texts and images listed here take its colour.
  std::vector<Ref<Text>> LeagueTextColors;
  std::vector<Ref<Image>> LeagueImageColors;
  Ref<LocalizationTextUI> LeagueName;
  Ref<Text> LeaguePosRatingText, LeagueNegRatingText;  // what was won or lost, each in a holder of its own
  Ref<Text> LeagueTotalRatingText;
  Ref<LeagueInfoUpdater> NewLeagueAnimator;  // "Upgrade" and "Downgrade"
  Ref<SceneObject> LeagueBgVictory, LeagueBgDefeat;
  Ref<Image> ProgressImage;  // a ring of three quarters

  // Experience and level.
  Ref<Text> CurTotalProgressText, NeededTotalProgressText, CurLevelText, NextLevelText;
  Ref<Text> CurProgressText;  // all that the match has brought
  Ref<ScrollBar> progressBar;
  Ref<Button> BtnDoubleExp;
  Ref<LeagueInfoUpdater> NewLevelAnimator;  // "Upgrade"

  // What it consists of: the match, a booster, a video.
  Ref<Text> MatchBonusText, BoostBonusText;
  Ref<SceneObject> Boost, BoostInactive;
  Ref<SceneObject> Advertising, AdvertisingInactive, AdvertisingDisabled;  // watched, on offer, neither
  Ref<Text> AdvertisingBonusText;                                          // may be absent

  void OnBtnDoubleExpClick() { OnBtnDoubleExpClickEvent.Raise(); }

  // Gives the player's experience, from which the next call goes on.
  std::int64_t UpdateEXP(std::int64_t oldEXP, int oldLevel, float delay);
  void UpdateBonuses(int exp, int boostExp, int adExp, bool shown);  // shown: it is no news
  void UpdateLeagueView(int localRating);                            // by how much the rating has changed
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

  // The old level and league show until the motion has played that leads to the new ones.
  bool leagueInfoUpdateNeeded = false, leagueInfoUpdated = false;
  bool expInfoUpdateNeeded = false, expInfoUpdated = false;
  bool animateExp = true, animateLeague = true;  // the figures count up the first time alone
  std::optional<::DoubleExpData> doubleExpData;
  RoutineHandle filling_, counting_, rating_;  // the level's bar, the experience, and the rating's change
};

class MatchResultsExperienceController : public UIController<MatchResultsExperienceView> {
 public:
  void UpdateView(std::shared_ptr<MatchResultsInfo> matchResults);  // before the page is first shown
  void OnFadeOut() { Owner().SetActive(false); }                    // the page has slid out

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
