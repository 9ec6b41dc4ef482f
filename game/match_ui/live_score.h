// The score that is always on the screen; it leads to the table, and at the end to the result pages.
#pragma once

#include "game/framework/core/ui_controller.h"
#include "game/match/game_modes.h"

class Text;
class Widget;
class WidgetAnimator;
class kv_GameManager;
class kv_RoomMenu;
class kv_RoundTime;

class ResultsView : public UIView {
 public:
  Ref<SceneObject> PopupResults;              // the table of all players
  Ref<SceneObject> TableGround;               // covers the pause below it; may be absent
  Ref<SceneObject> MatchResults;              // the result pages
  Ref<SceneObject> ResultsDM, ResultsTDM;     // the live scores without teams and with them
  Ref<SceneObject> ResultsGV;                 // what else shows against the monsters; may be absent
  Ref<Widget> YourTransform, OtherTransform;  // without teams: one's own row and the rival's
  Ref<Text> YourPosition, YourNickname, YourScore;
  Ref<Text> OtherPosition, OtherNickname, OtherScore;
  Ref<Text> BlueScore, RedScore;  // one's own team's, and the other's

  void SwitchView(bool gameplayView);  // in play, or above the pause screen

 protected:
  void WhenCreated() override;

 private:
  Ref<WidgetAnimator> animator;
};

class ResultsController : public UIController<ResultsView> {
 public:
  float tranformOffset = 33;  // of the two rows from their middle, in units

  void ShowPopupResults();
  void HidePopupResults();

 protected:
  void _OnEnable() override;
  void EachFrame() override;

 private:
  void ShowTeamScores() const;
  void ShowRivals() const;
  void ShowPopupResultsHideResultsDM();  // the round has ended

  Ref<kv_GameManager> gameManager;
  Ref<kv_RoomMenu> _roomMenu;
  Ref<kv_RoundTime> _roundTime;
  GameMode mode = GameMode::FFA;
};
