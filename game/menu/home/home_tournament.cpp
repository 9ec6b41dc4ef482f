// The tournament on the menu's first page: what is offered, when it starts, and the player's rank.
#include "engine/ui/text.h"
#include "game/account/analytics/analytics_manager.h"
#include "game/account/own.h"
#include "game/framework/texts/localization_text.h"
#include "game/match/rules/utility_helper.h"
#include "game/menu/home/home.h"
#include "game/menu/hub/main_scene_connection.h"
#include "game/menu/hub/popup_queue.h"
#include "game/menu/shell/menu_pages.h"
#include "game/menu/tournament/game_mode_popup.h"
#include "game/menu/tournament/tournament_entry.h"
#include "game/menu/tournament/tournament_popups.h"
#include "game/menu/tournament/tournament_results.h"
#include "game/widgets/tournament_badge.h"

class LeaderboardsTournamentController;

namespace {

// StartTimer and StopTimer must use the same name, or the timer can't be cancelled.
constexpr const char* kTimer = "GameModeActiveTimer";
constexpr int kOfferedFromLaunch = 2;

}

void HomeController::HearTournament() {
  HomeView& view = View();
  view.OnTournamentInfoBtnClickEvent.Hear(this, &HomeController::OnTournamentInfoBtnClick);
  view.OnTournamentLeaderboardBtnClickEvent.Hear(this, &HomeController::OnTournamentLeaderboardBtnClick);
  view.OnTournamentRewardsBtnClickEvent.Hear(this, &HomeController::OnTournamentRewardsBtnClick);
  // Without a manager there is nothing to listen to. The badge is told that there is no
  // leaderboard, and the buttons keep the state set in OnCreate.
  if (!gameOnManager) return OnLeaderboardInfoUpdated({});
  gameOnManager->OnTournamentInfoUpdated.Hear(this, &HomeController::OnTournamentInfoUpdated);
  gameOnManager->OnLeaderboardInfoUpdated.Hear(this, &HomeController::OnLeaderboardInfoUpdated);
  // The events report only later changes, so what the manager already knows is fetched here.
  OnTournamentInfoUpdated(gameOnManager->currentTournamentInfo);
  OnLeaderboardInfoUpdated(gameOnManager->leaderboardInfo);
}

// --- the tournament on offer ---

void HomeController::OnTournamentInfoUpdated(const GameOnManager::MaybeTournament& info) {
  // Stops the ticks for the previous information. They start again below only if the new
  // tournament isn't over.
  CancelGameModeActiveTimer();
  isTournamentOpen = info && !info->IsOver();
  // Runs before the null check, because missing information must also withdraw the offer.
  ShowWay();
  if (!info) return;
  for (const auto& name : {View().TournamentName, View().joinedTournamentName})
    name->With<LocalizationTextUI>().SetLocalizationKey(info->title);
  prizes = PrizesOf(info);
  // Starts from the first prize, since the number shown before may not exist in the new list.
  ShowPrize(0);
  // A tournament that is over still gets its name and prizes, but no badge, timer or popup.
  if (!isTournamentOpen) return;
  ShowLive(!info->IsToCome());
  // Ticks at once and then every second.
  StartTimer(kTimer, 0, 1, &HomeController::GameModeActiveTimer);
  OfferGameMode();
}

// Shows one of three buttons: into the tournament, back to the career, or none on offer.
void HomeController::ShowWay() {
  const bool isInside = Own::IsInTournament();
  // Exactly one button is active. For a player inside a tournament it is the career button,
  // whether or not the tournament is still open.
  View().careerButton->SetActive(isInside);
  View().GameModeActiveButton->SetActive(!isInside && isTournamentOpen);
  View().GameModeInactiveButton->SetActive(!isInside && !isTournamentOpen);
}

