// Gives the game its hosted services: the store, adverts and the device, and the backend with the
// tournaments.
#pragma once

#include <filesystem>
#include <functional>
#include <string>

#include "services/rooms/server.h"

// Hosts them in this process, with their data in the folder, or uses those at the server's address
// ("http://host:port" or "host:port"). Gives the check of the rooms' tickets, which only a hosted backend can
// do. Throws std::runtime_error when the economy can't be used.
TicketCheck StartServices(const std::string& serverAddress, const std::filesystem::path& folder);
