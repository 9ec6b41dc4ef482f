// The way to the tournament, beside what only tournaments bring.
#pragma once

#include "engine/scene/scene_object.h"

class Text;

class TournamentButton : public Component {
 public:
  // One is announced, one runs, or there is none.
  Ref<SceneObject> gameModeBadgeUpcoming, gameModeBadgeLive, inactive;
  Ref<Text> nextEventInTimeText, currentEventTimeText;

  void OnBtnTournamentClick();

 protected:
  void WhenEnabled() override;
  void WhenDisabled() override;

 private:
  void GameModeActiveTimer();
};
