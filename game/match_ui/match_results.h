// The pages after a match: the table, then experience and boxes, or the strip of rewards.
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
  Ref<WidgetAnimator> ScoreboardAnimator, ExperienceAnimator, RewardsAnimator, TournamentAnimator,
      GravemoorAnimator;  // each on the object of its page
  Ref<Button> QuitButton, GreenQuitButton, PrevButton, NextButton, ShareButton;
  Ref<ToggleGroup> PaginatorParent;         // holds a dot for each page
  std::shared_ptr<Template> PaginatorPage;  // a dot
  float PaginatorOffset = 60;               // between dots, in units
  Ref<LocalizationTextUI> BigTitleText;
  std::vector<Ref<LocalizationTextUI>> BigTitles;  // further ones, on the pages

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

  void OnStartAnimationFinished();  // the moment in which the room is left
  void OnBtnPreviosClick();
  void OnBtnNextClick();
  void OnBtnQuitClick();
  void OnBtnNextMatchClick();  // home, and from there at once into a match like this one
  void OnBtnShareClick();
  void OnPaginatorValueChanged(bool isOn);
  void ShowRewardsBottomButton();  // a box was opened
  void OnShowGreenQuitButton();

  // Marks what these levels have unlocked as new; true when player data has changed and must be sent.
  bool MarkJustUnlocked(int oldLevel, int curLevel);

 protected:
  void OnCreate() override;
  void _OnEnable() override;

 private:
  // The page of boxes: there is one after a match against players, and nobody goes home before he has opened
  // what he may.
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
  void SetArrows(bool usable);  // with the buttons that do the same

  Routine TakeSSAndShare();

  std::vector<Ref<WidgetAnimator>> pages;  // in order; the first one is the scoreboard
  int curPage = 0, previosPage = 0;
  bool lastPageWasShown = false, showGreenQuitButton = false, boxesInavailable = false;
  bool isTournament = false, isMorkinMode = false;
  bool takingShare = false;
  Ref<kv_GameManager> gameManager;
  Ref<kv_RoomMenu> roomMenu;
};
