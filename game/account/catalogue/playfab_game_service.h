// Leaderboards. The last answer for each board is cached.
#pragma once

#include "engine/base/event.h"
#include "engine/scene/component.h"
#include "services/backend/client.h"

class PlayFabGameService : public Component {
 public:
  using Entries = std::shared_ptr<std::vector<LeaderboardEntry>>;  // the cached list; listeners may change it

  Event<std::string> OnPlayFabError;
  // Arguments: the statistic, its entries, whether they are those around the player, and whether they are
  // friends.
  Event<std::string, Entries, bool, bool> OnLeaderboardListLoaded;
  bool LeaderboardIsLoading = false;

  void GetLeaderboard(const std::string& statName, int startPosition, int maxResultsCount, bool fromCache);
  void GetFriendLeaderboard(const std::string& statName, int startPosition, int maxResultsCount,
                            bool fromCache, std::function<void(const Entries&)> OnSuccess = {});
  void GetLeaderboardAroundPlayer(const std::string& statName, const std::string& playFabId,
                                  int maxResultsCount, bool fromCache);
  void GetFriendLeaderboardAroundPlayer(const std::string& statName, const std::string& playFabId,
                                        int maxResultsCount, bool fromCache);

 private:
  struct CachedLeaderboard {
    DateTime timestamp;
    int StartPosition = 0, MaxResultsCount = 0;  // the values in the request
    Entries list;
  };
  struct Board;
  Entries FromCache(const Board& board) const;
  void OnPlayFabCallbackError(const BackendError& error);
  void Load(const Board& board, bool fromCache, std::function<void(const Entries&)> onSuccess);

  OrderedMap<std::string, CachedLeaderboard> cachedLeaderboards;
};
