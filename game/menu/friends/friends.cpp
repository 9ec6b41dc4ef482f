/*
 * Switches the parts of the friends' page that depend on the open tab, and shares the invitation
 * link. It also ends the pending display that a row's action starts, by listening to the results
 * of these actions. The mark for new recent players comes from the own profile and is cleared
 * there once their tab is opened.
 */
#include "game/menu/friends/friends.h"

#include "game/account/own.h"
#include "game/account/playfab_manager.h"
#include "game/framework/platform/apps_configuration.h"
#include "game/framework/platform/platform_util.h"
#include "game/framework/texts/localization.h"
#include "game/menu/hub/main_scene_connection.h"
#include "game/widgets/navigation.h"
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
  // The main list has tabs of its own, which go back to the first one each time it is opened.
  if (tab->name == "MainList") tab->GetBelow<TabsController>(true)->ToggleFirst();
  if (tab->name == "RecentTeams") TakeNoticeOfRecentPlayers();
}

void FriendsController::TakeNoticeOfRecentPlayers() {
  const auto profile = Own::Profile();
  // Tests and clears the flag in one step, so opening the tab again saves nothing. The flag must
  // be cleared before the save below, which writes the whole Progress.
  if (!profile || !std::exchange(profile->Progress.HasNewRecentPlayers, false)) return;
  recentTeamsTabNotification->SetActive(false);
  PlayFabManager::Instance()->SetUserData("Progress", JsonText(profile->Progress), true);
}

void FriendsController::HidePending() {
  if (auto* hub = Owner().Root().Get<MainSceneConnection>()) hub->ShowPending(false);
}

void FriendsController::OnInviteFriendsBtn() {
  const std::string title = Localization::GetValue("product_name", {});
  const std::string& link = AppsConfiguration::INVITATION_URL;
  if (link.empty()) return PlatformUtil::ShowAlert(title, Localization::GetValue("friends_need_server", {}));
  Device::Share(title, Localization::GetValue("Let's play this kestrun shooter! ", {}) + "\n" + link);
}
