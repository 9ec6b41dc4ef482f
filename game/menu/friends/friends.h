// Friends, recent teams, the search for others, and who is blocked.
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
  Ref<TabsController> tabsController;  // between the four lists
  Ref<SceneObject> blackListBottomMenu, commonBottomMenu;
  Ref<SceneObject> recentTeamsTabNotification;

 protected:
  void _OnEnable() override;

 private:
  void OnInviteFriendsBtn();
  void OnTabToggleEnded(const Ref<SceneObject>& tab);
  void TakeNoticeOfRecentPlayers();
  void HidePending();  // after an action, whatever came of it
};
