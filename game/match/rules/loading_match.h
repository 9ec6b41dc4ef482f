// The waiting screen. Shows the map's picture while the game looks for a room, and also a countdown while the
// room fills up.
#pragma once

#include "engine/scene/component.h"

class Image;
class Sprite;
class Text;

class LoadingMatch : public Component {
 public:
  Ref<Image> preview;
  Ref<Text> countdown;  // null: the screen stays until HideLoading is called
  // One of them is shown: others may still join, or the match is about to start.
  Ref<SceneObject> waitingState, startingState;
  int tournamentMinPlayers = 2;  // a tournament match with fewer players is cancelled

  std::function<void()> OnBeforeHide;  // called one second before OnHide
  std::function<void()> OnHide;

  void ShowLoading(const std::shared_ptr<Sprite>& map = {});  // null: keeps the current picture
  void HideLoading();
  void Close();  // leaves the room; only works once each time the screen is shown
  int SecondsLeft() const { return lastSeconds; }

 protected:
  void WhenEnabled() override;
  void WhenDisabled() override;
  void EachFrame() override;

 private:
  void ShowSeconds();
  void ShowState();
  Routine HideLoadingC(float delay);

  int duration = 0, duration2 = 30;  // seconds: the countdown, and the minimum wait in a tournament
  float time = 0;                    // seconds left
  int lastSeconds = 0;               // the seconds left, as displayed
  bool waiting = true;               // the master is still waiting for players
  bool isTournament = false;
  bool closed = false, coversScreen = false;
};
