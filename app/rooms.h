// Brings the game and the room service together.
#pragma once

#include "services/rooms/server.h"

// At "host:port", or hosted in this process when the address is empty; only then is the check needed. False
// when the address makes no sense.
bool StartRooms(const std::string& serverAddress, TicketCheck check);
