/*
 * Answers leaderboard requests from a cache or from the backend. The public calls differ only in
 * the request they build and in whether they wait their turn; Load() then does the work for each.
 * A cached answer is raised at once, while a new one is stored under its board's key before
 * listeners hear of it. LeaderboardIsLoading is set when a request is sent and must be cleared on
 * both success and failure, or the guarded calls would be dropped from then on.
 */
#include "game/account/catalogue/playfab_game_service.h"

#include "engine/base/clock.h"
#include "engine/base/text.h"
#include "game/account/own.h"

// A kind of leaderboard: how to request it, and its key in the cache.
struct PlayFabGameService::Board {
  LeaderboardRequest request;

  bool IsAroundPlayer() const { return !request.around.empty(); }
  // Friends around a player for "kills" give "kills_AroundPlayer_Friends". The range isn't part of
  // the key, so another page of the same board replaces the cached one.
  std::string Key() const {
    return request.statistic + (IsAroundPlayer() ? "_AroundPlayer" : "") +
           (request.friendsOnly ? "_Friends" : "");
  }
};

void PlayFabGameService::GetLeaderboard(const std::string& statName, int startPosition, int maxResultsCount,
                                        bool fromCache) {
  // While an answer is awaited, the call is dropped, even if the cache could serve it.
  if (!LeaderboardIsLoading) Load({{statName, startPosition, maxResultsCount, {}, false}}, fromCache, {});
}

void PlayFabGameService::GetFriendLeaderboard(const std::string& statName, int startPosition,
                                              int maxResultsCount, bool fromCache,
                                              std::function<void(const Entries&)> OnSuccess) {
  if (!LeaderboardIsLoading)
    Load({{statName, startPosition, maxResultsCount, {}, true}}, fromCache, std::move(OnSuccess));
}

// Unlike the two above, the next two also send a request while another one is in flight.
void PlayFabGameService::GetLeaderboardAroundPlayer(const std::string& statName, const std::string& playFabId,
                                                    int maxResultsCount, bool fromCache) {
  Load({{statName, 0, maxResultsCount, playFabId, false}}, fromCache, {});
}

void PlayFabGameService::GetFriendLeaderboardAroundPlayer(const std::string& statName,
                                                          const std::string& playFabId, int maxResultsCount,
                                                          bool fromCache) {
  Load({{statName, 0, maxResultsCount, playFabId, true}}, fromCache, {});
}

// The part of the cached list that answers the request, or null.
PlayFabGameService::Entries PlayFabGameService::FromCache(const Board& board) const {
  const CachedLeaderboard* cached = cachedLeaderboards.Find(board.Key());
  if (!cached) return nullptr;
  const int start = board.request.start, count = board.request.count;
  // The cached range must cover the requested one. With 100 entries kept from 0, a request for 50
  // from 20 fits (70), but one for 50 from 60 doesn't (110).
  if (start < cached->StartPosition || cached->MaxResultsCount < count + (start - cached->StartPosition))
    return nullptr;
  auto part = std::make_shared<std::vector<LeaderboardEntry>>();
  for (const LeaderboardEntry& entry : *cached->list) {
    if (entry.position >= start && std::ssize(*part) < count) part->push_back(entry);
  }
  // An empty part counts as a miss, so that the backend is asked.
  return part->empty() ? nullptr : part;
}

void PlayFabGameService::Load(const Board& board, bool fromCache,
                              std::function<void(const Entries&)> onSuccess) {
  const std::string statistic = board.request.statistic;
  const bool aroundPlayer = board.IsAroundPlayer(), friends = board.request.friendsOnly;
  if (const Entries kept = fromCache ? FromCache(board) : nullptr) {
    OnLeaderboardListLoaded.Raise(statistic, kept, aroundPlayer, friends);
    return;
  }
  LeaderboardIsLoading = true;
  // Captures copies, since the callers' temporary board may be gone when the answer arrives.
  const auto answered = [=, this,
                         onSuccess = std::move(onSuccess)](const std::vector<LeaderboardEntry>& entries) {
    const Entries list = std::make_shared<std::vector<LeaderboardEntry>>(entries);
    for (const LeaderboardEntry& entry : entries) {
      if (!entry.info.empty())
        Own::Store().KeepShortInfo(entry.playFabId, ReadJson<AnotherPlayerInfo>(entry.info, "Leaderboard"));
    }
    // Keeps the requested count, not the received one, so a board with fewer players than
    // requested still covers its range.
    cachedLeaderboards.Set(board.Key(),
                           {Clock::Shared().Utc(), board.request.start, board.request.count, list});
    LeaderboardIsLoading = false;  // before the event, because a listener may request the next page
    if (onSuccess) onSuccess(list);
    OnLeaderboardListLoaded.Raise(statistic, list, aroundPlayer, friends);
  };
  BackendClient::Shared().Leaderboard(
      board.request, IfAlive(this, answered),
      IfAlive(this, [this](const BackendError& error) { OnPlayFabCallbackError(error); }));
}

void PlayFabGameService::OnPlayFabCallbackError(const BackendError& error) {
  LeaderboardIsLoading = false;
  Log::Warning(
      Format("<b><color=red>{0}</color></b>", "PlayFabGameService::OnPlayFabCallbackError " + error.message));
  // Too many requests are only logged; other errors also reach the listeners.
  if (error.code != BackendError::kTooManyRequests) OnPlayFabError.Raise(error.message);
}
