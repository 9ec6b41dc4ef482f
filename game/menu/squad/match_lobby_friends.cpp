/*
 * Keeps the rows of players to invite and decides when each invite button shows. Status updates
 * and sent invitations both go through ActiveStateChanged, which stores the flags and refreshes
 * the button. Add gives a new row its lobby first, because the button also depends on whether the
 * squad is full.
 */
#include "game/menu/squad/match_lobby_friends.h"

#include "engine/ui/scroll_view.h"
#include "game/account/own.h"
#include "game/menu/squad/match_lobby.h"

using namespace MatchLobby;

static constexpr float kAnswerSeconds = 10;  // how long to wait for an answer before inviting again

// --- who the player is ---

void FriendItem::UpdateView(const PlayFabLogin::PlayFabFriendInfo& player, MatchLobbyController& lobby) {
  matchLobbyController = &lobby;
  ShowPlayer(player);
}

// --- whether the player can be invited ---

void FriendItem::UpdateOnlineStatus(Whereabouts where) {
  const bool online = where != Whereabouts::Offline, isPlaying = where == Whereabouts::InMatch;
  onlineStatus->SetActive(online && !isPlaying);
  inMatchStatus->SetActive(isPlaying);
  offlineStatus->SetActive(!online);
  // The row moves only when it changes between online and offline, not when a match begins or
  // ends. The new value is stored before ActiveStateChanged reads it below.
  if (std::exchange(isOnline, online) != online) {
    const auto& rows = Owner().Parent()->Children();
    const auto isOtherOnline = [this](const SceneObject* one) {
      const auto* row = one->Get<FriendItem>();
      return row && row != this && row->isOnline;
    };
    // Places the row right behind the others that are online, in either direction: with three of
    // them, it gets index 3.
    Owner().SetSiblingIndex(static_cast<int>(std::count_if(rows.begin(), rows.end(), isOtherOnline)));
  }
  // Going offline ends the waiting, so a player who returns can be invited again at once.
  ActiveStateChanged(isActive, online && waiting);
}

void FriendItem::ActiveStateChanged(bool active, bool isAsked) {
  isActive = active;
  waiting = isAsked;
  waitingForResponse->SetActive(waiting && isOnline);
  ShowInviteButton();
}

void FriendItem::ShowInviteButton() {
  btnInvite->SetActive(!isActive && isOnline && !waiting && !matchLobbyController->IsFull());
}

void FriendItem::OnInviteFriendButtonClick() {
  ++matchLobbyController->invitationAttempts;
  const std::string& room = matchLobbyController->CurrentRoomSettings.roomName;
  // If this returns false, the attempt still counts, but the row doesn't start waiting.
  if (!Own::Login().InvitePlayer(Id(), room)) return;
  ActiveStateChanged(isActive, true);
  StartTimer("StopWaiting", kAnswerSeconds, 0, &FriendItem::StopWaiting);
}

// The next status update shows the invite button again. Once the player has a place in the squad, its updates
// say whether they have answered.
void FriendItem::StopWaiting() {
  if (!isActive) waiting = false;
}

// --- the list ---

FriendItem* FriendItems::Find(const std::string& playFabId) const {
  const auto row = std::find_if(rows_.begin(), rows_.end(),
                                [&playFabId](const auto& one) { return one->Id() == playFabId; });
  return row == rows_.end() ? nullptr : row->Get();
}

FriendItem& FriendItems::Add(const PlayFabLogin::PlayFabFriendInfo& player, MatchLobbyController& lobby) {
  auto& row = *Instantiate(*friendItemTemplate, scrollRect->content.Get()).Get<FriendItem>();
  rows_.emplace_back(&row);
  row.UpdateView(player, lobby);
  // A new row already counts as offline, so this sets its signs without moving it.
  row.UpdateOnlineStatus(Whereabouts::Offline);
  emptyListHint->SetActive(false);
  return row;
}

void FriendItems::RemoveIf(const std::function<bool(const FriendItem& row)>& unwanted) {
  std::erase_if(rows_, [&unwanted](const Ref<FriendItem>& row) {
    if (!unwanted(*row)) return false;
    row->Owner().SetActive(false);  // Destroy only takes effect at the end of the frame
    Destroy(&row->Owner());
    return true;
  });
  emptyListHint->SetActive(rows_.empty());
}

bool FriendItems::AskForNextStatus() {
  if (rows_.empty()) return false;
  // RemoveIf may have shortened the list since the last call: index 5 with three rows left starts
  // again at 0.
  if (next_ >= rows_.size()) next_ = 0;
  // The index advances even if no request is sent, so one row can't hold up the rest.
  return rows_[next_++]->TryUpdateOnlineStatus();
}

void FriendItems::ScrollToStart() const {
  scrollRect->SetVerticalPosition(1);
}
