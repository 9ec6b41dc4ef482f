// The economy, as the backend service uses it: the catalogue and the service's own settings. Filled in by
// content/economy/.
#pragma once

#include "services/backend/records.h"
#include "services/backend/records/reward_code.h"

struct EconomyRules {
  struct Reward {
    int GD = 0, CS = 0;
    FIELDS(Reward, GD, CS)
  };
  struct DailyReward {
    int GD = 0, CS = 0;
    std::vector<CrateOptionItem> items;  // goods stored in the player's user data
    FIELDS(DailyReward, GD, CS, items)
  };
  std::string catalogVersion = "Alpha_13";
  std::string productPrefix;                   // how the ids of items sold for real money begin
  OrderedMap<std::string, int> startBalances;  // GD first
  int trialMinutes = 60;
  int renamePrice = 0;  // Golds, starting with the second change
  int awardBoxPrice = 15, awardBoxes = 3;
  int freeCredits = 75;
  double freeCreditsHours = 4, freeCrateHours = 12, dailyBonusHours = 20;
  int duplicatePrizeGolds = 1500;
  int rewardsAfterMatch = 9;                   // number of award boxes
  OrderedMap<std::string, int> highestReward;  // in one box, by the name of the RewardKind
  std::vector<Reward> levelRewards;            // [0] is for level 2, the last one for all higher levels
  std::vector<DailyReward> dailyRewards;       // [0] is for day 1; after the last, starts again
  int highestScore = 0, highestKills = 0, highestDeaths = 0, highestRating = 0,
      highestWave = 0;  // limits for the results of one match
  FIELDS(EconomyRules, catalogVersion, productPrefix, startBalances, trialMinutes, renamePrice, awardBoxPrice,
         awardBoxes, freeCredits, freeCreditsHours, freeCrateHours, dailyBonusHours, duplicatePrizeGolds,
         rewardsAfterMatch, highestReward, levelRewards, dailyRewards, highestScore, highestKills,
         highestDeaths, highestRating, highestWave)
};

// An item's custom data as a record, or the defaults if it can't be read.
template <class Record>
Record CustomData(const CatalogItem& item) {
  return ReadJson<Record>(item.CustomData, item.ItemId).value_or(Record{});
}

struct Economy {
  std::vector<CatalogItem> items;  // in the catalogue's order
  EconomyRules rules;

  const CatalogItem* Find(std::string_view itemId) const;  // null if unknown
  const CatalogItem* FindGun(int gunId) const;
  int HighestLevel() const { return highestLevel_; }  // the last level in the table
  int MostOfBox(int box, RewardKind kind) const;      // highest amount in an award box, in the top league
  void Index();                                       // call after changing the items

 private:
  std::unordered_map<std::string, std::size_t> places_;
  std::unordered_map<int, std::size_t> guns_;
  int highestLevel_ = INT_MAX;
  // For each box, by the name of the RewardKind.
  std::optional<std::vector<OrderedMap<std::string, int>>> mostOfBoxes_;
};
