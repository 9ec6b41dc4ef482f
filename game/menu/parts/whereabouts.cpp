/*
 * Combines a player's online status with the list of rooms, looking the room up by name.
 * WhereaboutsOf answers from the status alone where it can and otherwise reads the room's
 * properties through RoomOf.
 */
#include "game/menu/parts/whereabouts.h"

#include "game/account/own.h"
#include "game/framework/rooms/player_properties.h"
#include "services/rooms/client.h"

const RoomInfo* RoomOf(const PlayFabLogin::UserOnlineStatusInfo& status) {
  const auto& rooms = Rooms::List();
  const auto room = std::ranges::find(rooms, status.room, &RoomInfo::name);
  return !status.isOnline || status.room.empty() || room == rooms.end() ? nullptr : &*room;
}

Whereabouts WhereaboutsOf(const PlayFabLogin::UserOnlineStatusInfo& status) {
  if (!status.isOnline) return Whereabouts::Offline;
  // The list of rooms isn't updated while the player is in a room, so rely on the status alone.
  if (status.isPlaying && Rooms::InRoom()) return Whereabouts::InMatch;
  const RoomInfo* room = RoomOf(status);
  const Value* isLobby = room ? room->properties.Find(PropiertiesKeys::MatchLobby) : nullptr;
  // Either the room isn't listed or it lacks the property; both count as merely online.
  if (!isLobby) return Whereabouts::Online;
  return *isLobby == Value(true) ? Whereabouts::InLobby : Whereabouts::InMatch;
}

bool MayJoin(const RoomInfo& room) {
  if (room.players >= room.maximum || Property<bool>(room.properties, PropiertiesKeys::RoomClosed))
    return false;
  const Value* tournament = room.properties.Find(PropiertiesKeys::Tournament);
  const auto profile = Own::Profile();
  // A room without the tournament property admits either mode. With it, the player's profile must
  // be loaded and have the same mode.
  return !tournament || (profile && *tournament == Value(profile->Tournament.TournamentMode()));
}
