/*
 * Finds the league for a rating, measures progress through it and tracks which leagues are still
 * to be announced. RememberLeague() adds a league to LeagueWasOpened as false, and NewLeague()
 * looks for such an entry among the leagues that the rating has reached.
 */
#include "game/account/leagues.h"

#include "engine/base/log.h"
#include "game/account/levels.h"
#include "game/account/playfab_manager.h"

std::optional<LeagueData> PlayFabManager::TryGetLeague(std::int64_t rating) const {
  const auto* lists =
      _playFabStore ? _playFabStore->ItemInitSettings<std::vector<LeagueData>>("RangeOfLeague") : nullptr;
  if (!lists || lists->empty()) return {};
  // A negative rating asks for the player's own.
  if (rating < 0) rating = GetStatistics("Rating");
  const auto& leagues = *lists->front();
  // Searched from the top, so the highest league already reached wins: with starts at 0, 100 and
  // 200, a rating of 150 gives the one at 100.
  const auto league = std::find_if(leagues.rbegin(), leagues.rend(),
                                   [rating](const LeagueData& one) { return one.InitialRating <= rating; });
  return league == leagues.rend() ? std::nullopt : std::optional(*league);
}

void RememberLeague(const std::string& name) {
  auto& backend = *PlayFabManager::Instance();
  auto& progress = backend.PlayerSettings()->Progress;
  // An existing entry stays, because resetting it to false would announce the league again.
  if (progress.LeagueWasOpened.Contains(name)) return;
  progress.LeagueWasOpened[name] = false;
  backend.SetUserData("Progress", JsonText(progress), true);
}

std::optional<LeagueData> NewLeague() {
  const auto& backend = *PlayFabManager::Instance();
  const auto profile = backend.PlayerSettings();
  if (!profile) return {};
  for (const LeagueData& league : AllLeagues()) {
    const bool isReached = backend.GetStatistics("Rating") >= league.InitialRating;
    // The default is true, so a league that was never remembered isn't announced.
    if (isReached && !profile->Progress.LeagueWasOpened.Get(league.Name, true)) return league;
  }
  return {};
}

std::vector<LeagueData> AllLeagues() {
  std::vector<std::shared_ptr<std::vector<LeagueData>>> lists;
  if (!PlayFabManager::Instance()->TryGetItemInitSettings("RangeOfLeague", lists))
    Log::Warning("LeaguesController._OnEnable() can't load RangeOfLeague");
  return lists.empty() ? std::vector<LeagueData>() : *lists.front();
}

float ShareOfLeague(const LeagueData& league, std::int64_t rating) {
  const std::vector<LeagueData> leagues = AllLeagues();
  if (leagues.empty()) return 0;
  const auto next = std::ranges::upper_bound(leagues, league.InitialRating, {}, &LeagueData::InitialRating);
  // With starts at 100 and 200, a rating of 199 gives 99 / 99 = 1.
  return next == leagues.end() ? 1 : ShareOfWay(rating, league.InitialRating, next->InitialRating - 1);
}
