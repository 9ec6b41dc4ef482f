/*
 * The methods defined here do nothing, so calling them neither opens nor restores a connection.
 * CheckConnection ignores its argument and returns false, which callers read as a failed check.
 */
#include "game/match/main_scene_connection.h"

void MainSceneConnection::ConnectPhoton() {}
bool MainSceneConnection::CheckConnection(bool) {
  return false;
}
void MainSceneConnection::Reconnection(float) {}
void MainSceneConnection::ShowPopupLostConnection() {}
void MainSceneConnection::ShowUI() {}
void MainSceneConnection::WhenCreated() {}
void MainSceneConnection::WhenStarted() {}
void MainSceneConnection::WhenEnabled() {}
void MainSceneConnection::WhenDisabled() {}
void MainSceneConnection::WhenPaused(bool) {}
void MainSceneConnection::WhenLobbyJoined() {}
void MainSceneConnection::WhenConnectFailed(int) {}
void MainSceneConnection::WhenConnectionFailed(int) {}