void HomeController::GameModeActiveTimer() {
  const auto info = gameOnManager ? gameOnManager->currentTournamentInfo : nullptr;
  if (!info) return;
  // Time alone can end the tournament, with no message from the manager. Passing empty information
  // stops this timer and withdraws the offer.
  if (info->IsOver()) return OnTournamentInfoUpdated({});
  const bool live = !info->IsToCome();
  // Also switches the badge from upcoming to live when the start time passes.
  ShowLive(live);
  if (!live) View().GameModeActiveUpcomingTime->text = kv_UtilityHelper::GetTimeFormatD(info->UntilStart());
}

void HomeController::CancelGameModeActiveTimer() {
  StopTimer(kTimer);
}

void HomeController::ShowLive(bool live) {
  View().GameModeBadgeLive->SetActive(live);
  View().GameModeBadgeUpcoming->SetActive(!live);
}

// Offers the tournament once each time the game is started, except for the first time.
void HomeController::OfferGameMode() {
  if (GameOnManager::showPopupGameMode && AnalyticsManager::Instance()->LaunchCount() >= kOfferedFromLaunch)
    PopupQueue::Add(PopupQueue::Turn::GameMode, IfAlive(this, [this] { AskForGameMode(); }));
}

void HomeController::AskForGameMode() {
  // The conditions are tested when the popup's turn comes, not when it is queued, since they may
  // change during the wait. A null manager doesn't lead here, because only information that came
  // from it gets as far as OfferGameMode.
  const auto profile = Own::Profile();
  const auto& tournament = gameOnManager->currentTournamentInfo;
  // The required level itself is enough. The null tests must stand before the members they
  // protect.
  const bool hasChoice = profile && profile->Progress.CurrentLevel >= GameOnManager::requiredLevel &&
                         tournament && tournament->IsRunning() && !tournament->IsTooLate();
  if (!hasChoice) return;
  // Cleared only when the popup is about to be shown, so a player who doesn't qualify yet can
  // still get the offer later.
  GameOnManager::showPopupGameMode = false;
  ShowPopup<PopupGameModeView>([this](PopupGameModeView& popup) {
    popup.gameOnManager = gameOnManager;
    popup.photonConnection = photonConnection;
  });
}

// --- the tournament's prizes ---

void HomeController::ShowNextTournamentItem() {
  // Wraps around: with three prizes, 2 is followed by (2 + 1) % 3 = 0. The test for an empty list
  // also prevents a division by zero.
  if (!prizes.empty()) ShowPrize((shownPrize + 1) % prizes.size());
}

void HomeController::ShowPrize(std::size_t number) {
  shownPrize = number;
  // With no prizes, even number 0 is out of range, and the widget isn't told anything.
  if (number < prizes.size()) OnUpdateTournamentRewardsItem.Raise(prizes[number]);
}

// --- the player's rank ---

void HomeController::OnLeaderboardInfoUpdated(const GameOnManager::MaybeLeaderboard& info) {
  // Decides what OnTournamentLeaderboardBtnClick opens; the badge gets the same pointer, which may
  // be null.
  leaderboardsAvailable = info != nullptr;
  View().badge->Show(info.get());
}

void HomeController::OnTournamentLeaderboardBtnClick() {
  // The cast drops the popup that ShowPopup returns, as this method returns nothing.
  if (!leaderboardsAvailable) return static_cast<void>(ShowPopup<PopupTournamentBecomeMember>());
  MenuPages::Of(*this)->Open<LeaderboardsTournamentController>();
}
void HomeController::OnTournamentRewardsBtnClick() {
  ShowPopup<PopupTournamentRewardsView>();
}
void HomeController::OnTournamentInfoBtnClick() {
  ShowPopup<PopupTournamentInfoView>();
}

// --- entering and leaving a tournament ---

// Works even if the tournament can't be reached any more: players must always be able to leave it.
void HomeController::OnGameModeBtnClick() {
  TournamentEntry::Press(gameOnManager, photonConnection);
}
