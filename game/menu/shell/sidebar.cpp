#include "game/menu/shell/sidebar.h"

#include "engine/scene/application.h"
#include "game/menu/hub/main_scene_connection.h"
#include "game/menu/shell/menu_hud.h"
#include "game/menu/shell/menu_pages.h"
#include "game/menu/welcome/daily_bonus.h"
#include "game/widgets/replay_kit.h"

class OptionsController;

void SidebarMenuView::OnBtnQuitClick() {
  Application::Quit();
}

void SidebarMenuController::_OnEnable() {
  View().OnBtnDailyBonusClickEvent.Hear(this, &SidebarMenuController::OnBtnDailyBonusClick);
  View().OnBtnSettingsClickEvent.Hear(this, &SidebarMenuController::OnBtnSettingsClick);
  View().OnBtnTutorClickEvent.Hear(this, &SidebarMenuController::OnBtnTutorClick);
  View().OnBtnReplayKitClickEvent.Hear(this, &SidebarMenuController::OnBtnReplayKitClick);
  View().btnReplayKit->SetActive(ReplayKitManager::Instance()->APIAvailable());
}

void SidebarMenuController::OnBtnDailyBonusClick() {
  if (auto* popup = ShowPopup<PopupDailyBonusView>()) popup->OnUpdateView();
  Close();
}

void SidebarMenuController::OpenOptions() {
  MenuHUDController& hud = *Owner().Root().Get<MainSceneConnection>()->_menuHUDController;
  hud.OnHomeBtn();
  MenuPages::Of(*this)->Open<OptionsController>();
  Close();
}

void SidebarMenuController::OnBtnSettingsClick() {
  OpenOptions();
}
void SidebarMenuController::OnBtnReplayKitClick() {
  OpenOptions();
  View().replayKitController->SetActive(true);
}

void SidebarMenuController::OnBtnTutorClick() {
  Owner().Root().Get<MainSceneConnection>()->LoadTutor();
}
