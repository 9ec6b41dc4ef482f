/*
 * These methods have empty bodies, so calling them changes no state.
 */
#include "game/match/room_menu.h"

void kv_RoomMenu::LeftOfRoom() {}
void kv_RoomMenu::FadeOut(bool, Ref<MatchResultsController>) {}
void kv_RoomMenu::ApplyRecentPlayers(PlayerSettingsData&) const {}
void kv_RoomMenu::WhenRoomLeft() {}
