// What is asked and told around the squad's page.
#pragma once

#include "game/menu/shell/shell_popups.h"
#include "services/rooms/room_info.h"

class MatchLobbyController;

// Asks before something happens. It stays open while that runs: by this the others see that the player has
// agreed.
class AskingPopupView : public HidingPopupView {
 public:
  void Show(std::function<void()> then);

 protected:
  void Agree();

 private:
  std::function<void()> then_;
};

// Lets the player decide whether `again` runs. False when he has agreed already, or the menu has no such
// popup: then it goes on.
template <std::derived_from<AskingPopupView> Popup>
bool AskFirst(std::function<void()> again) {
  auto* popup = PopupManager::Instance()->GetRegisteredPopup<Popup>();
  if (!popup || popup->Owner().ActiveSelf()) return false;
  popup->Show(std::move(again));
  return true;
}

// Before the player leaves his squad.
class PopupQuitLobbyView : public AskingPopupView {
 public:
  Ref<MatchLobbyController> matchLobby;
  Ref<SceneObject> hostText, guestText;  // a host ends it for all

  void OnQuitButtonClick() { Agree(); }

 protected:
  void WhenEnabled() override;
};

// Before the host starts without those who haven't answered yet.
class PopupGuestsNotReadyView : public AskingPopupView {
 public:
  void OnStartButtonClick() { Agree(); }
};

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
