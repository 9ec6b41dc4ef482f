// A player, as this process sees them. The game also creates players outside of any room, for bots and as
// copies of players who have left. Their changes aren't sent to anyone.
#pragma once

#include "services/rooms/value.h"

class RoomSession;

class Player {
 public:
  Player() = default;
  // The copy doesn't belong to a room.
  Player(const Player& other) : nickname(other.nickname), table_(other.table_) {}
  Player& operator=(const Player&) = delete;

  int actorNumber = 0;  // starts at 1, changes with each room; -1 for the local player outside rooms
  std::string nickname;
  bool isLocal = false;

  const Properties& Table() const { return table_; }
  void SetProperties(const Properties& changes);  // applied here first, then sent to everyone in the room

 private:
  friend class RoomSession;
  Properties table_;
  RoomSession* session_ = nullptr;  // sends the changes; null outside of rooms
};
