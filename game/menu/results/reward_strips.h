// The pages that show the rewards of a tournament match, and of a match against monsters.
#pragma once

#include "game/menu/results/award_boxes.h"
#include "services/tournaments/records.h"

class TournamentBadge;

// In a namespace, because the store has classes with the same names.
namespace MatchRewards {

class TournamentRewardItemView : public UIView {
 public:
  Ref<SceneObject> RewardCurrency_01, RewardCurrency_02;  // pictures of Golds and Credits
  Ref<SceneObject> RewardItemGrenades, RewardItemMedikits;
  Ref<Text> RewardItemCount;

  void UpdateView(AwardBox::AwardType type, int amount);  // an amount of 0 is shown faded
};

}

// Shared by both pages. The service pays all these rewards when it receives the report of the match.
struct RewardStrip {
  std::shared_ptr<Template> torunamentRewardItemPrefab;  // null: shows nothing
  Ref<SceneObject> torunamentRewardContent;              // the parent of the items
  std::vector<Ref<MatchRewards::TournamentRewardItemView>> items;

  void ShowRewards(Component& controller, std::shared_ptr<MatchResultsInfo> results,
                   std::vector<Reward> rewards);
};

class MatchResultsTournamentView : public UIView {
 public:
  Ref<Text> curMatchScoreText;           // the score of this match only
  Ref<TournamentBadge> tournamentBadge;  // shows score and place in the whole tournament
};

class MatchResultsTournamentController : public UIController<MatchResultsTournamentView>, public RewardStrip {
 public:
  void UpdateView(std::shared_ptr<MatchResultsInfo> matchResults);
  void OnLeaderboardInfoUpdated(const std::optional<GameOn::GetMatchLeaderboardResponse>& info);
  void OnFadeOut() { Owner().SetActive(false); }  // called when the page has slid out

 protected:
  void _OnEnable() override;

 private:
  std::shared_ptr<MatchResultsInfo> mri;
};

class MatchResultGravemoorView : public UIView {};

class MatchResultGravemoorController : public UIController<MatchResultGravemoorView>, public RewardStrip {
 public:
  void UpdateView(const std::shared_ptr<MatchResultsInfo>& matchResults);
  void OnFadeOut() { Owner().SetActive(false); }  // called when the page has slid out
};
