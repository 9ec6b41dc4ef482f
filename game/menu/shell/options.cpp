/*
 * Runs the options and their first page. Enabling the options hides the menu's first page and
 * shows their own; disabling them reverses this. A back press goes to an open inner page first and
 * closes the options only if there is none. From their first page the player opens the inner
 * pages, the profile or the tutorial, switches notifications, or writes to the support in a mail
 * filled with facts about application, device and account.
 */
#include "game/menu/shell/options.h"

#include "engine/base/clock.h"
#include "engine/base/text.h"
#include "engine/scene/application.h"
#include "engine/storage/settings.h"
#include "game/backend/account/playfab_manager.h"
#include "game/framework/platform/apps_configuration.h"
#include "game/framework/platform/platform_util.h"
#include "game/framework/platform/push_manager.h"
#include "game/framework/services/localization.h"
#include "game/match/main_scene_connection.h"
#include "game/menu/shell/background.h"
#include "game/menu/shell/home.h"
#include "game/menu/shell/menu_hud.h"
#include "game/menu/social/profile.h"
#include "services/device/device.h"

static constexpr const char* kAllowed = "isAllowNotification";

// --- the options as a whole ---

void OptionsController::_OnEnable() {
  OptionsView& view = View();
  view._homeController->Owner().SetActive(false);
  view._backgroundCanvas->OnCommonShowClick();
  // An inner page that was still open when the options closed would otherwise appear again along
  // with the first one.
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
  // Only one level closes per press: an active inner page handles its own back button, and the
  // options stay open.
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
  // Goes through the back handler, which closes the options as long as no inner page is active.
  // That brings back the menu's first page before the profile opens.
  options.OnBtnBackClick();
  profile->Owner().SetActive(true);
  profile->PreviousPage = &options.Owner();
}

void OptionsMainController::OnBtnTutorClick() {
  Owner().Root().Get<MainSceneConnection>()->LoadTutor();
}

void OptionsMainController::OnSwitchNotification(bool state) {
  View().notification.SetActive(state);
  // Only switching off writes the setting here; switching on is left to the push manager.
  if (state) {
    PushManager::Instance()->AllowNotifications();
  } else {
    Settings::SetInt(kAllowed, 0);
  }
}

// --- the letter to the support ---

// As the device says it, with the whole hours between it and UTC.
static std::string LocalTime() {
  const DateTime now = Clock::Shared().Utc(), local = Clock::Shared().Local();
  // At 14:00 local time and 12:00 UTC, the text ends in "14:00 UTC+2".
  return local.ToText("yyyy-MM-dd HH:mm") + " UTC+" + ToText(static_cast<int>((local - now).TotalHours()));
}

static std::string WhoWrites() {
  const PlayFabLogin& login = PlayFabManager::Instance()->PlayFabLogin();
  // Without a login there is no name to fill in, so the letter asks the writer for it.
  if (!login.LoggedInUserInfo) return "[Please, enter your nickname here]\n";
  return "Nickname: " + login.LoggedInUserInfo->displayName +
         "\nSystemTag: " + login.LoggedInUserInfo->playFabId + "\n";
}

void OptionsMainController::OnBtnCustomerClick() {
  const auto* texts = Localization::Instance();
  // The order of the arguments is part of the contract with every translation of the subject:
  // name, version, language, service id. A locale such as "en-US" gives "EN".
  const std::string subject =
      Format(texts->GetValueByKey("email_subject"), Application::Name(), Application::VersionText(),
             ToUpper(texts->Locale().substr(0, 2)), AppsConfiguration::RES_SERVICE_ID);
  const DeviceFacts& device = Device::Facts();
  const std::string body = Format(texts->GetValueByKey("email_template"), device.model,
                                  device.operatingSystem, device.languageName, LocalTime());
  PlatformUtil::ETShowMailComposer(AppsConfiguration::SUPPORT_EMAIL, subject, body + WhoWrites());
}
