/*
 * Gives these members of MainSceneConnection bodies without any effect: no room is created, joined
 * or loaded here. ResetInvitation() drops its callback without calling it, and GetMatchId()
 * returns 1 whatever the room.
 */
#include "game/match/main_scene_connection.h"

void MainSceneConnection::BattleNow() {}
void MainSceneConnection::OwnGame(int, GameMode) {}
void MainSceneConnection::MatchLobbyJoin() {}
void MainSceneConnection::CheckRoom(int, bool, GameMode, bool) {}
void MainSceneConnection::OnCreatedRoom() {}
int MainSceneConnection::GetMatchId(const RoomInfo&) const {
  return 1;
}
bool MainSceneConnection::ResetInvitation(std::function<void()>, bool) {
  return false;
}
void MainSceneConnection::LoadTutor() {}
void MainSceneConnection::LoadOldRoom() {}
bool MainSceneConnection::SetRoundTime(int) {
  return false;
}
void MainSceneConnection::WhenRoomJoined() {}
