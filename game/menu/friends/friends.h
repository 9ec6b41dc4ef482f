// The page with friends, recent teams, the search for players, and blocked players.
#pragma once

#include "game/menu/shell/menu_page.h"

class TabsController;

class FriendsView : public MenuPageView {
 public:
  Event<> OnBtnInviteFriendsClickEvent;
  void OnBtnInviteFriendsClick() { OnBtnInviteFriendsClickEvent.Raise(); }
};

class FriendsController : public MenuPageController<FriendsView> {
 public:
  Ref<TabsController> tabsController;  // switches between the page's tabs
  Ref<SceneObject> blackListBottomMenu, commonBottomMenu;
  Ref<SceneObject> recentTeamsTabNotification;

 protected:
  void _OnEnable() override;

 private:
  void OnInviteFriendsBtn();
  void OnTabToggleEnded(const Ref<SceneObject>& tab);
  void TakeNoticeOfRecentPlayers();
  void HidePending();  // called after each action, even if it failed
};
