/*
 * Builds rows for one invitation or a list of friend requests, and wakes or hides the stack around
 * them. An invitation without a list takes two passes: Show has AskForInviter fetch the host, and
 * the answer calls Show again with a list of that one player. Wake and OnClose share fadeOut, so
 * that a row added during a fade-out keeps the stack open.
 */
#include "game/menu/squad/notification_stack.h"

#include "engine/sound/audio_source.h"
#include "engine/ui/widget_animator.h"
#include "game/account/own.h"
#include "game/menu/squad/lobby_popups.h"
#include "game/menu/squad/match_lobby.h"
#include "game/menu/squad/notification_item.h"

namespace {

// More would overlap the bar at the top; the last row is reserved for an invitation.
constexpr int kMostRows = 5;

}

void PopupNotificationView::Show(const std::optional<PlayFabLogin::FriendList>& list,
                                 const PlayFabLogin::MaybeInvitation& invitation,
                                 MatchLobbyController* lobby) {
  if (invitation) {
    const auto* region = PopupManager::Instance()->GetRegisteredPopup<PopupMatchRegionView>();
    // Both checks run again on the second pass. If two lookups for the same host overlap, the
    // later answer finds the first row and adds nothing.
    if ((region && region->Owner().ActiveSelf()) || IsShown(invitation->inviter)) return;
    if (!list) return AskForInviter(invitation->inviter, lobby);
  }
  if (!list || list->empty()) return;
  Wake();
  for (const auto& player : *list) {
    auto& row = *Instantiate(*notificationItemTemplate, content.Get()).Get<NotificationItem>();
    row.UpdateView(*this, player, invitation, lobby);
  }
}

bool PopupNotificationView::IsShown(const std::string& inviter) const {
  // Skips rows that are ending, so that they can't block a new one. Friend requests have an empty
  // Inviter(), so "" finds them.
  return std::ranges::any_of(content->GetAllBelow<NotificationItem>(),
                             [&](const auto* row) { return !row->Ending() && row->Inviter() == inviter; });
}

// The invitation may have ended or been replaced before the answer arrives.
void PopupNotificationView::AskForInviter(const std::string& inviter, MatchLobbyController* lobby) {
  const auto answered = [this, inviter, lobby = Ref(lobby)](const auto& player) {
    const auto held = Own::Login().Invitation();
    if (player && held && held->inviter == inviter && lobby && !lobby->Started())
      Show(PlayFabLogin::FriendList{*player}, held, lobby.Get());
  };
  if (!inviter.empty()) Own::Login().GetAnotherAccountInfo({}, inviter, IfAlive(this, answered));
}

void PopupNotificationView::Wake() {
  Owner().SetActive(true);
  // With fadeOut cleared, a late OnFadeOutEnded does nothing instead of hiding the new rows.
  if (std::exchange(fadeOut, false)) Get<WidgetAnimator>()->Rebind();
  Get<AudioSource>()->Play();
}

int PopupNotificationView::NotificationCount() const {
  const auto& rows = content->Children();
  return static_cast<int>(std::ranges::count_if(rows, [](const auto* row) { return !row->Ending(); }));
}

int PopupNotificationView::RoomForRequests() const {
  // With 3 rows, 5 - 1 - 3 leaves room for one request; with 5 rows, -1 becomes 0.
  return std::max(0, kMostRows - 1 - NotificationCount());
}

void PopupNotificationView::OnClose() {
  fadeOut = true;
  Get<WidgetAnimator>()->SetTrigger("FadeOut");
}

void PopupNotificationView::OnFadeOutEnded() {
  if (std::exchange(fadeOut, false)) Owner().SetActive(false);
}
