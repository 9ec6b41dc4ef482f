/*
 * Quits the application on request and offers screen recording only where its API is available.
 */
#include "game/menu/shell/sidebar.h"

#include "engine/scene/application.h"
#include "game/widgets/replay_kit.h"

void SidebarMenuView::OnBtnQuitClick() {
  Application::Quit();
}

void SidebarMenuController::_OnEnable() {
  View().btnReplayKit->SetActive(ReplayKitManager::Instance()->APIAvailable());
}
