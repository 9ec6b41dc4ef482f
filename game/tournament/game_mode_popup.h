// Career or tournament: the player chooses, and sees how long the tournament still runs or when it starts.
#pragma once

#include "game/menu/shell/shell_popups.h"
#include "game/tournament/game_on_manager.h"

class PopupGameModeView : public HidingPopupView {
 public:
  // What can be chosen, or why not.
  Ref<SceneObject> tournamentActive, tournamentInactive, tournamentInactiveLive, tournamentInactiveUpcoming,
      tournamentRequiredEXPLevel;
  Ref<Text> tournamentRequiredLevel, tournamentCurrentLevel;
  Ref<SceneObject> careerChosen, tournamentChosen;  // the player is there
  Ref<Text> nextEventInTimeText, currentEventTimeText, currentEventTimeInactiveText;

  // Set by whoever shows it, or presses its buttons for the player without showing it.
  Ref<GameOnManager> gameOnManager;
  Ref<MainSceneConnection> photonConnection;  // may be absent
  bool tournamentMode = false;                // the player is in a tournament

  void OnTournamentButtonClick();
  void OnCareerButtonClick();

 protected:
  void WhenEnabled() override;
  void WhenDisabled() override;

 private:
  enum class State { Live, Upcoming, StartedMeanwhile };  // the last one only below the required level
  State tournamentState = State::Live;

  void OnTournamentInfoUpdated(const GameOnManager::MaybeTournament& tournament);
  void GameModeActiveTimer();
  void ShowUpcoming(const GameOnManager::TournamentInfo& tournament);
  void ShowLive(const GameOnManager::TournamentInfo& tournament);
  void SwitchMode(const std::string& tournamentId, double dateEnd, const std::vector<int>& universes = {});
};
