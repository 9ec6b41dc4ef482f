// The leagues in ascending order, and the player's progress through them.
#pragma once

#include "game/menu/shell/menu_page.h"
#include "services/backend/records/item_settings.h"

class Image;
class LeagueInfoUpdater;
class LocalizationTextUI;
class NavButton;
class PreviewIcon;
class Text;

// A league's button in the row of all leagues.
class LeagueItem : public Component {
 public:
  int ItemID = 0;             // index of the league, from the lowest
  Ref<Image> icon, progress;  // progress: a bar
  Ref<LocalizationTextUI> title;
  Ref<SceneObject> chosen;

  void UpdateView(const LeagueData& league, bool isReached, float share);
};

class LeaguesView : public MenuPageView {
 public:
  Event<> OnBtnBattleClickEvent, OnBtnPreviosClickEvent, OnBtnNextClickEvent;

  std::vector<Ref<LeagueItem>> leagueItems;
  // The selected league.
  Ref<Image> CurrentLeagueIcon;
  Ref<LocalizationTextUI> CurrentLeagueName, CurrentMax;
  Ref<Text> CurrentMin, MatchBonusValue;
  Ref<SceneObject> MatchBonusAvailable, MatchBonusUnavailable;
  Ref<SceneObject> WelcomeReward;
  Ref<PreviewIcon> WelcomeRewardImage;
  Ref<Text> WelcomeRewardText;
  Ref<Text> CurrentRating;  // the player's own rating
  Ref<NavButton> NextButton, PreviousButton;
  Ref<::LeagueInfoUpdater> LeagueInfoUpdater;
  Ref<SceneObject> ranking;  // a page on top of this one

  void OnBtnBattleClick() { OnBtnBattleClickEvent.Raise(); }
  void OnBtnPreviosClick() { OnBtnPreviosClickEvent.Raise(); }
  void OnBtnNextClick() { OnBtnNextClickEvent.Raise(); }
};

class LeaguesController : public MenuPageController<LeaguesView> {
 public:
  void OnLeagueBtn(int itemID) { DoLeagueUpdate(itemID); }
  void ShowRanking() { View().ranking->SetActive(true); }

 protected:
  void _OnEnable() override;
  void OnBackBtn() override;

 private:
  // Starts an animation, which calls OnLeagueUpdate halfway to change the details.
  void DoLeagueUpdate(int itemID);
  void OnLeagueUpdate();
  void ShowArrows();
  void ShowReward(const LeagueData& league);
  void OnPreviosBtn() { DoLeagueUpdate(currentItemID - 1); }
  void OnNextBtn() { DoLeagueUpdate(currentItemID + 1); }
  void OnBattleBtn();

  std::vector<LeagueData> LeaguesData;
  int currentItemID = 0;
};
