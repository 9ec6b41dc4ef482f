// Rewards that players collect: award boxes, new levels, the daily gift and prizes of tournaments.
#include "services/backend/grants.h"
#include "services/backend/records/match_rewards.h"
#include "services/backend/winnings.h"

namespace {

using Progress = PlayerSettingsData::PlayerProgress;

constexpr int kBalancesChanged = 1, kUserDataChanged = 2;  // results of "getReward" and "dailyBonus"

// --- boxes ---

int AmountOf(const Economy& economy, const Reward& claim, int box) {
  const int highest = economy.rules.highestReward.Get(std::string(EnumName(claim.kind)));
  return std::min({claim.amount, highest, economy.MostOfBox(box, claim.kind)});
}

// Returns false if the box is already open, or if the player may not open any more.
bool Take(Call& call, int box, RewardKind kind) {
  Winnings winnings = Winnings::Of(call.player);
  auto& opened = winnings.opened;
  if (winnings.boxes < 1 || std::ranges::count(opened, box)) return false;
  --winnings.boxes;
  winnings.hasBlueprints |= kind == RewardKind::Blueprint;
  opened.push_back(box);
  if (std::ssize(opened) == call.server.economy.rules.rewardsAfterMatch) opened.clear();
  winnings.Store(call.player);
  return true;
}

Json GetReward(Call& call) {
  const auto claim = DecodeReward(call.arguments.Int("id", INT_MIN, INT_MAX));
  const int box = call.arguments.Int("box", 0, call.server.economy.rules.rewardsAfterMatch - 1);
  if (!claim) return 0;
  std::optional<Buildable> item;
  if (claim->kind == RewardKind::Blueprint) {
    const int gunId = call.arguments.Int("gunId", -1, INT_MAX);
    item = gunId >= 0 ? FindGun(call, gunId) : FindBuildable(call, call.arguments.TextOr("itemId", ""));
    if (!item) return 0;
  }
  const int amount = AmountOf(call.server.economy, *claim, box);
  if (amount < 1 || !Take(call, box, claim->kind)) return 0;
  if (!item) return GrantReward(call, {claim->kind, amount}) ? kUserDataChanged : kBalancesChanged;
  GrantBlueprints(call, *item, amount);
  return kUserDataChanged;
}

Json UnlockAwardBoxes(Call& call) {
  const EconomyRules& rules = call.server.economy.rules;
  Winnings winnings = Winnings::Of(call.player);
  if (!winnings.mayPay || !call.player.TryPay("GD", rules.awardBoxPrice)) return 0;
  winnings.mayPay = false;
  winnings.boxes += rules.awardBoxes;
  winnings.Store(call.player);
  return rules.awardBoxes;
}

Json UnlockBoxesForVideo(Call& call) {
  Winnings winnings = Winnings::Of(call.player);
  if (!winnings.mayWatch) return 0;
  winnings.mayWatch = false;
  winnings.boxes += kBoxesForVideo;
  winnings.Store(call.player);
  return kBoxesForVideo;
}

// --- levels, and the end of the training ---

// Levels from before the profile was first stored don't count.
int LevelsToReward(const Call& call, const Progress& progress) {
  const Economy& economy = call.server.economy;
  const int level = std::min(progress.CurrentLevel, economy.HighestLevel());
  const auto rewarded = static_cast<int>(call.player.Private(kRewardedLevel, level));
  return economy.rules.levelRewards.empty() ? 0 : std::max(0, level - rewarded);
}

// Rewards one level per call.
Json LevelUpReward(Call& call) {
  if (LevelsToReward(call, call.player.Read<Progress>("Progress")) == 0) return "";
  const auto& rewards = call.server.economy.rules.levelRewards;
  const auto rewarded = call.player.Private(kRewardedLevel);
  call.player.SetPrivate(kRewardedLevel, rewarded + 1);
  const auto index = std::clamp<std::int64_t>(rewarded - 1, 0, std::ssize(rewards) - 1);
  const EconomyRules::Reward& reward = rewards[index];
  call.player.Credit("GD", reward.GD);
  call.player.Credit("CS", reward.CS);
  return JsonText(reward);
}

// The game asks again after the next match.
Json TrainingGoesOn(Call& call) {
  Winnings winnings = Winnings::Of(call.player);
  winnings.trainingAnswered = call.player.Statistic("NumOfBattles");
  winnings.Store(call.player);
  return true;
}

// --- what is owed ---

Json GetOwedRewards(Call& call) {
  const Winnings winnings = Winnings::Of(call.player);
  const auto progress = call.player.Read<Progress>("Progress");
  const bool hasAnswered = call.player.Statistic("NumOfBattles") <= winnings.trainingAnswered;
  return JsonText(OwedRewards{.boxes = winnings.boxes,
                              .opened = winnings.opened,
                              .hasBlueprints = winnings.hasBlueprints,
                              .video = winnings.mayWatch,
                              .golds = winnings.mayPay,
                              .training = !progress.TrainingCompleted && !hasAnswered,
                              .levels = LevelsToReward(call, progress)});
}

// --- the daily gift ---

// The number of gifts that have become available since the last one.
double GiftsSince(double last, double now, double hours) {
  const double periods = std::floor((now - last) / (hours * 3600));
  return periods < -1 ? 1 : periods;  // the clock has been set back
}

// Stores the day together with its gift, so that days without a gift aren't counted. If a request arrives
// twice, the second one is too early and gives nothing.
Json DailyBonus(Call& call) {
  const EconomyRules& rules = call.server.economy.rules;
  const int claimed = call.arguments.Int("day", 0, 100'000);
  const auto now = static_cast<std::int64_t>(call.server.Now());
  const auto lastDay = call.player.Private("dailyDay");
  const double gifts =
      GiftsSince(static_cast<double>(call.player.Private("dailyTime")), now, rules.dailyBonusHours);
  if (gifts < 1 || rules.dailyRewards.empty()) return 0;
  const bool goesOn = lastDay > 0 && claimed > lastDay && claimed <= static_cast<double>(lastDay) + gifts;
  const int day = goesOn ? claimed : 1;  // starting again is always allowed
  call.player.SetPrivate("dailyTime", now);
  call.player.SetPrivate("dailyDay", day);
  call.player.Change<Progress>(
      "Progress", [&](Progress& progress) { progress.DailyBonus = {.TimeLastRequest = now, .Day = day}; });
  const auto& reward = rules.dailyRewards[(day - 1) % rules.dailyRewards.size()];
  call.player.Credit("GD", reward.GD);
  call.player.Credit("CS", reward.CS);
  for (const CrateOptionItem& item : reward.items)
    Grant(call, call.server.Item(item.ItemID), std::max(1, item.ItemCount));
  return kUserDataChanged + (reward.GD || reward.CS ? kBalancesChanged : 0);
}

// --- prizes of tournaments. Refusals are errors, because the game would take any result for a success. ---

void GrantPrize(Call& call, const std::string& container) {
  const CatalogItem& item = call.server.Item(container);
  if (!item.Container) Refuse(BackendError::kRefused, "The prize is no container");
  for (const std::string& itemId : *item.Container->items) {
    const CatalogItem& prize = call.server.Item(itemId);
    if (KindOf(prize) != ItemKind::Goods && call.player.Owned(itemId)) {
      call.player.Credit("GD", call.server.economy.rules.duplicatePrizeGolds);
    } else {
      Grant(call, prize);
    }
  }
  for (const auto& [code, amount] : item.Container->currencies) call.player.Credit(code, amount);
}

// Allows each account to be only one player in each tournament, so that a modified game can't claim the
// prizes of others.
bool IsOwnAward(Call& call, const TournamentAward& award) {
  auto& data = call.server.data;
  data.Run("INSERT OR IGNORE INTO prize_players VALUES (?, ?, ?)", award.match, call.player.Id(),
           award.player);
  auto row = data.Read("SELECT player FROM prize_players WHERE match = ? AND account = ?", award.match,
                       call.player.Id());
  return row.Next() && row.Text(0) == award.player;
}

// Informs the tournament service only after the grant has been stored: if something fails before, the prizes
// can be claimed again.
Json ClaimPrizes(Call& call) {
  const std::string session = call.arguments.Text("sessionId"), key = call.arguments.Text("sessionApiKey");
  const auto& tournaments = call.server.options.tournaments;
  const auto awards =
      tournaments.claim ? tournaments.claim(session, key, call.arguments.Texts("prizesList")) : std::nullopt;
  if (!awards) Refuse(BackendError::kRefused, "Unknown tournament session");
  std::vector<std::string> granted;
  for (const TournamentAward& award : *awards) {
    if (!IsOwnAward(call, award)) continue;
    if (call.server.data.Run("INSERT OR IGNORE INTO prizes VALUES (?, ?)", award.awardedPrizeId,
                             call.player.Id()) > 0) {
      GrantPrize(call, award.container);
    }
    granted.push_back(award.awardedPrizeId);
  }
  if (granted.empty() && !awards->empty()) Refuse(BackendError::kRefused, "The prizes of another player");
  if (!granted.empty() && tournaments.fulfill) {
    call.server.afterFlush.push_back(
        [&tournaments, session, key, granted] { tournaments.fulfill(session, key, granted); });
  }
  return true;
}

Json GetTournamentSkin(Call& call) {
  const CatalogItem& prizes = call.server.Item("TournamentRewardsPrizesSkins");
  const int needed = CustomData<PackTournamentRewardsPrizesSkinsInitSettings>(prizes).Wins;
  const auto wins = WinsForSkins(call.player);
  const int shown = call.player.Read<PlayerSettingsData::TournamentData>("Tournament").winsForSkins;
  if (std::min<std::int64_t>(wins, shown) < needed)
    Refuse(BackendError::kRefused, "The tournament skin isn't due yet");
  call.player.SetPrivate(kTournamentWins, std::max<std::int64_t>(0, wins - shown));
  if (!prizes.Container) return "";
  for (const std::string& skin : *prizes.Container->items) {
    if (call.player.Owned(skin)) continue;
    Grant(call, call.server.Item(skin));
    return skin;
  }
  return "";
}

}

void AddRewardScripts(Operations& scripts) {
  scripts["getReward"] = {GetReward};
  scripts["unlockAwardBoxes"] = {UnlockAwardBoxes};
  scripts["unlockBoxesForVideo"] = {UnlockBoxesForVideo};
  scripts["levelUpReward"] = {LevelUpReward};
  scripts["trainingGoesOn"] = {TrainingGoesOn};
  scripts["getOwedRewards"] = {GetOwedRewards};
  scripts["dailyBonus"] = {DailyBonus};
  scripts["makeHTTPClaimPrizes"] = {ClaimPrizes};
  scripts["getTournamentSkin"] = {GetTournamentSkin};
}
