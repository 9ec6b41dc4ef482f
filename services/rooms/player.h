// One player as this process knows him. The game also makes free-standing ones, for bots and as copies of
// players who left: those belong to no room, and nothing of theirs is sent.
#pragma once

#include "services/rooms/value.h"

class RoomSession;

class Player {
 public:
  Player() = default;
  // The copy is free-standing.
  Player(const Player& other) : nickname(other.nickname), table_(other.table_) {}
  Player& operator=(const Player&) = delete;

  int actorNumber = 0;  // from 1 on, for one stay in a room; the local player's is -1 outside of rooms
  std::string nickname;
  bool isLocal = false;

  const Properties& Table() const { return table_; }
  void SetProperties(const Properties& changes);  // holds here at once, then goes to everybody in the room

 private:
  friend class RoomSession;
  Properties table_;
  RoomSession* session_ = nullptr;  // tells the others; none when free-standing
};
