// The places in the squad, and who has them.
#include "game/account/own.h"
#include "game/account/playfab_manager.h"
#include "game/framework/rooms/player_properties.h"
#include "game/framework/texts/localization_text.h"
#include "game/menu/hub/main_scene_connection.h"
#include "game/menu/squad/lobby_popups.h"
#include "game/menu/squad/match_lobby.h"
#include "services/rooms/client.h"

namespace {

constexpr int kMaker = 1;  // the actor number of the player who created the room
constexpr const char *kInvited = "invited", *kBusy = "busy", *kAccepted = "accepted";

struct ModeCaption {
  const char *global, *mode, *sides;
};

ModeCaption CaptionOf(std::optional<GameMode> mode) {
  if (mode == GameMode::FFA) return {"btn_ranked_match", "mode_title_deathmatch", "squad_no_sides"};
  if (mode == GameMode::TDM) return {"btn_ranked_match", "mode_title_team_deathmatch", "squad_even_sides"};
  if (mode == GameMode::GV) return {"btn_non-ranked_match", "hud_title_survival", ""};
  return {"title_waiting", "title_pending", ""};
}

}

// Shows changes that this player has made immediately. Ignores an empty answer, which may also mean that the
// request failed: OnInvitationUpdated detects the end of the squad.
void MatchLobbyController::OnSquadChanged(const MaybeInvitation& squad) {
  if (squad) UpdateSockets(squad);
}

// `invitation` may be one from another host, which the player hasn't answered yet. In that case, requests the
// state of this squad separately.
void MatchLobbyController::OnInvitationUpdated(const MaybeInvitation& invitation) {
  if (!invitation || invitation->inviter == inviter) return UpdateSockets(invitation);
  const auto show = [this](const MaybeInvitation& shown) { UpdateSockets(shown); };
  Own::Login().CheckInvitation(IfAlive(this, show), inviter);
}

void MatchLobbyController::UpdateSockets(const MaybeInvitation& invitation) {
  if (invitation && invitation->inviter != inviter) return;  // it belongs to another squad
  UpdateGameMode();
  if (!IsHost()) UpdateHost(invitation);
  for (int number = 0; number < std::ssize(socketInfo); ++number)
    UpdateSocket(invitation ? SocketsOf(*invitation)[number] : std::nullopt, number);
  ForEachRow([](auto& row) { row.ShowInviteButton(); });  // the last free place may have been taken
  View().sidesText->Owner().SetActive(!IsAlone());
  auto* question = PopupManager::Instance()->GetRegisteredPopup<PopupGuestsNotReadyView>();
  if (question && !IsSomebodyAwaited()) question->Close();  // everyone has answered in the meantime
}

bool MatchLobbyController::FreePlacesOf(const std::vector<std::string>& guests) {
  std::array<bool, 3> free{};
  for (std::size_t i = 0; i < free.size(); ++i) {
    const SquadMemberItemInfo& info = socketInfo[i];
    free[i] = info.IsActive && !socketItems[i]->IsWaiting() && std::ranges::count(guests, info.face.name) > 0;
  }
  if (!IsHost() || free == std::array<bool, 3>{}) return true;
  return Own::Login().ResetInvitation(false, free[0], free[1], free[2], {}, false, false, inviter);
}

// Shows the host's place to a guest.
void MatchLobbyController::UpdateHost(const MaybeInvitation& invitation) {
  if (invitation) {
    // The backend may still have the squad after the host has left. Only their presence in the room proves
    // that they are back.
    if (!inviterInfo.IsActive && Rooms::FindPlayer(kMaker)) StopRoutine(closing);
    FindOut(inviterInfo, false);
  } else {
    inviterInfo.IsActive = false;
    CloseWithin(kHostMayReturn);
  }
  inviterItem->UpdateView(inviterInfo);
}

void MatchLobbyController::UpdateSocket(const MaybeSocket& socket, int number) {
  SquadMemberItemInfo& info = socketInfo[number];
  SquadMemberItem& item = *socketItems[number];
  const bool isInvited = socket && socket->state == kInvited, isBusy = socket && socket->state == kBusy;
  const bool isTaken = isInvited || isBusy || (socket && socket->state == kAccepted);
  const std::string member = isTaken && socket->playFabId != inviter ? socket->playFabId : std::string();
  if (info.PlayFabId != member) {
    ForRowsOf(info.PlayFabId, [](auto& row) { row.ActiveStateChanged(false, false); });
    info = {.PlayFabId = member};
  }
  if (!member.empty() && member == currentPlayFabId) {
    info = OwnPlace();
  } else {
    FindOut(info, isInvited);
  }
  info.showKickOutButton = IsHost();
  item.UpdateView(info);
  item.UpdateStatus(isBusy ? item.statusBusy : !socket || isInvited ? item.statusWaiting : item.statusReady);
}

// Players without a row or a name yet are added by a later update.
void MatchLobbyController::FindOut(SquadMemberItemInfo& info, bool invited) const {
  const auto* row = FindRow(info.PlayFabId);
  info.IsActive = row && !row->Face().name.empty();
  if (!row) return;
  ForRowsOf(info.PlayFabId, [invited](auto& one) { one.ActiveStateChanged(true, invited); });
  info.face = row->Face();
}

MatchLobby::FriendItem* MatchLobbyController::FindRow(const std::string& playFabId) const {
  if (playFabId.empty()) return nullptr;
  auto* row = friendItems.Find(playFabId);
  return row ? row : notFriendItems.Find(playFabId);
}

SquadMemberItemInfo MatchLobbyController::OwnPlace() const {
  return {.IsActive = true, .PlayFabId = currentPlayFabId, .face = OwnFace()};
}

void MatchLobbyController::UpdateGameMode() {
  if (gameModeTextUpdated) return;
  std::optional<GameMode> mode;
  if (IsHost()) {
    mode = CurrentRoomSettings.gameMode;
  } else if (const RoomInfo* room = Rooms::Room()) {
    mode = EnumFrom<GameMode>(Property<std::string>(room->properties, PropiertiesKeys::GameModeKey));
  }
  gameModeTextUpdated = mode.has_value();
  View().globalModeText->SetLocalizationKey(CaptionOf(mode).global);
  View().gameModeText->SetLocalizationKey(CaptionOf(mode).mode);
  View().sidesText->SetLocalizationKey(CaptionOf(mode).sides);
}
