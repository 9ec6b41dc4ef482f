// The room service over UDP.
#pragma once

#include "services/rooms/server.h"

// Opens a client's link. A background thread keeps it alive while scenes load.
std::unique_ptr<ClientLink> OpenEnetLink(const std::string& host, int port, const Clock& clock,
                                         const Limits& limits = {});

class EnetRoomServer {
 public:
  // Port 0 selects a free port. Throws if the port is in use.
  EnetRoomServer(int port, const Clock& clock, TicketCheck check, const Limits& limits = {});
  ~EnetRoomServer();  // disconnects all clients

  void Tell(StayWatch watch);         // called when a player enters or leaves a room
  void SetAccess(RoomAccess access);  // asked for names, and whether players may join
  int Port() const;
  void Run(double seconds);  // handles messages for this long

 private:
  struct State;
  std::unique_ptr<State> state_;
};
