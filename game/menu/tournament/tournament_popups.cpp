/*
 * Drives the popups around a tournament: descriptions, countdowns, battles and changes of mode. In
 * the waiting popup and its locked variant, an update picks the description and starts or stops a
 * timer, whose ticks read the tournament again and react when its state changes. Entering and
 * leaving both go through ModeSwitch::Start, which applies the given function to the profile's
 * tournament data. The manager and the connection come from whoever shows the popup and may be
 * missing.
 */
#include "game/menu/tournament/tournament_popups.h"

#include "engine/storage/settings.h"
#include "engine/ui/text.h"
#include "game/account/analytics/analytics_manager.h"
#include "game/account/own.h"
#include "game/account/playfab_manager.h"
#include "game/match/rules/utility_helper.h"
#include "game/menu/hub/main_scene_connection.h"
#include "game/menu/tournament/mode_switch.h"
#include "game/menu/tournament/tournament_results.h"

namespace {

constexpr const char* kTimer = "GameModeActiveTimer";

}

// --- no tournament is running ---

void PopupNextTournamentSoonView::WhenEnabled() {
  HidingPopupView::WhenEnabled();
  if (gameOnManager)
    gameOnManager->OnTournamentInfoUpdated.Hear(this, &PopupNextTournamentSoonView::OnTournamentInfoUpdated);
  // Draws the present state at once instead of waiting for the next update. The call is virtual,
  // so the locked popup gets its own version.
  OnTournamentInfoUpdated(Offered());
}

void PopupNextTournamentSoonView::WhenDisabled() {
  StopCountdown();
  HidingPopupView::WhenDisabled();
}

GameOnManager::MaybeTournament PopupNextTournamentSoonView::Offered() const {
  return gameOnManager ? gameOnManager->currentTournamentInfo : nullptr;
}
void PopupNextTournamentSoonView::StartCountdown() {
  // The timer gets a pointer to a virtual method, so in the locked popup it runs the override,
  // which doesn't enter the tournament.
  StartTimer(kTimer, 0, 1, &PopupNextTournamentSoonView::GameModeActiveTimer);
}
void PopupNextTournamentSoonView::StopCountdown() {
  StopTimer(kTimer);
}

void PopupNextTournamentSoonView::OnTournamentInfoUpdated(const GameOnManager::MaybeTournament& tournament) {
  // Stops first, because an update may withdraw the announced tournament and leave nothing to
  // count down to.
  StopCountdown();
  const bool isAnnounced = tournament && tournament->IsToCome();
  descriptionIn->SetActive(isAnnounced);
  descriptionSoon->SetActive(!isAnnounced);
  if (isAnnounced) StartCountdown();
}

void PopupNextTournamentSoonView::GameModeActiveTimer() {
  const auto tournament = Offered();
  if (!tournament) return;
  if (tournament->IsToCome()) {
    countdown->text = kv_UtilityHelper::GetTimeFormatD(tournament->UntilStart());
    return;
  }
  // The start has come. Without this stop, each further tick would ask for the switch again.
  StopCountdown();
  // Capturing by reference works because ModeSwitch::Start calls this before it returns; it
  // doesn't keep it for later.
  const auto join = [&](PlayerSettingsData::TournamentData& data) {
    data.currentTournament = tournament->tournamentId;
    data.dateEnd = static_cast<double>(tournament->dateEnd.UnixMilliseconds());
  };
  // Missing metadata gives an empty list, which AllowedLoadout takes as no restriction.
  ModeSwitch::Start(photonConnection, join,
                    tournament->metadata ? tournament->metadata->unlockedUniverses : std::vector<int>());
}

// --- the level ---

void PopupTournamentLockedView::WhenEnabled() {
  // This already picks the description through the overridden handler, so only the two levels
  // remain to be filled in.
  PopupNextTournamentSoonView::WhenEnabled();
  const auto profile = Own::Profile();
  tournamentCurrentLevel->text = ToText(profile ? profile->Progress.CurrentLevel : 0);
  tournamentRequiredLevel->text = ToText(GameOnManager::requiredLevel);
}

void PopupTournamentLockedView::ShowOnly(const Ref<SceneObject>& description) {
  // Compares references, so exactly the given description is active and the other two are hidden.
  for (const auto& one : {descriptionSoon, descriptionIn, descriptionLive})
    one->SetActive(one == description);
}

