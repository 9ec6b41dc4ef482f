#include "game/menu/options/options.h"

#include "engine/storage/settings.h"
#include "game/framework/platform/apps_configuration.h"
#include "game/framework/platform/push_manager.h"
#include "game/match/main_scene_connection.h"
#include "game/menu/home/home.h"
#include "game/menu/shell/background.h"
#include "game/menu/shell/letter.h"
#include "game/menu/shell/menu_hud.h"
#include "game/menu/social/profile.h"

static constexpr const char* kAllowed = "isAllowNotification";

// --- the options as a whole ---

void OptionsController::_OnEnable() {
  OptionsView& view = View();
  view._homeController->Owner().SetActive(false);
  view._backgroundCanvas->OnCommonShowClick();
  for (const auto& page : view.pages) page->Owner().SetActive(false);
  view.optionsMainController->SetActive(true);
  view.OnBtnBackClickEvent.Hear(this, &OptionsController::OnBtnBackClick);
}

void OptionsController::_OnDisable() {
  const OptionsView& view = View();
  if (view._homeController) view._homeController->Owner().SetActive(true);
  if (view._backgroundCanvas) view._backgroundCanvas->OnHomeShowClick();
}

void OptionsController::OnBtnBackClick() {
  for (const auto& page : View().pages) {
    if (page->Owner().Active()) return page->OnBtnBackClick();
  }
  Owner().SetActive(false);
}

// --- the first page ---

void OptionsMainController::_OnEnable() {
  OptionsMainView& view = View();
  view.notification.SetActive(Settings::GetInt(kAllowed) > 0);
  view.OnBtnPageClickEvent.Hear(this, &OptionsMainController::OnBtnPageClick);
  view.OnBtnPlayerProfileClickEvent.Hear(this, &OptionsMainController::OnBtnPlayerProfileClick);
  view.OnBtnTutorClickEvent.Hear(this, &OptionsMainController::OnBtnTutorClick);
  view.OnBtnCustomerClickEvent.Hear(this, &OptionsMainController::OnBtnCustomerClick);
  view.OnSwitchNotificationEvent.Hear(this, &OptionsMainController::OnSwitchNotification);
}

void OptionsMainController::OnBtnPageClick(const Ref<SceneObject>& page) {
  page->SetActive(true);
}

// The way back from there leads here again.
void OptionsMainController::OnBtnPlayerProfileClick() {
  const auto* hub = Owner().Root().Get<MainSceneConnection>();
  const auto profile = hub->_menuHUDController->View()._playerProfileController;
  OptionsView& options = View().optionsController->View();
  options.OnBtnBackClick();
  profile->Owner().SetActive(true);
  profile->PreviousPage = &options.Owner();
}

void OptionsMainController::OnBtnTutorClick() {
  Owner().Root().Get<MainSceneConnection>()->LoadTutor();
}

void OptionsMainController::OnSwitchNotification(bool state) {
  View().notification.SetActive(state);
  if (state) {
    PushManager::Instance()->AllowNotifications();
  } else {
    Settings::SetInt(kAllowed, 0);
  }
}

void OptionsMainController::OnBtnCustomerClick() {
  WriteLetter(AppsConfiguration::SUPPORT_EMAIL, "email_subject");
}
