// The menu's loaders.
#include "engine/time/time.h"
#include "game/hub/loading.h"
#include "game/hub/main_scene_connection.h"
#include "game/match/loading_match.h"
#include "game/menu/shell/menu_hud.h"
#include "game/menu/shell/sidebar.h"
#include "game/menu/welcome/first_visit.h"
#include "game/tournament/game_on_manager.h"

namespace {

constexpr float kShortestLoading = 2.5f;  // seconds: no loader only flashes up
constexpr const char* kEndLoading = "EndLoading";

template <class T>
T* Popup() {
  return PopupManager::Instance()->GetRegisteredPopup<T>();
}

}

std::array<Ref<SceneObject>, 4> MainSceneConnection::Loaders() const {
  return {LoadingPrefab, LoadingMatchPrefab, LoadingGameModeEndPrefab, LoadingGameModeStartPrefab};
}

bool MainSceneConnection::IsLoaderShown() const {
  const auto loaders = Loaders();
  return std::any_of(loaders.begin(), loaders.end(),
                     [](const auto& loader) { return loader && loader->ActiveSelf(); });
}

void MainSceneConnection::HideLoaders() {
  for (const auto& loader : Loaders()) {
    if (loader) loader->SetActive(false);
  }
}

// As it is made: its first picture is drawn before anything starts. A sleeping hub would never uncover it.
void MainSceneConnection::CoverMenu() {
  if (IsDisconnected || !Enabled()) return;
  if (showGameModeLoading) {
    ShowGameModeLoading(false);
  } else {
    // Zero is no map number, so this shows the plain loader.
    ShowLoading(0);
  }
}

void MainSceneConnection::ShowLoading(int mapNumber) {
  // Maps count from 1: with three scenes, 1 to 3 show the previews at index 0 to 2, while 0 or 4
  // gets the plain loader.
  if (mapNumber < 1 || mapNumber > std::ssize(m_scenes)) {
    LoadingPrefab->SetActive(true);
  } else {
    LoadingMatchPrefab->Get<LoadingMatch>()->ShowLoading(m_scenes[mapNumber - 1].m_Preview);
  }
  loadingTimeStarted = Time::Now();
}

// Leaves loadingTimeStarted alone, so the shortest time still counts from the earlier start.
void MainSceneConnection::ShowLoading(bool state, bool main) {
  LoadingPrefab->SetActive(state);
  if (state) LoadingPrefab->Get<Loading>()->ShowLoading(main);
}

void MainSceneConnection::ShowGameModeLoading(bool start) {
  showGameModeLoading = start;
  (start ? LoadingGameModeStartPrefab : LoadingGameModeEndPrefab)->Get<LoadingGameMode>()->ShowLoading();
  loadingTimeStarted = Time::Now();
}

void MainSceneConnection::HideLoading() {
  if (gameOnManager && gameOnManager->StartGameOn()) return;  // it asks again when it is done
  // Repeated calls are harmless: a countdown that is already running is not started again.
  if (IsLoaderShown() && !TimerRuns(kEndLoading)) EndLoadingSoon();
}

void MainSceneConnection::LeaveMenu(std::function<void()> how) {
  // A loader that is already up stays, and the time it has been shown counts towards the shortest
  // time.
  if (!IsLoaderShown()) ShowLoading(currentMatchId);
  wayOut = std::move(how);
  EndLoadingSoon();
}

void MainSceneConnection::EndLoadingSoon() {
  const auto shown = static_cast<float>(Time::Now() - loadingTimeStarted);
  // A loader shown for 1 second stays another 1.5. From 2.5 seconds on, no waiting time is left.
  StartTimer(kEndLoading, kShortestLoading - shown, 0, &MainSceneConnection::EndLoading);
}

void MainSceneConnection::EndLoading() {
  // Emptying wayOut before the call makes it run only once. Returning here keeps the loader up
  // while the menu is left.
  if (const auto leave = std::exchange(wayOut, {})) return leave();
  // The loaders go before OnMenuShown is raised, so a listener that asks IsIdle is not told that
  // one is still showing.
  HideLoaders();
  _menuHUDController->View().UpdatePlayerInfo();
  OnMenuShown.Raise();
}

void MainSceneConnection::ShowPending(bool state) {
  // While isAccepting is set, a call with false does not close the popup.
  if (auto* popup = Popup<PopupPending>()) popup->Owner().SetActive(state || isAccepting);
}

// --- whether he is busy ---

// Whoever is new answers for himself first: his consent, and a name.
bool MainSceneConnection::IsBeingAsked() const {
  return _namePopupController->Owner().ActiveSelf() ||
         _protectionRegulationPopupController->Owner().ActiveSelf();
}

bool MainSceneConnection::IsIdle() const {
  const auto& sidebar = _menuHUDController->View()._sidebarMenuController;
  // A missing sidebar counts as closed. Besides an open menu, being idle takes that no loader or
  // first question is showing, no room is being checked and no match is being entered.
  return _menuHUDController->Owner().Active() && !(sidebar && sidebar->Owner().ActiveSelf()) &&
         !IsLoaderShown() && !IsBeingAsked() && !RoomIsCheking && !enterMatch;
}
