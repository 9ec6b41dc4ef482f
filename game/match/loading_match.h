// The waiting screen: the map's picture while a room is looked for, and with a countdown while it fills up.
#pragma once

#include "engine/scene/component.h"

class Image;
class Sprite;
class Text;

class LoadingMatch : public Component {
 public:
  Ref<Image> preview;
  Ref<Text> countdown;                           // none: it doesn't end by itself
  Ref<SceneObject> waitingState, startingState;  // somebody is waited for, or not
  int tournamentMinPlayers = 2;                  // below it a tournament match is closed

  std::function<void()> OnBeforeHide;  // a second before the next
  std::function<void()> OnHide;

  void ShowLoading(const std::shared_ptr<Sprite>& map = {});  // none: the picture stays
  void HideLoading();
  void Close();  // leaves the room; once per showing
  int SecondsLeft() const { return lastSeconds; }

 protected:
  void WhenEnabled() override;
  void WhenDisabled() override;
  void EachFrame() override;

 private:
  void ShowSeconds();
  void ShowState();
  Routine HideLoadingC(float delay);

  int duration = 0, duration2 = 30;  // seconds; the second one: the least in a tournament
  float time = 0;                    // seconds left
  int lastSeconds = 0;               // shown
  bool waiting = true;               // the master hasn't begun yet
  bool isTournament = false;
  bool closed = false, coversScreen = false;
};
