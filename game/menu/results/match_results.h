// The pages after a match. The first one is the table of players. It is followed by experience and boxes, or
// by a row of rewards.
#pragma once

#include "engine/base/event.h"
#include "game/framework/core/ui_controller.h"

class Button;
class LocalizationTextUI;
class MatchResultsRewardsController;
class NavButton;
class Template;
class ToggleGroup;
class WidgetAnimator;
class kv_GameManager;
class kv_RoomMenu;

class MatchResultsView : public UIView {
 public:
  Event<> OnBtnPreviosClickEvent, OnBtnNextClickEvent, OnBtnQuitClickEvent, OnBtnNextMatchClickEvent;
  Ref<SceneObject> BgWin, BgLose, BgNoOne, BgTheEnd;
  Ref<SceneObject> TitleBgWin, TitleBgLose, TitleBgTheEnd;
  Ref<SceneObject> AllPlayersLeft;
  Ref<NavButton> PreviosNavButton, NextNavButton;
  // Each one is on the object of its page.
  Ref<WidgetAnimator> ScoreboardAnimator, ExperienceAnimator, RewardsAnimator, TournamentAnimator,
      GravemoorAnimator;
  Ref<Button> QuitButton, GreenQuitButton, PrevButton, NextButton, ShareButton;
  Ref<ToggleGroup> PaginatorParent;         // contains a dot for each page
  std::shared_ptr<Template> PaginatorPage;  // a dot
  float PaginatorOffset = 60;               // distance between dots, in canvas units
  Ref<LocalizationTextUI> BigTitleText;
  std::vector<Ref<LocalizationTextUI>> BigTitles;  // more titles, on the pages

  void OnBtnPreviosClick() { OnBtnPreviosClickEvent.Raise(); }
  void OnBtnNextClick() { OnBtnNextClickEvent.Raise(); }
  void OnBtnQuitClick() { OnBtnQuitClickEvent.Raise(); }
  void OnBtnNextMatchClick() { OnBtnNextMatchClickEvent.Raise(); }
};

class MatchResultsController : public UIController<MatchResultsView> {
 public:
  std::string BigTitleWinText = "title_game_victory", BigTitleLoseText = "title_game_defeat",
              BigTitleNoOneText = "title_game_not_victory", BigTitleTheEndText = "title_game_the_end",
              BigTitleMatchCompleted = "title_game_match_completed";

  void OnStartAnimationFinished();  // leaves the room
  void OnBtnPreviosClick();
  void OnBtnNextClick();
  void OnBtnQuitClick();
  void OnBtnNextMatchClick();  // returns to the menu, which immediately looks for a match of the same kind
  void OnBtnShareClick();
  void OnPaginatorValueChanged(bool isOn);
  void ShowRewardsBottomButton();  // called when a box was opened
  void OnShowGreenQuitButton();

 protected:
  void OnCreate() override;
  void _OnEnable() override;

 private:
  // The page of boxes. Null after tournament matches and matches against monsters. If there is one, players
  // can't leave before they have opened all available boxes.
  MatchResultsRewardsController* RewardsController() const;

  void CollectPages();
  void AddDots();
  void Judge();
  void ShowVerdict(const Ref<SceneObject>& background, const Ref<SceneObject>& titleBackground,
                   const std::string& bigTitle, const std::string& otherTitles);
  void HandOverResults();

  void Turn(int step);
  Routine UpdateView();
  void SlidePages();
  void ShowButtons();
  void SwitchQuitButton();
  void SetArrows(bool usable);  // also enables or disables the buttons

  Routine TakeSSAndShare();

  std::vector<Ref<WidgetAnimator>> pages;  // in order, starting with the scoreboard
  int curPage = 0, previosPage = 0;
  bool lastPageWasShown = false, showGreenQuitButton = false, boxesInavailable = false;
  bool isTournament = false, isMorkinMode = false;
  bool takingShare = false;
  Ref<kv_GameManager> gameManager;
  Ref<kv_RoomMenu> roomMenu;
};
