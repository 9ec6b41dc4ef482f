// Popups about the state of a tournament. Each offers one thing to do.
#pragma once

#include "game/menu/parts/confirm_popups.h"
#include "game/menu/tournament/game_on_manager.h"

// No tournament is running. If the next one starts while this is open, the player enters it automatically.
class PopupNextTournamentSoonView : public HidingPopupView {
 public:
  Ref<SceneObject> descriptionSoon, descriptionIn;  // for an unknown and a known start
  Ref<Text> countdown;

  // Set these before showing the popup. Without them, it shows no time.
  Ref<GameOnManager> gameOnManager;
  Ref<MainSceneConnection> photonConnection;

 protected:
  void WhenEnabled() override;
  void WhenDisabled() override;
  virtual void GameModeActiveTimer();
  virtual void OnTournamentInfoUpdated(const GameOnManager::MaybeTournament& tournament);
  GameOnManager::MaybeTournament Offered() const;
  void StartCountdown();
  void StopCountdown();
};

// The player's level is too low.
class PopupTournamentLockedView : public PopupNextTournamentSoonView {
 public:
  Ref<SceneObject> descriptionLive;
  Ref<Text> liveCountdown, tournamentRequiredLevel, tournamentCurrentLevel;

 protected:
  void WhenEnabled() override;
  void GameModeActiveTimer() override;
  void OnTournamentInfoUpdated(const GameOnManager::MaybeTournament& tournament) override;

 private:
  void ShowOnly(const Ref<SceneObject>& description);
};

// The player has just reached the required level.
class PopupTournamentUnlockedView : public HidingPopupView {
 public:
  bool Shown() const { return shown; }

 protected:
  void WhenEnabled() override;

 private:
  bool shown = false;
};

// The rules of the tournament that the player has joined. Opens once by itself.
class PopupTournamentInfoView : public HidingPopupView {
 public:
  bool IsNeedShow() const;
  void OnBtnTournamentRewardsClick();

 protected:
  void WhenEnabled() override;
};

// The player isn't on the leaderboard yet.
class PopupTournamentBecomeMember : public HidingPopupView {
 public:
  Ref<MainSceneConnection> photonConnection;

  void OnBtnLaterClick() { Close(); }
  void OnBtnBattleNowClick();
};

// Shown before the first battle: in tournaments, the game doesn't help to aim or fire.
class PopupTournamentControlsView : public HidingPopupView {
 public:
  Ref<MainSceneConnection> photonConnection;

  void OnGotIt();  // starts the battle; the popup stays open
};

// The tournament is over, and the player can return to the career.
class PopupTournamentFinishedView : public HidingPopupView {
 public:
  Ref<MainSceneConnection> photonConnection;

  void OnCareerBtnClick();
};

// Asks the player before they enter a tournament that ends too soon for a match.
class PopupTournamentLateView : public AskingPopupView {};

// The player's tournament ends too soon for another match.
class PopupTournamentExpiredView : public PopupTournamentFinishedView {
 public:
  Ref<Text> liveCountdown;
  Ref<GameOnManager> gameOnManager;

 protected:
  void WhenEnabled() override;
  void WhenDisabled() override;

 private:
  void OnTournamentInfoUpdated();
  void GameModeActiveTimer();
};

// The service is still working out the results.
class PopupTournamentResultsInProcessView : public HidingPopupView {};

// The match didn't find enough players.
class PopupPlayersNotFoundView : public HidingPopupView {
 public:
  void OnBtnBattleNowClick();

 protected:
  void WhenEnabled() override;
};
