// The popups about gathering a squad.
#pragma once

#include "game/menu/parts/confirm_popups.h"
#include "services/rooms/room_info.h"

class MainSceneConnection;
class MatchLobbyController;

// Asks the player before they leave their squad.
class PopupQuitLobbyView : public AskingPopupView {
 public:
  Ref<MatchLobbyController> matchLobby;
  // Only one is shown: hostText to a host with guests, who would end the squad for all, aloneText to a host
  // without guests, guestText to a guest.
  Ref<SceneObject> hostText, aloneText, guestText;

 protected:
  void WhenEnabled() override;
};

// Asks the host before starting without the guests who haven't answered yet.
class PopupGuestsNotReadyView : public AskingPopupView {};

// Says that the squad is over because its host has left.
class PopupMatchCanceledView : public HidingPopupView {};

// Shown when the host plays in another region. The player can switch to it or decline.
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
