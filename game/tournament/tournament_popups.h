// The popups that tell how a tournament stands.
#pragma once

#include "game/menu/shell/shell_popups.h"

class GameOnManager;

// The tournament is over.
class PopupTournamentFinishedView : public HidingPopupView {
 public:
  Ref<MainSceneConnection> photonConnection;
};

// It ends too soon for another match.
class PopupTournamentExpiredView : public PopupTournamentFinishedView {
 public:
  Ref<GameOnManager> gameOnManager;
};

// Tells how to play; its button begins the battle.
class PopupTournamentControlsView : public HidingPopupView {
 public:
  Ref<MainSceneConnection> photonConnection;
};

// The match has found too few players.
class PopupPlayersNotFoundView : public HidingPopupView {};

class PopupTournamentInfoView : public ChainedPopupView {
 public:
  bool IsNeedShow() const { return false; }  // in a tournament whose rules the player hasn't seen
};

// The player has reached the level that tournaments ask for.
class PopupTournamentUnlockedView : public HidingPopupView {
 public:
  std::function<void()> OnCheckPopups;  // runs when it is closed
};

// Career or tournament.
class PopupGameModeView : public ChainedPopupView {};