void PopupTournamentLockedView::OnTournamentInfoUpdated(const GameOnManager::MaybeTournament& tournament) {
  StopCountdown();
  // A tournament that is over counts like none at all: the next start is unknown.
  if (!tournament || tournament->IsOver()) return ShowOnly(descriptionSoon);
  ShowOnly(tournament->IsToCome() ? descriptionIn : descriptionLive);
  StartCountdown();
}

void PopupTournamentLockedView::GameModeActiveTimer() {
  const auto tournament = Offered();
  if (!tournament) return;
  // Follows the tournament through its stages while the popup is open: time until the start, then
  // the live description with the time until the end, then closing.
  if (tournament->IsToCome()) {
    countdown->text = kv_UtilityHelper::GetTimeFormatD(tournament->UntilStart());
  } else if (tournament->IsOver()) {
    Close();
  } else {
    ShowOnly(descriptionLive);
    liveCountdown->text = kv_UtilityHelper::GetTimeFormatD(tournament->UntilEnd());
  }
}

void PopupTournamentUnlockedView::WhenEnabled() {
  HidingPopupView::WhenEnabled();
  // Nothing in this class resets it, so Shown() stays true after the popup closes.
  shown = true;
}

// --- in a tournament ---

bool PopupTournamentInfoView::IsNeedShow() const {
  return Own::IsInTournament() && Own::Profile()->Tournament.isNeedShowPopupInfo;
}

void PopupTournamentInfoView::WhenEnabled() {
  HidingPopupView::WhenEnabled();
  const auto profile = Own::Profile();
  // Reads the flag and clears it in one step. The first opening saves the cleared flag; a later
  // one finds it false and saves nothing.
  if (!profile || !std::exchange(profile->Tournament.isNeedShowPopupInfo, false)) return;
  PlayFabManager::Instance()->SetUserData("Tournament", JsonText(profile->Tournament), true);
}

void PopupTournamentInfoView::OnBtnTournamentRewardsClick() {
  ShowPopup<PopupTournamentRewardsView>();
  Close();
}

void PopupTournamentBecomeMember::OnBtnBattleNowClick() {
  Close();
  if (photonConnection) photonConnection->BattleNow();
}

void PopupTournamentControlsView::OnGotIt() {
  Settings::SetInt("showTournamentControlsInfo", 0);
  if (photonConnection) photonConnection->BattleNow();
}

// --- the end of the tournament ---

void PopupTournamentFinishedView::OnCareerBtnClick() {
  if (!Own::Profile()) return Close();
  const auto leave = [](PlayerSettingsData::TournamentData& tournament) {
    // Copies currentTournament, so it must come before the clear below. All of this runs inside
    // ModeSwitch::Start, so a refused switch leaves the data as it was.
    ModeSwitch::KeepLastTournament(tournament);
    GameOnManager::resultsInProcess = !GameOnAPI::currentMatchId.empty();
    tournament.currentTournament.clear();
  };
  ModeSwitch::Start(photonConnection, leave);
}

void PopupTournamentExpiredView::WhenEnabled() {
  PopupTournamentFinishedView::WhenEnabled();
  // Without a manager there is no tournament to read, so neither the listener nor the timer is set
  // up.
  if (!gameOnManager) return;
  gameOnManager->OnTournamentInfoUpdated.Hear(this, &PopupTournamentExpiredView::OnTournamentInfoUpdated);
  OnTournamentInfoUpdated();
}

void PopupTournamentExpiredView::WhenDisabled() {
  StopTimer(kTimer);
  PopupTournamentFinishedView::WhenDisabled();
}

void PopupTournamentExpiredView::OnTournamentInfoUpdated() {
  StartTimer(kTimer, 0, 1, &PopupTournamentExpiredView::GameModeActiveTimer);
}

void PopupTournamentExpiredView::GameModeActiveTimer() {
  const auto tournament = gameOnManager ? gameOnManager->currentTournamentInfo : nullptr;
  if (!tournament) return;
  if (tournament->IsOver()) {
    // The next popup needs the connection too, because its career button passes it on to
    // ModeSwitch::Start.
    ShowPopup<PopupTournamentFinishedView>(
        [this](auto& popup) { popup.photonConnection = photonConnection; });
    return Close();
  }
  liveCountdown->text = kv_UtilityHelper::GetTimeFormatD(tournament->UntilEnd());
}

// --- no opponents ---

void PopupPlayersNotFoundView::WhenEnabled() {
  HidingPopupView::WhenEnabled();
  AnalyticsManager::Instance()->TrackTournamentMatchNoOpponents();
}

void PopupPlayersNotFoundView::OnBtnBattleNowClick() {
  if (auto* hub = Owner().Root().Get<MainSceneConnection>()) hub->BattleNow();
}
