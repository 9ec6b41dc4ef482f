// Connects the game to the room service.
#pragma once

#include "services/rooms/server.h"

// Uses the service at "host:port". If the address is empty, hosts one in this process; only then is the check
// needed. Returns false if the address is invalid.
bool StartRooms(const std::string& serverAddress, TicketCheck check);
