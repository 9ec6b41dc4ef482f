/*
 * Finds a player's seat among the squad's three guest sockets, and drives the widget that shows
 * one place. The lobby fills the widget through UpdateView and UpdateStatus. A kick-out asks the
 * backend to free the seat, tells the removed player through SquadRoomWatch, and then holds off
 * view updates until the answer arrives.
 */
#include "game/menu/squad/squad_member_item.h"

#include "engine/ui/text.h"
#include "game/account/own.h"
#include "game/menu/parts/player_profile.h"
#include "game/menu/squad/squad_room_watch.h"

std::array<std::optional<PlayFabLogin::PlayerInvitation::PlayerSocket>, 3> SocketsOf(
    const PlayFabLogin::PlayerInvitation& squad) {
  // The order is a contract: the index is the seat number, which OnKickOutButtonClick turns back
  // into a socket flag.
  return {squad.socket1, squad.socket2, squad.socket3};
}

int SeatOf(const std::string& playFabId, const PlayFabLogin::PlayerInvitation& squad) {
  const auto sockets = SocketsOf(squad);
  const auto seat = std::find_if(sockets.begin(), sockets.end(), [&playFabId](const auto& socket) {
    return socket && socket->playFabId == playFabId;
  });
  return seat == sockets.end() ? -1 : static_cast<int>(seat - sockets.begin());
}

bool HasJoined(const std::string& playFabId, const PlayFabLogin::PlayerInvitation& squad) {
  const int seat = SeatOf(playFabId, squad);
  // The seat is checked first, because -1 would become a huge index. A seat that was found always
  // holds a socket.
  return seat >= 0 && SocketsOf(squad)[static_cast<std::size_t>(seat)]->state == "accepted";
}

void SquadMemberItem::SetIsActive(bool active) {
  activeState->SetActive(active);
  inactiveState->SetActive(!active);
}

void SquadMemberItem::UpdateView(const SquadMemberItemInfo& info) {
  // An update based on the squad's earlier state would otherwise show the removed player again.
  if (waitingForReset) return;
  playFabId = info.PlayFabId;
  SetIsActive(info.IsActive);
  nickNameText->text = info.face.name;
  ShowKillSign(killsignIcon, info.face.killSign, info.face.killSignColor);
  ShowProfilePicture(info.face.picture, fbProfilePicture, fbProfilePictureMask, killsignIcon);
  btnKickOut->SetActive(info.showKickOutButton);
}

void SquadMemberItem::UpdateStatus(const Ref<SceneObject>& status) {
  // Compares references, so an object other than these three would hide them all.
  for (const auto& each : {statusWaiting, statusBusy, statusReady}) each->SetActive(each == status);
}

void SquadMemberItem::OnMoreOptionsClick() {
  ShowPlayerProfile(playFabId);
}

// Does nothing unless the player is the host.
void SquadMemberItem::OnKickOutButtonClick() {
  PlayFabLogin& login = Own::Login();
  const auto& squad = login.LastInvitation();
  if (!squad || squad->inviter != Own::Id()) return;
  const int seat = SeatOf(playFabId, *squad);
  const auto answered = IfAlive(this, [this] { OnReset(); });
  // Exactly one flag is set: seat 1 gives false, true, false. If no request can be sent, the place
  // stays as it is.
  if (seat < 0 ||
      !login.ResetInvitation(false, seat == 0, seat == 1, seat == 2, answered, false, false, squad->inviter))
    return;
  SquadRoomWatch::SendAway(playFabId);
  waitingForReset = true;
  SetIsActive(false);
}
