// What a tournament match and a match against monsters bring: a row of rewards, granted one after the other.
#pragma once

#include "game/match_ui/award_boxes.h"
#include "services/tournaments/records.h"

class TournamentBadge;

// The store has tiles of the same names.
namespace MatchRewards {

class TournamentRewardItemView : public UIView {
 public:
  Ref<SceneObject> RewardCurrency_01, RewardCurrency_02;  // pictures of Golds and Credits
  Ref<SceneObject> RewardItemGrenades, RewardItemMedikits;
  Ref<Text> RewardItemCount;

  void UpdateView(AwardBox::AwardType type, int amount);  // an amount of 0 is shown faded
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
  std::vector<Ref<MatchRewards::TournamentRewardItemController>> items;
  std::deque<Reward> itemTypes;  // still to be granted, and how much of each

  // When all that the match has changed is stored: the service reckons with it.
  void StartRewards(Component& controller, const std::vector<Reward>& rewards);

 private:
  void MakeItems();
  void GiveNext();
};

class MatchResultsTournamentView : public UIView {
 public:
  Ref<Text> curMatchScoreText;           // of this match alone
  Ref<TournamentBadge> tournamentBadge;  // score and place in the whole tournament
};

class MatchResultsTournamentController : public UIController<MatchResultsTournamentView>, public RewardStrip {
 public:
  void UpdateView(std::shared_ptr<MatchResultsInfo> matchResults);  // starts the rewards
  void OnLeaderboardInfoUpdated(const std::optional<GameOn::GetMatchLeaderboardResponse>& info);
  void OnFadeOut() { Owner().SetActive(false); }  // the page has slid out

 protected:
  void _OnEnable() override;

 private:
  std::shared_ptr<MatchResultsInfo> mri;
};

class MatchResultGravemoorView : public UIView {};

class MatchResultGravemoorController : public UIController<MatchResultGravemoorView>, public RewardStrip {
 public:
  void UpdateView(const std::shared_ptr<MatchResultsInfo>& matchResults);  // starts the rewards
  void OnFadeOut() { Owner().SetActive(false); }                           // the page has slid out
};
