// The menu's loading screens.
#include "engine/picture/screen.h"
#include "engine/time/time.h"
#include "game/account/connection_popups.h"
#include "game/match/rules/loading_match.h"
#include "game/menu/hub/first_visit.h"
#include "game/menu/hub/loading.h"
#include "game/menu/hub/main_scene_connection.h"
#include "game/menu/hub/popup_queue.h"
#include "game/menu/shell/menu_hud.h"
#include "game/menu/shell/sidebar.h"
#include "game/menu/tournament/game_on_manager.h"

namespace {

constexpr float kShortestLoading = 2.5f;  // seconds, so that loading screens don't just flash up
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

// Called by WhenCreated, so that the first frame is already covered. Does nothing while disabled, because
// then nothing would remove the loading screen.
void MainSceneConnection::CoverMenu() {
  if (IsDisconnected || !Enabled()) return;
  if (showGameModeLoading) {
    ShowGameModeLoading(false);
  } else {
    ShowLoading(0);
  }
}

// Map numbers start at 1. With three maps, 3 shows the picture of m_scenes[2], while 0 and 4 fall
// back to the general screen. Every call restarts the shortest display time.
void MainSceneConnection::ShowLoading(int mapNumber) {
  if (mapNumber < 1 || mapNumber > std::ssize(m_scenes)) {
    LoadingPrefab->SetActive(true);
  } else {
    LoadingMatchPrefab->Get<LoadingMatch>()->ShowLoading(m_scenes[mapNumber - 1].m_Preview);
  }
  loadingTimeStarted = Time::Now();
}

void MainSceneConnection::ShowLoading(bool state, bool main) {
  LoadingPrefab->SetActive(state);
  if (!state) return;
  // Comes after SetActive, because Loading chooses a picture itself when it is enabled, which
  // could otherwise replace this choice.
  LoadingPrefab->Get<Loading>()->ShowLoading(main);
  loadingTimeStarted = Time::Now();
}

void MainSceneConnection::ShowGameModeLoading(bool start) {
  // Set before the screen opens and kept across scenes: after a start, CoverMenu in the next menu
  // scene finds true, shows the end screen and thereby clears it. While it is true, Loading hides
  // itself when enabled.
  showGameModeLoading = start;
  (start ? LoadingGameModeStartPrefab : LoadingGameModeEndPrefab)->Get<LoadingGameMode>()->ShowLoading();
  loadingTimeStarted = Time::Now();
}

void MainSceneConnection::HideLoading() {
  if (gameOnManager && gameOnManager->StartGameOn()) return;  // it calls HideLoading again at its end
  // A running timer isn't restarted, so repeated calls can't prolong the screen. If no loading
  // screen is visible, nothing happens and OnMenuShown isn't raised.
  if (IsLoaderShown() && !TimerRuns(kEndLoading)) EndLoadingSoon();
}

void MainSceneConnection::LeaveMenu(std::function<void()> how) {
  if (!IsLoaderShown()) ShowLoading(currentMatchId);
  wayOut = std::move(how);
  EndLoadingSoon();
}

void MainSceneConnection::EndLoadingSoon() {
  // A screen that has been up for 1 s stays for another 1.5 s.
  const auto shown = static_cast<float>(Time::Now() - loadingTimeStarted);
  StartTimer(kEndLoading, kShortestLoading - shown, 0, &MainSceneConnection::EndLoading);
}

void MainSceneConnection::EndLoading() {
  // Emptied before the call, so that a later EndLoading shows the menu instead of leaving again.
  // The loading screen stays up while leaving.
  if (const auto leave = std::exchange(wayOut, {})) return leave();
  // Comes before OnMenuShown, so that listeners who ask IsIdle don't find a loading screen.
  HideLoaders();
  _menuHUDController->View().UpdatePlayerInfo();
  OnMenuShown.Raise();
  PopupQueue::KeepLoadingScreen();
}

void MainSceneConnection::ShowPending(bool state) {
  // To close the popup, isAccepting has to be cleared first, as ShowPopupLostConnection does.
  if (auto* popup = Popup<PopupPending>()) popup->Owner().SetActive(state || isAccepting);
}

// --- whether the player is busy ---

// True while a new player is asked for their consent or their name.
bool MainSceneConnection::IsBeingAsked() const {
  return _namePopupController->Owner().ActiveSelf() ||
         _protectionRegulationPopupController->Owner().ActiveSelf();
}

// Doesn't cover a due tournament match, so WhenPaused checks IsNextMatchDue as well.
bool MainSceneConnection::IsIdle() const {
  const auto& sidebar = _menuHUDController->View()._sidebarMenuController;
  return _menuHUDController->Owner().Active() && !(sidebar && sidebar->Owner().ActiveSelf()) &&
         !IsLoaderShown() && !IsBeingAsked() && !RoomIsCheking && !enterMatch && !isAccepting;
}
