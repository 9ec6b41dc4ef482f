// What a tournament match and a match against monsters bring: a row of rewards, granted one after the other.
#pragma once

#include "game/match_ui/award_boxes.h"
#include "services/tournaments/records.h"

// The store has tiles of the same names.
namespace MatchRewards {

class TournamentRewardItemView : public UIView {
 public:
  Ref<SceneObject> RewardCurrency_01, RewardCurrency_02;  // pictures of Golds and Credits
  Ref<SceneObject> RewardItemGrenades, RewardItemMedikits;
  Ref<Text> RewardItemCount;
};

class TournamentRewardItemController : public UIController<TournamentRewardItemView> {
 public:
  std::function<void()> OnRewardCompleted;  // the next one may follow
  bool CanReward = true;                    // not granted yet

  // Claims it and shows it. `getInfo`: the player's data is loaded anew afterwards.
  void Reward(bool getInfo, AwardBox::AwardType type, int amount);
};

}

// What both strips have.
struct RewardStrip {
  std::shared_ptr<Template> torunamentRewardItemPrefab;  // none: nothing is granted
  Ref<SceneObject> torunamentRewardContent;              // the items' parent
  int maxItems = 0;
  std::vector<Ref<MatchRewards::TournamentRewardItemController>> items;
  std::shared_ptr<MatchResultsInfo> mri;
  std::deque<AwardBox::AwardType> itemTypes;  // still to be granted
};

class MatchResultsTournamentView : public UIView {
 public:
  Ref<Text> curMatchScoreText, tournamentScoreText;  // of this match, of the whole tournament
  Ref<SceneObject> leaderboardRankNone, leaderboardRank1, leaderboardRank2, leaderboardRank3,
      leaderboardRank4_100, leaderboardRankPercent;
  Ref<Text> leaderboardRank1_100Text, leaderboardRankPercentText;

  void SetTournamentLeaderboardRank(int rank, int score, int score100);
};

class MatchResultsTournamentController : public UIController<MatchResultsTournamentView>, public RewardStrip {
 public:
  MatchResultsTournamentController() { maxItems = 2; }
  void UpdateView(std::shared_ptr<MatchResultsInfo> matchResults);  // starts the rewards
  void OnLeaderboardInfoUpdated(std::optional<GameOn::GetMatchLeaderboardResponse> info);
  void OnFadeOut() { Owner().SetActive(false); }  // the page has slid out

 protected:
  void _OnEnable() override;
  void _OnDisable() override;
};

class MatchResultGravemoorView : public UIView {};

class MatchResultGravemoorController : public UIController<MatchResultGravemoorView>, public RewardStrip {
 public:
  MatchResultGravemoorController() { maxItems = 4; }
  void UpdateView(std::shared_ptr<MatchResultsInfo> matchResults);  // starts the rewards
  void OnFadeOut() { Owner().SetActive(false); }                    // the page has slid out
};
