// Finds out where another player is, from their online status and the lobby's list of rooms.
#pragma once

#include "game/account/playfab_login.h"
#include "services/rooms/room_info.h"

enum class Whereabouts { Offline, Online, InLobby, InMatch };  // InLobby: gathering a squad

// Returns null if the player isn't in a listed room.
const RoomInfo* RoomOf(const PlayFabLogin::UserOnlineStatusInfo& status);
Whereabouts WhereaboutsOf(const PlayFabLogin::UserOnlineStatusInfo& status);

// True if the room is open, isn't full and has the player's mode (career or tournament).
bool MayJoin(const RoomInfo& room);
