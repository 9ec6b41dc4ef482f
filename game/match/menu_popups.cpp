#include "game/match/main_scene_connection.h"

void MainSceneConnection::ShowLoading(int) {}
void MainSceneConnection::ShowLoading(bool, bool) {}
void MainSceneConnection::ShowGameModeLoading(bool) {}
void MainSceneConnection::HideLoading() {}
void MainSceneConnection::WaitLoading(std::function<void()>) {}
void MainSceneConnection::ShowPending(bool) {}
void MainSceneConnection::CheckPopups() {}
void MainSceneConnection::OnLevelUpReward(const OrderedMap<std::string, int>&) {}
