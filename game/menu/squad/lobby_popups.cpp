/*
 * Chooses the text of the quit question and takes the player to an inviter's region. Show stores
 * the lobby and the region that the button handlers use. The change then runs in steps: the switch
 * is requested, joining the lobby there sends the acceptance, and its result closes the popup.
 */
#include "game/menu/squad/lobby_popups.h"

#include "engine/base/text.h"
#include "engine/ui/text.h"
#include "game/account/own.h"
#include "game/menu/hub/main_scene_connection.h"
#include "game/menu/hub/region_chooser.h"
#include "game/menu/squad/match_lobby.h"

// Seconds between joining the new region's lobby and accepting the invitation.
static constexpr int kBeforeAccepting = 1;

void PopupQuitLobbyView::WhenEnabled() {
  AskingPopupView::WhenEnabled();
  hostText->SetActive(matchLobby->IsHost() && !matchLobby->IsAlone());
  aloneText->SetActive(matchLobby->IsHost() && matchLobby->IsAlone());
  guestText->SetActive(!matchLobby->IsHost());
}

// --- another region ---

void PopupMatchRegionView::Show(Region current, Region next, MatchLobbyController* lobby) {
  matchLobby = lobby;
  nextCode = next;
  curRegionCode->text = ToUpper(EnumName(current));
  nextRegionCode->text = ToUpper(EnumName(next));
  // Comes last, so the popup opens with its texts and target region already set.
  HidingPopupView::Show();
}

void PopupMatchRegionView::WhenEnabled() {
  HidingPopupView::WhenEnabled();
  mainSceneConnection = Owner().Root().Get<MainSceneConnection>();
  mainSceneConnection->OnJoinedLobbyEvent.Hear(this, &PopupMatchRegionView::OnJoinedLobby);
  Own::Login().OnAcceptInvitationResult.Hear(this, &PopupMatchRegionView::OnAcceptInvitationResult);
}

// Leaves the player's own squad first. Otherwise, its page would report that the match was cancelled.
void PopupMatchRegionView::OnChangeButtonClick() {
  if (matchLobby->Owner().ActiveSelf()) matchLobby->View().OnBtnBackClickEvent.Raise();
  SwitchRegion(*mainSceneConnection, nextCode);
}

void PopupMatchRegionView::OnJoinedLobby() {
  mainSceneConnection->ShowPending(true);
  const auto sent = [this](bool isSent) {
    // Once the request is sent, the pending display stays, because the answer is still to come.
    if (!isSent) mainSceneConnection->ShowPending(false);
  };
  Own::Login().AcceptInvitation(kBeforeAccepting, IfAlive(this, sent), inviter);
}

void PopupMatchRegionView::OnAcceptInvitationResult() {
  // Doesn't look at the result, so the popup also closes if the invitation couldn't be accepted.
  Close();
}

void PopupMatchRegionView::OnCancelButtonClick() {
  mainSceneConnection->ResetInvitation({}, matchLobby->Owner().ActiveSelf());
  Close();
}
