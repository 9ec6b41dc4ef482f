// What others want of the player while he is in the menu: invitations into their squads, and friends'
// requests, one below the other.
#pragma once

#include "engine/scene/template.h"
#include "game/backend/account/playfab_login.h"

class MatchLobbyController;

class PopupNotificationView : public Component {
 public:
  Ref<SceneObject> content;
  std::shared_ptr<Template> notificationItemTemplate;

  // A list alone are friends' requests. An invitation alone shows once its host's name is known.
  void Show(const std::optional<PlayFabLogin::FriendList>& list,
            const PlayFabLogin::MaybeInvitation& invitation, MatchLobbyController* lobby);

  bool IsShown(const std::string& inviter) const;  // friends' requests have none
  int NotificationCount() const;
  int RoomForRequests() const;  // how many more friends' requests fit
  void OnClose();               // by the last row: fades out
  void OnFadeOutEnded();        // called by the motion

 private:
  void AskForInviter(const std::string& inviter, MatchLobbyController* lobby);
  void Wake();

  bool fadeOut = false;
};
