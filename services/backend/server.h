// The backend service: accounts, player data, purchases, scripts and boards. It knows no socket; clock and
// dice are handed in. Each request is one transaction: a refused one leaves no trace.
#pragma once

#include "engine/base/clock.h"
#include "engine/base/random.h"
#include "services/backend/economy.h"

class Database;
class RoomStays;
struct BackendState;  // services/backend/core.h

struct TournamentAward {
  std::string awardedPrizeId, container;  // the container's item id
  std::string match, player;              // of whom
};
// What the backend tells the tournament service, and asks it. A session and its key stand for a player.
struct TournamentDoor {
  std::function<void(const std::string& playerToken, const std::string& account)> enroll;  // has gone over
  std::function<std::optional<std::vector<TournamentAward>>(const std::string& sessionId,
                                                            const std::string& sessionKey,
                                                            const std::vector<std::string>& awardedPrizeIds)>
      claim;  // gives what is still to be had; none: unknown session
  std::function<void(const std::string& sessionId, const std::string& sessionKey,
                     const std::vector<std::string>& awardedPrizeIds)>
      fulfill;  // after the grant has been stored
};

struct BackendOptions {
  std::string applicationVersion = {};
  bool developer = false;            // the switch that also opens the console
  int requestsInTenSeconds = 200;    // of one player; 0: any number
  int newAccountsInAnHour = 0;       // from one address; likewise
  std::string avatarAddresses = {};  // how the addresses of the social network's pictures begin
  TournamentDoor tournaments = {};
  bool waitsForDisk = false;   // with each answer, until a power cut can't undo what it tells of
  RoomStays* stays = nullptr;  // a match counts only for who was there; none: for everybody
};

class BackendServer {
 public:
  BackendServer(Database& data, const Economy& economy, const Clock& clock, Random& random,
                BackendOptions options);
  ~BackendServer();

  // Never throws; any thread may call it. The address is the other machine's, empty inside the process.
  BackendAnswer Handle(const BackendRequest& request, const std::string& address = {});

  // Whether somebody has signed in with it. It never waits for Handle either.
  bool KnowsTicket(const std::string& ticket);

  // For the room service; none of them waits for Handle. A ticket holds for one application and one player,
  // once, within a minute.
  bool TakeRoomTicket(std::string_view applicationId, std::string_view playFabId, std::string_view ticket);
  std::string NameInRooms(const std::string& playFabId);
  bool HasInvited(const std::string& host, const std::string& playFabId);  // into his squad

 private:
  std::unique_ptr<BackendState> state_;
};
