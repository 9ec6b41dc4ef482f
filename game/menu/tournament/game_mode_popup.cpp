/*
 * Shows the state of the offered tournament and turns the player's choice into a switch of mode.
 * WhenEnabled sets the level lock first, then OnTournamentInfoUpdated picks the panels and starts
 * a timer. The timer refreshes the remaining time and changes the panels when the tournament
 * starts or ends. The click handlers either close the popup or go through SwitchMode to
 * ModeSwitch::Start.
 */
#include "game/menu/tournament/game_mode_popup.h"

#include "engine/ui/text.h"
#include "game/account/own.h"
#include "game/match/rules/utility_helper.h"
#include "game/menu/hub/main_scene_connection.h"
#include "game/menu/tournament/mode_switch.h"

namespace {

constexpr const char* kTimer = "GameModeActiveTimer";

}

void PopupGameModeView::WhenEnabled() {
  HidingPopupView::WhenEnabled();
  const auto profile = Own::Profile();
  tournamentMode = Own::IsInTournament();
  careerChosen->SetActive(!tournamentMode);
  tournamentChosen->SetActive(tournamentMode);
  if (profile) {
    const int level = profile->Progress.CurrentLevel, required = GameOnManager::requiredLevel;
    // This object's active state also serves as the level lock: OnTournamentInfoUpdated and
    // ShowLive read it back, so it must be set before they run.
    tournamentRequiredEXPLevel->SetActive(level < required);
    // Pads to two digits, so level 2 appears as 02.
    tournamentRequiredLevel->text = Format("{0:00}", required);
    tournamentCurrentLevel->text = Format("{0:00}", level);
  }
  if (gameOnManager)
    gameOnManager->OnTournamentInfoUpdated.Hear(this, &PopupGameModeView::OnTournamentInfoUpdated);
  // The event only reports later changes, so the present state, which may be null, is applied by
  // hand.
  OnTournamentInfoUpdated(gameOnManager ? gameOnManager->currentTournamentInfo : nullptr);
}

void PopupGameModeView::WhenDisabled() {
  StopTimer(kTimer);
  HidingPopupView::WhenDisabled();
}

void PopupGameModeView::OnTournamentInfoUpdated(const GameOnManager::MaybeTournament& tournament) {
  // Stops the old timer first, so that none keeps running when the new tournament is null.
  StopTimer(kTimer);
  const bool isUpcoming = tournament && tournament->IsToCome();
  tournamentState = isUpcoming ? State::Upcoming : State::Live;
  tournamentInactive->SetActive(tournamentRequiredEXPLevel->ActiveSelf() || isUpcoming);
  tournamentActive->SetActive(!tournamentInactive->ActiveSelf());
  tournamentInactiveLive->SetActive(!isUpcoming);
  tournamentInactiveUpcoming->SetActive(isUpcoming);
  // Fires at once and then every second, so the times are filled in without a visible delay.
  if (tournament) StartTimer(kTimer, 0, 1, &PopupGameModeView::GameModeActiveTimer);
}

void PopupGameModeView::GameModeActiveTimer() {
  const auto tournament = gameOnManager ? gameOnManager->currentTournamentInfo : nullptr;
  if (!tournament) return;
  if (tournament->IsToCome()) {
    ShowUpcoming(*tournament);
  } else if (!tournament->IsOver()) {
    ShowLive(*tournament);
  } else {
    // Null stops this timer and puts the panels back to their state without an upcoming
    // tournament; only the level lock then decides between active and inactive.
    OnTournamentInfoUpdated(nullptr);
  }
}

void PopupGameModeView::ShowUpcoming(const GameOnManager::TournamentInfo& tournament) {
  if (!tournamentInactive->ActiveSelf()) {
    tournamentInactive->SetActive(true);
    tournamentInactiveUpcoming->SetActive(true);
    tournamentActive->SetActive(false);
    tournamentInactiveLive->SetActive(false);
  }
  nextEventInTimeText->text = kv_UtilityHelper::GetTimeFormatD(tournament.UntilStart());
}

void PopupGameModeView::ShowLive(const GameOnManager::TournamentInfo& tournament) {
  const bool isLocked = tournamentRequiredEXPLevel->ActiveSelf();
  // The start has passed, but the level is too low: the inactive panel stays and only its inner
  // part changes from upcoming to live.
  if (isLocked && tournamentInactiveUpcoming->ActiveSelf()) {
    tournamentInactiveLive->SetActive(true);
    tournamentInactiveUpcoming->SetActive(false);
    if (tournamentState == State::Upcoming) tournamentState = State::StartedMeanwhile;
  } else if (!isLocked && tournamentInactive->ActiveSelf()) {
    tournamentInactive->SetActive(false);
    tournamentActive->SetActive(true);
  }
  currentEventTimeText->text = kv_UtilityHelper::GetTimeFormatD(tournament.UntilEnd());
  // The active and the inactive panel each have their own text, so both get the time, whichever is
  // visible.
  currentEventTimeInactiveText->text = currentEventTimeText->text;
}

// --- the choice ---

void PopupGameModeView::OnTournamentButtonClick() {
  if (tournamentMode && tournamentState != State::StartedMeanwhile) return Close();
  const auto tournament = gameOnManager ? gameOnManager->currentTournamentInfo : nullptr;
  if (!tournament) return SwitchMode({}, 0);
  SwitchMode(tournament->tournamentId, static_cast<double>(tournament->dateEnd.UnixMilliseconds()),
             tournament->metadata ? tournament->metadata->unlockedUniverses : std::vector<int>());
}

void PopupGameModeView::OnCareerButtonClick() {
  if (!tournamentMode) return Close();
  SwitchMode({}, -1);
}

// If dateEnd is negative, keeps the stored one.
void PopupGameModeView::SwitchMode(const std::string& tournamentId, double dateEnd,
                                   const std::vector<int>& universes) {
  // KeepLastTournament has to run while currentTournament still holds the old id, because the next
  // line overwrites it. Going back to the career passes -1 as dateEnd, so the tournament's stored
  // end survives.
  const auto rewrite = [&](PlayerSettingsData::TournamentData& tournament) {
    if (dateEnd >= 0) tournament.dateEnd = dateEnd;
    ModeSwitch::KeepLastTournament(tournament);
    tournament.currentTournament = tournamentId;
  };
  ModeSwitch::Start(photonConnection, rewrite, universes);
}
