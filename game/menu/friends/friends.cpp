#include "game/menu/friends/friends.h"

#include "engine/storage/files.h"
#include "engine/storage/picture.h"
#include "game/backend/account/own.h"
#include "game/backend/account/playfab_manager.h"
#include "game/framework/platform/apps_configuration.h"
#include "game/framework/screens/navigation.h"
#include "game/framework/services/localization.h"
#include "game/hub/main_scene_connection.h"
#include "services/device/dialogs.h"

void FriendsController::_OnEnable() {
  View().OnBtnInviteFriendsClickEvent.Hear(this, &FriendsController::OnInviteFriendsBtn);
  tabsController->OnTabToggleEnded.Hear(this, &FriendsController::OnTabToggleEnded);
  tabsController->ToggleFirst();
  auto& login = Own::Login();
  for (auto* result : {&login.OnRemoveFriendResult, &login.OnBlockFriendResult, &login.OnAcceptFriendResult,
                       &login.OnAddFriendResult})
    result->Hear(this, &FriendsController::HidePending);
  const auto profile = Own::Profile();
  recentTeamsTabNotification->SetActive(profile && profile->Progress.HasNewRecentPlayers);
}

void FriendsController::OnTabToggleEnded(const Ref<SceneObject>& tab) {
  const bool isBlackList = tab->name == "BlackList";
  blackListBottomMenu->SetActive(isBlackList);
  commonBottomMenu->SetActive(!isBlackList);
  if (tab->name == "MainList") tab->GetBelow<TabsController>(true)->ToggleFirst();
  if (tab->name == "RecentTeams") TakeNoticeOfRecentPlayers();
}

void FriendsController::TakeNoticeOfRecentPlayers() {
  const auto profile = Own::Profile();
  if (!profile || !std::exchange(profile->Progress.HasNewRecentPlayers, false)) return;
  recentTeamsTabNotification->SetActive(false);
  PlayFabManager::Instance()->SetUserData("Progress", JsonText(profile->Progress), true);
}

void FriendsController::HidePending() {
  if (auto* hub = Owner().Root().Get<MainSceneConnection>()) hub->ShowPending(false);
}

void FriendsController::OnInviteFriendsBtn() {
  if (!inviteFriendBanner)
    return Log::Warning("FriendsController.OnInviteFriendsBtn() inviteFriendBanner == null");
  const std::string title = Localization::GetValue("product_name", {});
  const Files::Path banner = Files::CacheFolder() / (title + " Banner.png");
  Files::Write(banner, inviteFriendBanner->ToPng());
  const std::string link = AppsConfiguration::INVITATION_URL;
  const std::string text = Localization::GetValue("Let's play this kestrun shooter! ", {});
  Device::Share(title, link.empty() ? text : text + "\n" + link, banner);
}
