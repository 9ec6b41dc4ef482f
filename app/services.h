// Provides the game's hosted services: the store, adverts, the device, the backend and the tournaments.
#pragma once

#include <filesystem>
#include <functional>
#include <string>

#include "services/rooms/server.h"

struct ServiceOptions {
  std::string server;            // "http://host:port" or "host:port"; empty: hosts them in this process
  std::filesystem::path folder;  // for their data, if they are hosted here
  bool developer = false;        // enables the console, which can hand out currency
  int cupMinutes = 0;            // minutes between tournaments; 0: as in the table
};

// Returns the check for room tickets, which needs a backend hosted here. Throws std::runtime_error if the
// economy can't be used.
TicketCheck StartServices(const ServiceOptions& options);
// Ends the services hosted here, after a last copy of their data. Call it before main returns: when static
// objects are destroyed, the console that shows warnings may already be gone.
void EndServices();
