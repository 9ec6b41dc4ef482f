// The ladder of leagues, and where the player stands on it.
#pragma once

#include "game/menu/shell/menu_page.h"
#include "services/backend/records/item_settings.h"

class Image;
class LeagueInfoUpdater;
class LocalizationTextUI;
class NavButton;
class PreviewIcon;
class Text;

// A league's button. All leagues stand side by side.
class LeagueItem : public Component {
 public:
  int ItemID = 0;             // its place on the ladder, from 0
  Ref<Image> icon, progress;  // the latter is a bar
  Ref<LocalizationTextUI> title;
  Ref<SceneObject> chosen;

  void UpdateView(const LeagueData& league, bool isReached, float share);
};

class LeaguesView : public MenuPageView {
 public:
  Event<> OnBtnBattleClickEvent, OnBtnPreviosClickEvent, OnBtnNextClickEvent;

  std::vector<Ref<LeagueItem>> leagueItems;
  // The league that is looked at.
  Ref<Image> CurrentLeagueIcon;
  Ref<LocalizationTextUI> CurrentLeagueName, CurrentMax;
  Ref<Text> CurrentMin, MatchBonusValue;
  Ref<SceneObject> MatchBonusAvailable, MatchBonusUnavailable;
  Ref<SceneObject> WelcomeReward;
  Ref<PreviewIcon> WelcomeRewardImage;
  Ref<Text> WelcomeRewardText;
  Ref<Text> CurrentRating;  // the player's own
  Ref<NavButton> NextButton, PreviousButton;
  Ref<::LeagueInfoUpdater> LeagueInfoUpdater;
  Ref<SceneObject> ranking;  // a page over this one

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
  void DoLeagueUpdate(int itemID);  // the details change in the middle of the motion
  void OnLeagueUpdate();
  void ShowArrows();
  void ShowReward(const LeagueData& league);
  void OnPreviosBtn() { DoLeagueUpdate(currentItemID - 1); }
  void OnNextBtn() { DoLeagueUpdate(currentItemID + 1); }
  void OnBattleBtn();

  std::vector<LeagueData> LeaguesData;
  int currentItemID = 0;
};
