// The room service inside the game's own process. The same bytes pass as over the network, through queues.
#pragma once

#include "services/rooms/server.h"

class LocalRoomServer {
 public:
  LocalRoomServer(const Clock& clock, TicketCheck check, const Limits& limits = {});
  ~LocalRoomServer();  // links may outlive it: they read as closed

  void Ask(RoomDoor door);
  std::unique_ptr<ClientLink> Open();
  void Run();  // once a frame, before the clients receive: answers all that has arrived

 private:
  struct State;
  std::unique_ptr<State> state_;
};
