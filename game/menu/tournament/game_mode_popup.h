// Lets the player choose between career and tournament. Shows when the tournament starts, or how much time is
// left.
#pragma once

#include "game/framework/core/popup_manager.h"
#include "game/menu/tournament/game_on_manager.h"

class Text;

class PopupGameModeView : public HidingPopupView {
 public:
  // Show whether the player can choose the tournament, or else the reason.
  Ref<SceneObject> tournamentActive, tournamentInactive, tournamentInactiveLive, tournamentInactiveUpcoming,
      tournamentRequiredEXPLevel;
  Ref<Text> tournamentRequiredLevel, tournamentCurrentLevel;
  Ref<SceneObject> careerChosen, tournamentChosen;  // mark the current mode
  Ref<Text> nextEventInTimeText, currentEventTimeText, currentEventTimeInactiveText;

  // Set these before you show the popup, or before you call its click handlers without showing it.
  Ref<GameOnManager> gameOnManager;
  Ref<MainSceneConnection> photonConnection;  // may be null
  bool tournamentMode = false;                // the player is in a tournament

  void OnTournamentButtonClick();
  void OnCareerButtonClick();

 protected:
  void WhenEnabled() override;
  void WhenDisabled() override;

 private:
  // StartedMeanwhile: the tournament began while the popup was open, but the player's level is too low.
  enum class State { Live, Upcoming, StartedMeanwhile };
  State tournamentState = State::Live;

  void OnTournamentInfoUpdated(const GameOnManager::MaybeTournament& tournament);
  void GameModeActiveTimer();
  void ShowUpcoming(const GameOnManager::TournamentInfo& tournament);
  void ShowLive(const GameOnManager::TournamentInfo& tournament);
  void SwitchMode(const std::string& tournamentId, double dateEnd, const std::vector<int>& universes = {});
};
