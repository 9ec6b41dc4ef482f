// The players who wait between rooms, and the rooms that they see: those of one application and version.
#pragma once

#include "engine/net/rate_limit.h"
#include "services/rooms/room.h"

class Lobby {
 public:
  Lobby(const Clock& clock, ServerPost& post, const Limits& limits, const RoomDoor& door, RateLimit& lists)
      : clock_(clock), post_(post), limits_(limits), door_(door), lists_(lists) {}

  void Enter(ServerClient& client);   // he gets the list, then the word that it is complete
  void Remove(ServerClient& client);  // also out of his room
  bool Empty() const { return waiting_.empty() && rooms_.empty(); }

  void Create(ServerClient& client, wire::CreateRoom& request);
  void Join(ServerClient& client, wire::JoinRoom& request);
  void Leave(ServerClient& client);  // his room, for the lobby

  void ShowRoom(const ServerRoom& room);  // to all who wait, when what they see of it has changed
  void Tick(double now);                  // tells them

 private:
  void ShowRooms(ServerClient& client);
  bool MayJoin(const ServerClient& client, const ServerRoom& room, const std::string& nickname) const;
  void TakeIntoRoom(ServerClient& client, ServerRoom& room, std::string nickname, Properties& table,
                    bool created);
  void TakeOutOfRoom(ServerClient& client);
  std::size_t Tell(const wire::FromService& message);  // gives its size

  const Clock& clock_;
  ServerPost& post_;
  const Limits& limits_;
  const RoomDoor& door_;
  RateLimit& lists_;
  std::map<std::string, std::unique_ptr<ServerRoom>, std::less<>> rooms_;
  std::vector<ServerClient*> waiting_;
  std::set<std::string, std::less<>> changed_, telling_;  // rooms that may be gone since; the second first
  double toldAt_ = 0;
};
