// One invitation into a squad, or one friend's request. It goes when it is answered or has lost its sense.
#pragma once

#include "engine/ui/costly.h"
#include "game/backend/account/playfab_login.h"

class MatchLobbyController;
class PopupNotificationView;
class Text;

class NotificationItem : public Component {
 public:
  Ref<SceneObject> inMatch, inFriends;  // one of the two shows
  Ref<Text> inMatchPlayerNickName, inFriendsPlayerNickName, regionName;
  Ref<SceneObject> inMatchPlayerFBIcon, inFriendsPlayerFBIcon;  // a friend from the social network

  void UpdateView(PopupNotificationView& popup, const PlayFabLogin::PlayFabFriendInfo& player,
                  const PlayFabLogin::MaybeInvitation& squad, MatchLobbyController* lobby);
  std::string Inviter() const { return invitation ? invitation->inviter : std::string(); }

  void OnAcceptInvitationIntoTheMatchButtonClick();
  void OnRejectInvitationIntoTheMatchButtonClick();
  void OnAcceptInvitationInFriendsButtonClick();
  void OnRejectInvitationInFriendsButtonClick();
  void OnNotificationTimeOut();

 protected:
  void WhenDisabled() override { Costly::WhenUncovered(); }
  void EachFrame() override;

 private:
  bool IsHeld() const;  // his invitation is the one that counts, and still has guests
  void AcceptInvitation();
  void TurnDown();
  void CloseLast();  // with the last row the stack fades out

  Ref<MatchLobbyController> matchLobby;
  Ref<PopupNotificationView> popupNotification;
  PlayFabLogin::MaybeInvitation invitation;
  std::string FriendPlayFabId;
  bool timeOut = false;
};
