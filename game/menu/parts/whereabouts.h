// Where another player is, as far as his status and the lobby's list of rooms tell.
#pragma once

#include "game/backend/account/playfab_login.h"
#include "services/rooms/room_info.h"

enum class Whereabouts { Offline, Online, InLobby, InMatch };  // the third one gathers a squad

const RoomInfo* RoomOf(const PlayFabLogin::UserOnlineStatusInfo& status);  // none: nobody can come there
Whereabouts WhereaboutsOf(const PlayFabLogin::UserOnlineStatusInfo& status);
bool MayJoin(const RoomInfo& room);  // it is open, has a free place and is of the player's own mode
