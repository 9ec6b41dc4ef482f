// Popups that open by themselves: news, results, rewards, gifts and offers. They wait here until they can be
// shown one at a time, on the menu's first page, while the player does nothing else. Popups that the player
// opens don't use this queue.
#pragma once

#include "engine/scene/scene_object.h"

// Belongs on the root object of the menu's screen. Without a queue, popups are shown immediately.
class PopupQueue : public Component {
 public:
  enum class Turn {  // shown in this order
    Reward,          // what the player has just received, such as the contents of a box
    LeftSquad,       // the player's squad has ended, but not by their own choice
    PlayersNotFound,
    WhatIsNew,
    TournamentInfo,
    TournamentResults,
    TournamentSkin,
    NextMatch,  // no popup, but the next tournament match. It starts after the popups above.
    Boxes,
    Training,
    Level,
    League,
    TournamentUnlocked,
    GameMode,
    Notifications,  // asks whether the game may send them
    Purchase,
    DailyBonus,
    Offer,  // only after some time without input, so that it doesn't catch a press meant for something else
    RateUs
  };

  // Replaces a waiting popup with the same turn. Only rewards are all shown, one after another. `show` may do
  // nothing if the popup is no longer needed.
  static void Add(Turn turn, std::function<void()> show);
  // Call this when you request the popup's data from the service. Popups with later turns then wait for up to
  // 15 seconds, until you call Add or Drop.
  static void Expect(Turn turn);
  static void Drop(Turn turn);

  static bool IsFree();  // true if a popup may be shown now
  // True while the menu is about to disappear behind another popup, whose data must often be requested first.
  // It shouldn't flash up in between. To keep no player waiting, this lasts half a second at most.
  static bool CoversMenu();
  // Call this when a loading screen disappears. Its picture stays until the first popup has appeared, unless
  // none is due.
  static void KeepLoadingScreen();

 protected:
  void EachFrame() override;

 private:
  struct Waiting {
    std::function<void()> show;  // empty if only expected
    double since;
  };
  void Forget(Turn turn);
  bool IsPlayerFree() const;
  bool HasStoodStill();
  void ShowNext(bool mayOffer);

  std::multimap<Turn, Waiting> waiting_;
  bool showsNews_ = false;  // popups follow each other, and the player hasn't seen the menu since the first
  bool keepsLoading_ = false;  // the loading screen's picture is still there
  float coverSeconds_ = 0;     // how much longer the menu may stay covered
  Vec2 pointer_{0};
  double lastTouch_ = 0;
};
