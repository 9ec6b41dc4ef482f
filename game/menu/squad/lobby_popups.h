// What is asked and told around the squad's page.
#pragma once

#include "game/menu/parts/confirm_popups.h"
#include "services/rooms/room_info.h"

class MatchLobbyController;

// Before the player leaves his squad.
class PopupQuitLobbyView : public AskingPopupView {
 public:
  Ref<MatchLobbyController> matchLobby;
  Ref<SceneObject> hostText, aloneText, guestText;  // a host ends it for all, if there are others

 protected:
  void WhenEnabled() override;
};

// Before the host starts without those who haven't answered yet.
class PopupGuestsNotReadyView : public AskingPopupView {};

// The host has gone, or his room.
class PopupMatchCanceledView : public HidingPopupView {};

// The host plays in another region: the player goes there, or declines.
class PopupMatchRegionView : public HidingPopupView {
 public:
  Ref<Text> curRegionCode, nextRegionCode;
  std::string inviter;

  void Show(Region current, Region next, MatchLobbyController* lobby);
  void OnChangeButtonClick();
  void OnCancelButtonClick();

 protected:
  void WhenEnabled() override;

 private:
  void OnJoinedLobby();
  void OnAcceptInvitationResult();

  Region nextCode = Region::none;
  Ref<MatchLobbyController> matchLobby;
  Ref<MainSceneConnection> mainSceneConnection;
};
