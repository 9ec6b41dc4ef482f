// The backend and the tournaments on one folder of data, connected with each other. Both programs host them:
// the game for its one player, the server program for several. Any thread may ask.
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
  bool developer = false;    // the switch that also opens the console
  int requestsOfPlayer = 0;  // in ten seconds; 0: any number
  int requestsOfAddress = 0;
  int newcomersOfAddress = 0;  // new accounts, and players who sign in to tournaments, in an hour
  bool waitsForDisk = false;   // before it answers a request that changes what a player has
  bool hostsRooms = false;     // and tells of stays in them: a match counts only for who was there
};

class ServiceHost {
 public:
  // Makes the folder if it is missing. Throws std::runtime_error when the economy lacks what the code names,
  // or when another program already serves this folder.
  ServiceHost(const std::filesystem::path& folder, const EconomyContent& economy, const HostOptions& options);

  BackendServer& Backend() { return backend_; }  // for this process's own client, on one thread

  // These never wait for a request, nor a request for them.
  void KeepCopies();        // of the data, now and then: see Database
  void SettleData();        // writes what has changed, and who was in rooms; for a thread that has time
  bool IsDataLost() const;  // then the program should end: see Database
  bool TakeRoomTicket(std::string_view applicationId, std::string_view playFabId, std::string_view ticket);
  void NoteStay(const std::string& playFabId, bool inRoom);
  RoomDoor Door();

  // By a request's head alone, before anything of its body is kept. None: it may go on.
  std::optional<HttpAnswer> Refuse(const HttpRequest& head);

  // Over HTTP: a request and its answer as JSON, the sign-in's ticket in the header "X-Ticket".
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
  Database tournamentData_, backendData_;  // two files: each service has its own transactions
  RoomStays matchStays_, cupStays_;        // each uses up its own
  TournamentServer tournaments_;
  BackendServer backend_;
  RateLimit addresses_, sessions_, newcomers_, longRequests_;
  std::mutex tournamentTurn_, limitTurn_;  // the backend asks the tournaments, never the reverse
  const bool waitsForDisk_;
  std::map<Database*, std::string> unsettled_;  // why, as it was last told
};
