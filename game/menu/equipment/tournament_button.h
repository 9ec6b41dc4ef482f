// A button that leads to the tournament, shown for items that can only be won there.
#pragma once

#include "engine/scene/scene_object.h"

class Text;

class TournamentButton : public Component {
 public:
  // Shown if a tournament is upcoming, is live, or doesn't exist.
  Ref<SceneObject> gameModeBadgeUpcoming, gameModeBadgeLive, inactive;
  Ref<Text> nextEventInTimeText, currentEventTimeText;

  void OnBtnTournamentClick();

 protected:
  void WhenEnabled() override;
  void WhenDisabled() override;

 private:
  void GameModeActiveTimer();
};
