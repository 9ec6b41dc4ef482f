// The room service over UDP.
#pragma once

#include "services/rooms/server.h"

// A player's link. A thread keeps it alive while a scene loads.
std::unique_ptr<ClientLink> OpenEnetLink(const std::string& host, int port, const Clock& clock,
                                         const Limits& limits = {});

class EnetRoomServer {
 public:
  // Port 0 lets the system pick a free one. Throws when the port is taken.
  EnetRoomServer(int port, const Clock& clock, TicketCheck check, const Limits& limits = {});
  ~EnetRoomServer();  // tells every client

  void Tell(StayWatch watch);
  void Ask(RoomDoor door);
  int Port() const;
  void Run(double seconds);  // answers all that arrives, until this time is over

 private:
  struct State;
  std::unique_ptr<State> state_;
};
