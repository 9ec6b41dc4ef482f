// Match reports: their rewards and statistics. Games calculate the results themselves, so the service only
// limits them to what is possible in a match.
#include "services/backend/grants.h"
#include "services/backend/records/match_rewards.h"
#include "services/backend/winnings.h"
#include "services/room_stays.h"

namespace {

// Limits how many matches count, even if the player leaves early or joins for the last minute.
constexpr int kMatchesAtOnce = 5;
constexpr double kSecondsOfMatch = 45;

struct Figures {
  int score, kills, deaths;
};

Figures ReadFigures(Call& call) {
  const EconomyRules& rules = call.server.economy.rules;
  return {call.arguments.Figure("score", 0, rules.highestScore),
          call.arguments.Figure("kills", 0, rules.highestKills),
          call.arguments.Figure("deaths", 0, rules.highestDeaths)};
}

void Add(BackendPlayer& player, const std::string& name, int amount) {
  const std::int64_t value = std::int64_t{player.Statistic(name)} + amount;
  player.SetStatistic(name, static_cast<int>(std::clamp<std::int64_t>(value, 0, INT_MAX)));
}

void Raise(BackendPlayer& player, const std::string& name, int value) {
  if (value > player.Statistic(name)) player.SetStatistic(name, value);
}

// Uses up the player's time only after the match has been stored: if that fails, for example because the disk
// is full, the game reports the match again.
bool WasThere(Call& call) {
  RoomStays* stays = call.server.options.stays;
  const double now = call.server.clock.RealSeconds();
  if (!stays) return true;
  if (stays->Seconds(call.player.Id(), now) < kSecondsOfMatch) return false;
  call.server.afterCommit.push_back(
      [stays, now, account = call.player.Id()] { stays->Take(account, kSecondsOfMatch, now); });
  return true;
}

// Returns false if the account has reported too many matches, or wasn't in a room long enough. The match then
// earns nothing.
bool IsPlayed(Call& call) {
  if (!WasThere(call)) return false;
  const double now = call.server.Now();
  const double credit = kMatchesAtOnce * kSecondsOfMatch;
  // Each reported match moves this time further ahead.
  const auto until = static_cast<double>(call.player.Private("matchesUntil"));
  const bool isClockSetBack = until > now + credit;
  const double next = (isClockSetBack ? now : std::max(until, now)) + kSecondsOfMatch;
  if (next > now + credit) return false;
  call.player.SetPrivate("matchesUntil", static_cast<std::int64_t>(next));
  return true;
}

void CountMatch(BackendPlayer& player, const std::string& prefix, const Figures& figures) {
  Add(player, prefix + "NumOfBattles", 1);
  Add(player, prefix + "NumOfKills", figures.kills);
  Add(player, prefix + "NumOfDeaths", figures.deaths);
  Raise(player, prefix + "MaxKills", figures.kills);
  Raise(player, prefix + "BestScore", figures.score);
}

void AddBoxes(BackendPlayer& player, bool hasWon) {
  Winnings winnings = Winnings::Of(player);
  winnings.boxes += BoxesToOpen(hasWon ? 1 : 3);
  winnings.opened.clear();
  winnings.hasBlueprints = false;
  winnings.mayWatch = winnings.mayPay = true;
  winnings.Store(player);
}

void Pay(Call& call, const std::vector<Reward>& rewards) {
  for (const Reward& reward : rewards) {
    if (reward.amount > 0) GrantReward(call, reward);
  }
}

Json MatchEnded(Call& call) {
  const EconomyRules& rules = call.server.economy.rules;
  const int rating = call.arguments.Figure("rating", -rules.highestRating, rules.highestRating);
  const bool victory = call.arguments.Flag("victory");
  const bool hasWon = victory && rating > 0;  // a victory that doesn't raise the rating is a draw
  const Figures figures = ReadFigures(call);
  if (!IsPlayed(call)) return false;
  CountMatch(call.player, "", figures);
  if (hasWon) Add(call.player, "NumOfWins", 1);
  if (!victory) Add(call.player, "NumOfLesions", 1);
  Add(call.player, "Rating", rating);
  AddBoxes(call.player, hasWon);
  return true;
}

Json TournamentMatchEnded(Call& call) {
  const Figures figures = ReadFigures(call);
  const bool victory = call.arguments.Flag("victory");
  if (!IsPlayed(call)) return false;
  CountMatch(call.player, "TNM_", figures);
  if (victory) call.player.SetPrivate(kTournamentWins, WinsForSkins(call.player) + 1);
  Add(call.player, victory ? "TNM_NumOfWins" : "TNM_NumOfLesions", 1);
  Pay(call, TournamentRewards(std::max(figures.score, 1)));
  return true;
}

Json MonsterMatchEnded(Call& call) {
  const EconomyRules& rules = call.server.economy.rules;
  const int score = call.arguments.Figure("score", 0, rules.highestScore);
  const int waves = call.arguments.Figure("waves", 0, rules.highestWave);
  if (!IsPlayed(call)) return false;
  Raise(call.player, "GV_BestScore", score);
  Pay(call, MonsterRewards(std::max(score, 1), waves));
  return true;
}

Json TournamentReset(Call& call) {
  for (const StatisticValue& one : call.player.Statistics()) {
    if (one.name.starts_with("TNM_")) call.player.SetStatistic(one.name, 0);
  }
  return true;
}

}

void AddMatchScripts(Operations& scripts) {
  scripts["matchEnded"] = {MatchEnded};
  scripts["tnm_matchEnded"] = {TournamentMatchEnded};
  scripts["gv_matchEnded"] = {MonsterMatchEnded};
  scripts["tnm_reset"] = {TournamentReset};
}
