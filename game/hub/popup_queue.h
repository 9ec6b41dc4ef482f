// What shows itself without having been asked for: news, results, rewards, gifts, offers. It waits here for
// its turn, and comes alone: over the menu's first page, and only while the player does nothing else. What he
// opens himself doesn't come here.
#pragma once

#include "engine/scene/scene_object.h"

// On the root of the menu's screen. Where there is none, everything comes at once.
class PopupQueue : public Component {
 public:
  enum class Turn {  // in this order
    Reward,          // for what he has just opened or claimed
    LeftSquad,       // without having wanted to
    PlayersNotFound,
    WhatIsNew,
    TournamentInfo,
    TournamentResults,
    TournamentSkin,
    Boxes,
    Training,
    Level,
    League,
    TournamentUnlocked,
    GameMode,
    Notifications,  // whether the game may send them
    Purchase,
    DailyBonus,
    Offer,  // not while he is moving towards something: it would take the press
    RateUs
  };

  // Takes the place of another one with the same turn; only rewards come one after the other. `show` may find
  // that it isn't due any more.
  static void Add(Turn turn, std::function<void()> show);
  // The service is being asked for it: what comes after it waits for the answer, which adds or drops it.
  static void Expect(Turn turn);
  static void Drop(Turn turn);

  static bool IsFree();  // whether something may come now

 protected:
  void EachFrame() override;

 private:
  struct Waiting {
    std::function<void()> show;  // none: expected
    double since;
  };
  void Forget(Turn turn);
  bool IsPlayerFree() const;
  bool HasStoodStill();

  std::multimap<Turn, Waiting> waiting_;
  Vec2 pointer_{0};
  double lastTouch_ = 0;
};
