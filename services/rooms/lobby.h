// The service's record of the players outside rooms, and of the rooms they can see. There is one lobby for
// each application and version.
#pragma once

#include "engine/net/rate_limit.h"
#include "services/rooms/room.h"

class Lobby {
 public:
  Lobby(const Clock& clock, ServerPost& post, const Limits& limits, const RoomAccess& access,
        RateLimit& lists)
      : clock_(clock), post_(post), limits_(limits), access_(access), lists_(lists) {}

  void Enter(ServerClient& client);   // sends the room list, then LobbyEntered
  void Remove(ServerClient& client);  // also from its room
  bool Empty() const { return waiting_.empty() && rooms_.empty(); }

  void Create(ServerClient& client, wire::CreateRoom& request);
  void Join(ServerClient& client, wire::JoinRoom& request);
  void Leave(ServerClient& client);  // moves the client from its room to the lobby

  void ShowRoom(const ServerRoom& room);  // call when the room's entry in the list has changed
  void Tick(double now);                  // sends changed entries to the clients in the lobby

 private:
  void ShowRooms(ServerClient& client);
  bool MayJoin(const ServerClient& client, const ServerRoom& room, const std::string& nickname) const;
  void TakeIntoRoom(ServerClient& client, ServerRoom& room, std::string nickname, Properties& table,
                    bool created);
  void TakeOutOfRoom(ServerClient& client);
  std::size_t Tell(const wire::FromService& message);  // returns the message's size

  const Clock& clock_;
  ServerPost& post_;
  const Limits& limits_;
  const RoomAccess& access_;
  RateLimit& lists_;
  std::map<std::string, std::unique_ptr<ServerRoom>, std::less<>> rooms_;
  std::vector<ServerClient*> waiting_;
  // Rooms whose list entries must be updated; they may no longer exist. All of telling_ is sent before
  // changed_.
  std::set<std::string, std::less<>> changed_, telling_;
  double toldAt_ = 0;
};
