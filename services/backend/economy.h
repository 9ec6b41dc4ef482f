// The economy as the backend service uses it: the catalogue and the service's own numbers. content/economy/
// fills it.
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
    std::vector<CrateOptionItem> items;  // goods that go into the player's data
    FIELDS(DailyReward, GD, CS, items)
  };
  std::string catalogVersion = "Alpha_13";
  std::string productPrefix;                   // how the ids of what is sold for real money begin
  OrderedMap<std::string, int> startBalances;  // GD first
  int trialMinutes = 60;
  int renamePrice = 0;  // Golds, from the second change on
  int awardBoxPrice = 15, awardBoxes = 3;
  int freeCredits = 75;
  double freeCreditsHours = 4, freeCrateHours = 12, dailyBonusHours = 20;
  int duplicatePrizeGolds = 1500;
  int rewardsAfterMatch = 9;                   // the award boxes
  OrderedMap<std::string, int> highestReward;  // of one box, by the name of the reward's kind
  std::vector<Reward> levelRewards;            // [0] for level 2; the last one for all above
  std::vector<DailyReward> dailyRewards;       // [0] for day 1; begins anew after the last
  int highestScore = 0, highestKills = 0, highestDeaths = 0, highestRating = 0,
      highestWave = 0;  // one match's figures are cut to these
  FIELDS(EconomyRules, catalogVersion, productPrefix, startBalances, trialMinutes, renamePrice, awardBoxPrice,
         awardBoxes, freeCredits, freeCreditsHours, freeCrateHours, dailyBonusHours, duplicatePrizeGolds,
         rewardsAfterMatch, highestReward, levelRewards, dailyRewards, highestScore, highestKills,
         highestDeaths, highestRating, highestWave)
};

// An item's own tuning as a record; defaults when it doesn't read.
template <class Record>
Record CustomData(const CatalogItem& item) {
  return ReadJson<Record>(item.CustomData, item.ItemId).value_or(Record{});
}

struct Economy {
  std::vector<CatalogItem> items;  // in the catalogue's order
  EconomyRules rules;

  const CatalogItem* Find(std::string_view itemId) const;  // none when unknown
  const CatalogItem* FindGun(int gunId) const;
  int HighestLevel() const { return highestLevel_; }  // where the table ends
  int MostOfBox(int box, RewardKind kind) const;      // that it can bring, in the highest league
  void Index();                                       // after the items have changed

 private:
  std::unordered_map<std::string, std::size_t> places_;
  std::unordered_map<int, std::size_t> guns_;
  int highestLevel_ = INT_MAX;
  // Box by box, by the name of the reward's kind.
  std::optional<std::vector<OrderedMap<std::string, int>>> mostOfBoxes_;
};
