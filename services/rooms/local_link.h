// The room service inside the game's own process. Exchanges the same messages as over the network, through
// queues.
#pragma once

#include "services/rooms/server.h"

class LocalRoomServer {
 public:
  LocalRoomServer(const Clock& clock, TicketCheck check, const Limits& limits = {});
  ~LocalRoomServer();  // links may outlive it, but are closed

  void SetAccess(RoomAccess access);  // as RoomServer does
  std::unique_ptr<ClientLink> Open();
  void Run();  // once per frame, before the clients receive: handles all messages that have arrived

 private:
  struct State;
  std::unique_ptr<State> state_;
};
