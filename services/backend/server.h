// The backend service: accounts, user data, purchases, scripts and leaderboards. It uses no sockets; its
// clock and random numbers are passed in. Each request is one transaction: a refused one changes nothing.
#pragma once

#include "engine/base/clock.h"
#include "engine/base/random.h"
#include "services/backend/economy.h"

class Database;
class RoomStays;
struct BackendState;  // services/backend/call.h

struct TournamentAward {
  std::string awardedPrizeId, container;  // the container's item id
  std::string match, player;              // the match, and who won the prize in it
};
// How the backend calls the tournament service. A session and its key identify a player.
struct TournamentDoor {
  // Called when a player has joined a tournament.
  std::function<void(const std::string& playerToken, const std::string& account)> enroll;
  std::function<std::optional<std::vector<TournamentAward>>(const std::string& sessionId,
                                                            const std::string& sessionKey,
                                                            const std::vector<std::string>& awardedPrizeIds)>
      claim;  // returns the prizes not granted yet; empty if the session is unknown
  std::function<void(const std::string& sessionId, const std::string& sessionKey,
                     const std::vector<std::string>& awardedPrizeIds)>
      fulfill;  // called after the grant has been stored
};

struct BackendOptions {
  std::string applicationVersion = {};
  bool developer = false;            // also enables the console
  int requestsInTenSeconds = 200;    // per player; 0: unlimited
  int newAccountsInAnHour = 0;       // per address; 0: unlimited
  std::string avatarAddresses = {};  // how the addresses of the social network's pictures begin
  TournamentDoor tournaments = {};
  bool waitsForDisk = false;   // answers only once a power cut can't undo the changes
  RoomStays* stays = nullptr;  // if set, matches only count for players who were in a room
};

class BackendServer {
 public:
  BackendServer(Database& data, const Economy& economy, const Clock& clock, Random& random,
                BackendOptions options);
  ~BackendServer();

  // Never throws. Can be called from any thread. `address` is the client's, or empty inside this process.
  BackendAnswer Handle(const BackendRequest& request, const std::string& address = {});

  // Returns whether it is a valid session ticket. Never waits for Handle.
  bool KnowsTicket(const std::string& ticket);

  // For the room service; these never wait for Handle. A ticket is valid once, for one application and one
  // player, within a minute.
  bool TakeRoomTicket(std::string_view applicationId, std::string_view playFabId, std::string_view ticket);
  std::string NameInRooms(const std::string& playFabId);
  bool HasInvited(const std::string& host, const std::string& playFabId);  // into the host's squad

 private:
  std::unique_ptr<BackendState> state_;
};
