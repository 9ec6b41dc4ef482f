/*
 * Gives three lobby handlers empty bodies, so calling them changes nothing.
 */
#include "game/menu/shell/match_lobby.h"

void MatchLobbyController::CheckRoom() {}
void MatchLobbyController::OnJoinedLobby() {}
void MatchLobbyController::OnJoinLobbyFailed() {}
