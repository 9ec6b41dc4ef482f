/*
 * Answers with empty lists and zeros, and its panel and frame methods do nothing; only IsTutor
 * reads the state of the match.
 */
#include "game/match/room_menu.h"

#include "game/match/game_manager.h"

bool kv_RoomMenu::IsTutor() const {
  // Also false while there is no manager, so callers needn't check for one.
  return GM && GM->IsTutor;
}
kv_RoomMenu::PlayerList kv_RoomMenu::GetPlayerListByTeam(Team, bool) const {
  return {};
}
int kv_RoomMenu::GetPlayerInDeltaCount() const {
  return 0;
}
int kv_RoomMenu::GetPlayerInReconCount() const {
  return 0;
}
int kv_RoomMenu::GetRoomScore(Team) {
  return 0;
}
// Zero ranks both players equal, so this comparison leaves their order open.
int kv_RoomMenu::GetSortPlayerByScore(const PlayerPtr&, const PlayerPtr&) {
  return 0;
}
int kv_RoomMenu::GetSortPlayerByKills(const PlayerPtr&, const PlayerPtr&) {
  return 0;
}
void kv_RoomMenu::ShowPause() {}
void kv_RoomMenu::ShowPausePanel() {}
void kv_RoomMenu::Stop() {}
void kv_RoomMenu::WhenCreated() {}
void kv_RoomMenu::WhenStarted() {}
void kv_RoomMenu::EachFrame() {}
void kv_RoomMenu::EachPhysicsStep() {}
void kv_RoomMenu::WhenPlayerJoined(const PlayerPtr&) {}
void kv_RoomMenu::WhenPlayerLeft(const PlayerPtr&) {}
