// Gives the game its hosted services: the store, adverts and the device, and the backend with the
// tournaments.
#pragma once

#include <filesystem>
#include <functional>
#include <string>

#include "services/rooms/server.h"

struct ServiceOptions {
  std::string server;            // "http://host:port" or "host:port"; empty: they are hosted in this process,
  std::filesystem::path folder;  // with their data here
  bool developer = false;        // opens the console and lets it hand out currency
  int cupMinutes = 0;            // how often a tournament starts; 0: as the table says
};

// Gives the check of the rooms' tickets, which only a hosted backend can do. Throws std::runtime_error when
// the economy can't be used.
TicketCheck StartServices(const ServiceOptions& options);
// Ends what is hosted here, with a last copy of its data. What main leaves to static objects may have to warn
// when the game's console, which shows it, has already ended.
void EndServices();
