/*
 * Opens the options on their first page and leads from there to the others. OptionsController
 * resets the pages on opening and sends the back button to an open page before it leaves the
 * options. OptionsMainController handles the events of the first page, where a button passes along
 * the page object that it opens.
 */
#include "game/menu/options/options.h"

#include "game/account/push_manager.h"
#include "game/framework/platform/service_keys.h"
#include "game/menu/hub/main_scene_connection.h"
#include "game/menu/parts/letter.h"

class PlayerProfileController;

// --- all options ---

void OptionsController::_OnEnable() {
  const OptionsView& view = View();
  // A page left open when the options were closed would otherwise appear again over the first one.
  for (const auto& page : view.pages) page->Owner().SetActive(false);
  view.optionsMainController->SetActive(true);
}

void OptionsController::OnBackBtn() {
  for (const auto& page : View().pages) {
    // Uses the page's own back handler, so leaving it this way does the same as its own button.
    if (page->Owner().Active()) return page->OnBtnBackClick();
  }
  MenuPageController::OnBackBtn();
}

// --- the first page ---

void OptionsMainController::_OnEnable() {
  OptionsMainView& view = View();
  // Read again on each opening, so the switch follows the permission and not its last position.
  view.notification.SetActive(PushManager::AreAllowed());
  view.OnBtnPageClickEvent.Hear(this, &OptionsMainController::OnBtnPageClick);
  view.OnBtnPlayerProfileClickEvent.Hear(this, &OptionsMainController::OnBtnPlayerProfileClick);
  view.OnBtnTutorClickEvent.Hear(this, &OptionsMainController::OnBtnTutorClick);
  view.OnBtnCustomerClickEvent.Hear(this, &OptionsMainController::OnBtnCustomerClick);
  view.OnSwitchNotificationEvent.Hear(this, &OptionsMainController::OnSwitchNotification);
}

void OptionsMainController::OnBtnPageClick(const Ref<SceneObject>& page) {
  // The first page stays active, so closing this page is enough to return to it.
  page->SetActive(true);
}

void OptionsMainController::OnBtnPlayerProfileClick() {
  MenuPages::Of(*this)->Open<PlayerProfileController>();
}

void OptionsMainController::OnBtnTutorClick() {
  Owner().Root().Get<MainSceneConnection>()->LoadTutor();
}

void OptionsMainController::OnSwitchNotification(bool state) {
  View().notification.SetActive(state);
  if (state) {
    PushManager::Instance()->AllowNotifications();
  } else {
    PushManager::ForbidNotifications();
  }
}

void OptionsMainController::OnBtnCustomerClick() {
  WriteLetter(Service::FeedbackMailAddress(), "email_subject");
}
