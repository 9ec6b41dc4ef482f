// What a match brings: statistics, rewards, levels and the daily bonus. The players reckon their matches
// themselves, so the figures are only cut to what a match can give.
#include "game/backend/catalogue/match_rewards.h"
#include "services/backend/grants.h"

namespace {

constexpr int kBalancesChanged = 1, kUserDataChanged = 2;  // as the game reads "getReward" and "dailyBonus"
constexpr const char* kBoxesDue = "rewardsDue";
constexpr const char* kBoxRewards = "boxRewards";      // what this match's boxes have paid, by kind
constexpr const char* kScoreRewards = "scoreRewards";  // kinds and amounts; no text after a match with boxes
using ScoreRewards = OrderedMap<RewardKind, int>;

// Nobody plays more matches than that, though he leaves early or comes for their last minute.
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

bool WasThere(Call& call) {
  BackendState& server = call.server;
  return !server.options.hostsRooms ||
         server.roomStays.Take(call.player.Id(), kSecondsOfMatch, server.clock.RealSeconds());
}

// False when the account has reported too many, or one that it wasn't in: the match brings nothing.
bool IsPlayed(Call& call) {
  if (!WasThere(call)) return false;
  const double now = call.server.Now();
  const double credit = kMatchesAtOnce * kSecondsOfMatch;
  const auto until =
      static_cast<double>(call.player.Private("matchesUntil"));  // the reported ones fill the time
  const double next = std::clamp(until, now, now + credit) + kSecondsOfMatch;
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

void OweForScore(BackendPlayer& player, const std::vector<Reward>& rewards) {
  ScoreRewards owed;
  for (const Reward& reward : rewards) owed[reward.kind] = reward.amount;
  player.SetPrivateText(kScoreRewards, JsonText(owed));
}

Json MatchEnded(Call& call) {
  const EconomyRules& rules = call.server.economy.rules;
  const int rating = call.arguments.Figure("rating", -rules.highestRating, rules.highestRating);
  const bool victory = call.arguments.Flag("victory");
  const Figures figures = ReadFigures(call);
  if (!IsPlayed(call)) return false;
  CountMatch(call.player, "", figures);
  if (victory && rating > 0) Add(call.player, "NumOfWins", 1);  // a victory without rating is a draw
  if (!victory) Add(call.player, "NumOfLesions", 1);
  Add(call.player, "Rating", rating);
  call.player.SetPrivate(kBoxesDue, rules.rewardsAfterMatch);
  call.player.SetPrivateText(kScoreRewards, "");
  call.player.SetPrivateText(kBoxRewards, "");
  return true;
}

Json TournamentMatchEnded(Call& call) {
  const Figures figures = ReadFigures(call);
  const bool victory = call.arguments.Flag("victory");
  if (!IsPlayed(call)) return false;
  CountMatch(call.player, "TNM_", figures);
  if (victory) call.player.SetPrivate(kTournamentWins, WinsForSkins(call.player) + 1);
  Add(call.player, victory ? "TNM_NumOfWins" : "TNM_NumOfLesions", 1);
  OweForScore(call.player, TournamentRewards(std::max(figures.score, 1)));
  return true;
}

Json MonsterMatchEnded(Call& call) {
  const EconomyRules& rules = call.server.economy.rules;
  const int score = call.arguments.Figure("score", 0, rules.highestScore);
  if (!IsPlayed(call)) return false;
  Raise(call.player, "GV_BestScore", score);
  OweForScore(call.player, MonsterRewards(std::max(score, 1), rules.highestWave));
  return true;
}

Json TournamentReset(Call& call) {
  for (const char* name :
       {"NumOfBattles", "NumOfWins", "NumOfLesions", "NumOfKills", "NumOfDeaths", "MaxKills", "BestScore"}) {
    call.player.SetStatistic(std::string("TNM_") + name, 0);
  }
  return true;
}

std::string GoodsOf(RewardKind kind) {
  switch (kind) {
    case RewardKind::Parts:
      return "Part";
    case RewardKind::Credits:
      return "CS";
    case RewardKind::Golds:
      return "GD";
    default:
      return std::string(EnumName(kind));
  }
}

int TakeFromBoxes(Call& call, const Reward& claim) {
  BackendPlayer& player = call.player;
  const std::int64_t boxes = player.Private(kBoxesDue);
  if (boxes <= 0) return 0;
  const std::string text = player.PrivateText(kBoxRewards);
  auto paid =
      text.empty() ? ScoreRewards() : ReadJson<ScoreRewards>(text, kBoxRewards).value_or(ScoreRewards());
  const Economy& economy = call.server.economy;
  const int left = economy.MostOfBoxes(claim.kind) - paid.Get(claim.kind);
  const int highest = economy.rules.highestReward.Get(std::string(EnumName(claim.kind)));
  const int amount = std::min({claim.amount, highest, left});
  if (amount <= 0) return 0;
  paid[claim.kind] += amount;
  player.SetPrivate(kBoxesDue, boxes - 1);
  player.SetPrivateText(kBoxRewards, JsonText(paid));
  return amount;
}

// Takes the claim off what the last match still brings, and tells how much of it is paid.
int TakeDue(Call& call, const Reward& claim) {
  BackendPlayer& player = call.player;
  const std::string text = player.PrivateText(kScoreRewards);
  if (text.empty()) return TakeFromBoxes(call, claim);
  auto owed = ReadJson<ScoreRewards>(text, kScoreRewards).value_or(ScoreRewards());
  const int paid = std::min(claim.amount, owed.Get(claim.kind));
  if (paid > 0) {
    owed.Erase(claim.kind);
    player.SetPrivateText(kScoreRewards, JsonText(owed));
  }
  return paid;
}

Json GetReward(Call& call) {
  const auto claim = DecodeReward(call.arguments.Int("id", INT_MIN, INT_MAX));
  if (!claim) return 0;
  std::optional<Buildable> item;
  if (claim->kind == RewardKind::Blueprint) {
    const int gunId = call.arguments.Int("gunId", -1, INT_MAX);
    item = gunId >= 0 ? FindGun(call, gunId) : FindBuildable(call, call.arguments.TextOr("itemId", ""));
    if (!item) return 0;
  }
  const int amount = TakeDue(call, *claim);
  if (amount < 1) return 0;
  if (item) {
    GrantBlueprints(call, *item, amount);
    return kUserDataChanged;
  }
  return GrantGoods(call, GoodsOf(claim->kind), amount) ? kUserDataChanged : kBalancesChanged;
}

Json UnlockAwardBoxes(Call& call) {
  const EconomyRules& rules = call.server.economy.rules;
  return call.player.TryPay("GD", rules.awardBoxPrice) ? rules.awardBoxes : 0;
}

// One level a call, from the level that the profile began with.
Json LevelUpReward(Call& call) {
  const int level = std::min(call.player.Read<PlayerSettingsData::PlayerProgress>("Progress").CurrentLevel,
                             call.server.economy.HighestLevel());
  const auto rewarded = call.player.Private(kRewardedLevel, level);
  const auto& rewards = call.server.economy.rules.levelRewards;
  if (level <= rewarded || rewards.empty()) return "";
  call.player.SetPrivate(kRewardedLevel, rewarded + 1);
  const auto place = std::clamp<std::int64_t>(rewarded - 1, 0, std::ssize(rewards) - 1);
  const EconomyRules::Reward& reward = rewards[place];
  call.player.Credit("GD", reward.GD);
  call.player.Credit("CS", reward.CS);
  return JsonText(reward);
}

// A claim may arrive twice: the second one comes too early and gives nothing.
Json DailyBonus(Call& call) {
  const EconomyRules& rules = call.server.economy.rules;
  const int day = call.arguments.Int("day", 0, 100'000);
  const auto last = static_cast<double>(call.player.Private("dailyTime"));
  const auto lastDay = call.player.Private("dailyDay");
  const double periods = std::floor((call.server.Now() - last) / (rules.dailyBonusHours * 3600));
  const bool goesOn = lastDay > 0 && day > lastDay && day <= static_cast<double>(lastDay) + periods;
  const bool isDayDue = day == 1 || goesOn;  // anybody may begin anew
  if (periods < 1 || !isDayDue || rules.dailyRewards.empty()) return 0;
  call.player.SetPrivate("dailyTime", static_cast<std::int64_t>(call.server.Now()));
  call.player.SetPrivate("dailyDay", day);
  const auto& reward = rules.dailyRewards[(day - 1) % rules.dailyRewards.size()];
  call.player.Credit("GD", reward.GD);
  call.player.Credit("CS", reward.CS);
  for (const CrateOptionItem& item : reward.items)
    Grant(call, call.server.Item(item.ItemID), std::max(1, item.ItemCount));
  return (reward.GD || reward.CS ? kBalancesChanged : 0) + (reward.items.empty() ? 0 : kUserDataChanged);
}

}

void AddMatchScripts(Operations& scripts) {
  scripts["matchEnded"] = {MatchEnded};
  scripts["tnm_matchEnded"] = {TournamentMatchEnded};
  scripts["gv_matchEnded"] = {MonsterMatchEnded};
  scripts["tnm_reset"] = {TournamentReset};
  scripts["getReward"] = {GetReward};
  scripts["unlockAwardBoxes"] = {UnlockAwardBoxes};
  scripts["levelUpReward"] = {LevelUpReward};
  scripts["dailyBonus"] = {DailyBonus};
}
