// The score that is always displayed during a match. Also opens the table of all players, and the result
// pages at the end.
#pragma once

#include "game/framework/core/ui_controller.h"
#include "game/framework/rooms/game_modes.h"

class Text;
class Widget;
class WidgetAnimator;
class kv_GameManager;
class kv_RoomMenu;
class kv_RoundTime;

class ResultsView : public UIView {
 public:
  Ref<SceneObject> PopupResults;              // the table of all players
  Ref<SceneObject> TableGround;               // hides the pause screen behind the table; may be null
  Ref<SceneObject> MatchResults;              // the result pages
  Ref<SceneObject> ResultsDM, ResultsTDM;     // the scores for matches without teams and with teams
  Ref<SceneObject> ResultsGV;                 // additional parts for matches against monsters; may be null
  Ref<Widget> YourTransform, OtherTransform;  // without teams: the rows of the local player and their rival
  Ref<Text> YourPosition, YourNickname, YourScore;
  Ref<Text> OtherPosition, OtherNickname, OtherScore;
  Ref<Text> BlueScore, RedScore;  // scores of the player's own team and of the other one

  void SwitchView(bool gameplayView);  // true during play, false above the pause screen

 protected:
  void WhenCreated() override;

 private:
  Ref<WidgetAnimator> animator;
};

class ResultsController : public UIController<ResultsView> {
 public:
  float tranformOffset = 33;  // distance of both rows from their middle, in canvas units

  void ShowPopupResults();
  void HidePopupResults();

 protected:
  void _OnEnable() override;
  void EachFrame() override;

 private:
  void ShowTeamScores() const;
  void ShowRivals() const;
  void ShowPopupResultsHideResultsDM();  // called at the end of the round

  Ref<kv_GameManager> gameManager;
  Ref<kv_RoomMenu> _roomMenu;
  Ref<kv_RoundTime> _roundTime;
  GameMode mode = GameMode::FFA;
};
