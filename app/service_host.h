// Hosts the backend and the tournament service on one data folder, and connects them. The game uses it for
// its own player, the server program for several. Can be called from any thread.
#pragma once

#include <mutex>

#include "content/economy/economy.h"
#include "engine/net/http_message.h"
#include "engine/net/rate_limit.h"
#include "engine/storage/folder_lock.h"
#include "services/backend/server.h"
#include "services/rooms/server.h"
#include "services/tournaments/server.h"

struct HostOptions {
  bool developer = false;    // also enables the console
  int requestsOfPlayer = 0;  // in ten seconds; 0: unlimited
  int requestsOfAddress = 0;
  int newcomersOfAddress = 0;  // in an hour: new accounts, and sign-ins to tournaments
  bool waitsForDisk = false;   // before answering a request that changes what a player has
  bool hostsRooms = false;     // matches then count only for players who were in a room
};

class ServiceHost {
 public:
  // Creates the folder if it is missing. Throws std::runtime_error if the economy lacks something that the
  // code needs, or if another program already uses this folder.
  ServiceHost(const std::filesystem::path& folder, const EconomyContent& economy, const HostOptions& options);

  BackendServer& Backend() { return backend_; }  // for this process's own client, from one thread only

  // These never wait for requests, and requests never wait for these.
  void KeepCopies();        // copies the data now and then: see Database
  void SaveData();          // saves changes, and the time spent in rooms; call it from a background thread
  bool IsDataLost() const;  // if so, end the program: see Database
  bool TakeRoomTicket(std::string_view applicationId, std::string_view playFabId, std::string_view ticket);
  void NoteStay(const std::string& playFabId, bool inRoom);
  RoomAccess AccessToRooms();

  // Checks a request's headers before its body is read. Returns the answer if the request is refused.
  std::optional<HttpAnswer> Refuse(const HttpRequest& head);

  // Over HTTP: requests and answers are JSON. The backend's session ticket is in the header "X-Ticket".
  HttpAnswer AnswerBackend(const HttpRequest& request);
  HttpAnswer AnswerTournaments(const HttpRequest& request);

 private:
  BackendOptions OptionsFor(const HostOptions& options);
  bool AddressMayAsk(const HttpRequest& request);
  bool SessionMayAsk(const HttpRequest& request);
  bool NewcomerMayAsk(const HttpRequest& request);
  bool MayWriteMuch(const std::string& ticket);

  EconomyContent economy_;
  Random dice_;
  FolderLock lock_;
  Database tournamentData_, backendData_;  // two files, so that each service has its own transactions
  RoomStays matchStays_, cupStays_;        // each is used up separately
  TournamentServer tournaments_;
  BackendServer backend_;
  RateLimit addresses_, sessions_, newcomers_, longRequests_;
  std::mutex tournamentMutex_;  // the backend calls the tournament service, never the reverse
  const bool waitsForDisk_;
  std::map<Database*, std::string> problems_;  // the last problem reported
};
