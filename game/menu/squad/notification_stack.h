// The invitations and friend requests that the player receives in the menu, one below the other.
#pragma once

#include "engine/scene/template.h"
#include "game/account/playfab_login.h"

class MatchLobbyController;

class PopupNotificationView : public Component {
 public:
  Ref<SceneObject> content;
  std::shared_ptr<Template> notificationItemTemplate;

  // Without an invitation, `list` contains friend requests; otherwise, it contains only the squad's host. If
  // there is an invitation but no list, this first asks the backend for the host's name.
  void Show(const std::optional<PlayFabLogin::FriendList>& list,
            const PlayFabLogin::MaybeInvitation& invitation, MatchLobbyController* lobby);

  bool IsShown(const std::string& inviter) const;  // pass "" for friend requests
  int NotificationCount() const;
  int RoomForRequests() const;  // how many more friend requests fit
  void OnClose();               // called by the last row; fades out
  void OnFadeOutEnded();        // called by the animation

 private:
  void AskForInviter(const std::string& inviter, MatchLobbyController* lobby);
  void Wake();

  bool fadeOut = false;
};
