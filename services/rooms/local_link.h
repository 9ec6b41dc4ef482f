// The room service inside the game's own process. The same bytes pass as over the network, through queues.
#pragma once

#include "services/rooms/server.h"

class LocalRoomServer {
 public:
  LocalRoomServer(const Clock& clock, TicketCheck check, const Limits& limits = {});
  ~LocalRoomServer();

  std::unique_ptr<ClientLink> Open();
  void Run();  // once a frame, before the clients receive: answers all that has arrived

 private:
  struct State;
  std::shared_ptr<State> state_;  // links may outlive the server: they are closed then
};
