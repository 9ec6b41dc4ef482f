// The popups that tell how a tournament stands, each with the one thing to do about it.
#pragma once

#include "game/menu/parts/confirm_popups.h"
#include "game/tournament/game_on_manager.h"

// None runs. When the next one starts, the player is in it without a press.
class PopupNextTournamentSoonView : public HidingPopupView {
 public:
  Ref<SceneObject> descriptionSoon, descriptionIn;  // nobody knows when; its start is known
  Ref<Text> countdown;

  // Set by whoever shows it; without them it tells no time.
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

// He has just reached it.
class PopupTournamentUnlockedView : public HidingPopupView {
 public:
  bool Shown() const { return shown; }

 protected:
  void WhenEnabled() override;

 private:
  bool shown = false;
};

// The rules of the tournament that he has joined; comes by itself once.
class PopupTournamentInfoView : public HidingPopupView {
 public:
  bool IsNeedShow() const;
  void OnBtnTournamentRewardsClick();

 protected:
  void WhenEnabled() override;
};

// He has no place on the board yet.
class PopupTournamentBecomeMember : public HidingPopupView {
 public:
  Ref<MainSceneConnection> photonConnection;

  void OnBtnLaterClick() { Close(); }
  void OnBtnBattleNowClick();
};

// Before the first battle: nothing aims or fires by itself.
class PopupTournamentControlsView : public HidingPopupView {
 public:
  Ref<MainSceneConnection> photonConnection;

  void OnGotIt();  // begins the battle, and leaves the popup open
};

// It is over: back to the career.
class PopupTournamentFinishedView : public HidingPopupView {
 public:
  Ref<MainSceneConnection> photonConnection;

  void OnCareerBtnClick();
};

// Before he goes over to one in which he can't fight any more.
class PopupTournamentLateView : public AskingPopupView {};

// It ends too soon for another match.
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

// The service is still reckoning.
class PopupTournamentResultsInProcessView : public HidingPopupView {};

// The match has found too few players.
class PopupPlayersNotFoundView : public HidingPopupView {
 public:
  void OnBtnBattleNowClick();

 protected:
  void WhenEnabled() override;
};
