// An invitation into a squad, or a friend request. It disappears when the player has answered it or it is no
// longer valid.
#pragma once

#include "engine/ui/deliberate.h"
#include "game/account/playfab_login.h"

class MatchLobbyController;
class PopupNotificationView;
class Text;

class NotificationItem : public Component {
 public:
  Ref<SceneObject> inMatch, inFriends;  // only one of them is shown
  Ref<Text> inMatchPlayerNickName, inFriendsPlayerNickName, regionName;
  Ref<SceneObject> inMatchPlayerFBIcon, inFriendsPlayerFBIcon;  // marks a friend from the social network

  void UpdateView(PopupNotificationView& popup, const PlayFabLogin::PlayFabFriendInfo& player,
                  const PlayFabLogin::MaybeInvitation& squad, MatchLobbyController* lobby);
  std::string Inviter() const { return invitation ? invitation->inviter : std::string(); }

  void OnAcceptInvitationIntoTheMatchButtonClick();
  void OnRejectInvitationIntoTheMatchButtonClick();
  void OnAcceptInvitationInFriendsButtonClick();
  void OnRejectInvitationInFriendsButtonClick();
  void OnNotificationTimeOut();

 protected:
  void WhenDisabled() override { Deliberate::WhenUncovered(); }
  void EachFrame() override;

 private:
  bool IsHeld() const;  // true if the invitation is still the current one, and the squad still has guests
  void AcceptInvitation();
  void TurnDown();
  void CloseLast();  // fades the whole stack out if this is the last row

  Ref<MatchLobbyController> matchLobby;
  Ref<PopupNotificationView> popupNotification;
  PlayFabLogin::MaybeInvitation invitation;
  std::string FriendPlayFabId;
  bool timeOut = false;
};
