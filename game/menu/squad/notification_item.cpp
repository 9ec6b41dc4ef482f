#include "game/menu/squad/notification_item.h"

#include "engine/base/text.h"
#include "engine/scene/find.h"
#include "engine/ui/text.h"
#include "game/account/own.h"
#include "game/menu/hub/main_scene_connection.h"
#include "game/menu/hub/popup_queue.h"
#include "game/menu/squad/lobby_popups.h"
#include "game/menu/squad/match_lobby.h"
#include "game/menu/squad/notification_stack.h"
#include "services/rooms/client.h"

namespace {

// After that, a friend request can only be answered on the friends page.
constexpr float kRequestSeconds = 15;

}

void NotificationItem::UpdateView(PopupNotificationView& popup, const PlayFabLogin::PlayFabFriendInfo& player,
                                  const PlayFabLogin::MaybeInvitation& squad, MatchLobbyController* lobby) {
  popupNotification = &popup;
  matchLobby = lobby;
  invitation = squad;
  inMatch->SetActive(squad.has_value());
  inFriends->SetActive(!squad);
  (squad ? inMatchPlayerNickName : inFriendsPlayerNickName)->text = player.Name;
  (squad ? inMatchPlayerFBIcon : inFriendsPlayerFBIcon)->SetActive(player.isFBFriend);
  if (squad) {
    regionName->text = ToUpper(squad->region);
  } else {
    FriendPlayFabId = player.PlayFabId;
    StartTimer("OnNotificationTimeOut", kRequestSeconds, 0, &NotificationItem::OnNotificationTimeOut);
  }
}

void NotificationItem::CloseLast() {
  if (popupNotification->NotificationCount() <= 1) popupNotification->OnClose();
}

// --- an invitation ---

bool NotificationItem::IsHeld() const {
  const auto& held = Own::Login().Invitation();
  return held && held->inviter == invitation->inviter && (held->socket1 || held->socket2 || held->socket3);
}

void NotificationItem::EachFrame() {
  if (invitation && !timeOut && !IsHeld()) OnNotificationTimeOut();
}

void NotificationItem::OnAcceptInvitationIntoTheMatchButtonClick() {
  CloseLast();
  if (!matchLobby->Started()) AcceptInvitation();
  Destroy(&Owner());
}

void NotificationItem::AcceptInvitation() {
  PopupManager::Instance()->CloseAllPopups();
  // The message may be about this same squad, which the player has just left.
  PopupQueue::Drop(PopupQueue::Turn::LeftSquad);
  const Region own = Rooms::PreferredRegion();
  const Region next = EnumFrom<Region>(invitation->region).value_or(own);
  auto* popup = PopupManager::Instance()->GetRegisteredPopup<PopupMatchRegionView>();
  if (next == own) {
    if (auto* hub = Owner().Root().Get<MainSceneConnection>()) hub->AcceptInvitation(invitation->inviter);
  } else if (popup) {
    popup->inviter = invitation->inviter;
    popup->Show(own, next, matchLobby.Get());
  }
}

void NotificationItem::OnRejectInvitationIntoTheMatchButtonClick() {
  CloseLast();
  TurnDown();
}

// Removes the row when the refusal has been answered, or immediately if it can't be sent.
void NotificationItem::TurnDown() {
  timeOut = true;
  auto* hub = Owner().Root().Get<MainSceneConnection>();
  auto answered = IfAlive(this, [this] { Destroy(&Owner()); });
  if (!hub || !hub->ResetInvitation(answered, matchLobby && matchLobby->Owner().ActiveSelf())) answered();
}

// --- a friend request ---

void NotificationItem::OnAcceptInvitationInFriendsButtonClick() {
  CloseLast();
  Own::Login().AcceptFriend(FriendPlayFabId, true);
  Destroy(&Owner());
}

void NotificationItem::OnRejectInvitationInFriendsButtonClick() {
  CloseLast();
  Own::Login().DropRequest(FriendPlayFabId, true);
  Destroy(&Owner());
}

// --- no answer ---

// Another invitation may have replaced this one. Makes sure that it isn't declined by mistake.
void NotificationItem::OnNotificationTimeOut() {
  timeOut = true;
  CloseLast();
  const auto& held = Own::Login().Invitation();
  if (invitation && held && held->inviter == invitation->inviter) return TurnDown();
  Destroy(&Owner());
  // If several requests expire together, only the last one reloads the friends list.
  if (!invitation && !popupNotification->IsShown({})) Own::Login().GetFriendsList({}, {}, false);
}
