// The popups of names, leagues and other players.
#pragma once

#include "game/menu/shell/shell_popups.h"

// Tells that the player has risen into another league.
class PopupNewLeagueView : public HidingPopupView {
 public:
  bool canShowPopupTournamentUnlocked = false;  // afterwards
};

// Another player's name, rank and gear.
class PopupPlayerProfileView : public HidingPopupView {
 public:
  void Show(const std::string& playFabId);
};

// Runs at the moment of a motion when what it shows has to change.
class LeagueInfoUpdater : public Component {
 public:
  Event<> OnUpdateEvent;
  void OnUpdate() { OnUpdateEvent.Raise(); }  // called by the motion
};
