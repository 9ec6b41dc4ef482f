// What a tournament match and a match against monsters have brought: a row of rewards.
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

}

// What both strips have. The service has paid it all together with the match's report.
struct RewardStrip {
  std::shared_ptr<Template> torunamentRewardItemPrefab;  // none: nothing is shown
  Ref<SceneObject> torunamentRewardContent;              // the items' parent
  std::vector<Ref<MatchRewards::TournamentRewardItemView>> items;

  void ShowRewards(Component& controller, std::shared_ptr<MatchResultsInfo> results,
                   std::vector<Reward> rewards);
};

class MatchResultsTournamentView : public UIView {
 public:
  Ref<Text> curMatchScoreText;           // of this match alone
  Ref<TournamentBadge> tournamentBadge;  // score and place in the whole tournament
};

class MatchResultsTournamentController : public UIController<MatchResultsTournamentView>, public RewardStrip {
 public:
  void UpdateView(std::shared_ptr<MatchResultsInfo> matchResults);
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
  void UpdateView(const std::shared_ptr<MatchResultsInfo>& matchResults);
  void OnFadeOut() { Owner().SetActive(false); }  // the page has slid out
};
