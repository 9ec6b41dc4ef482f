// How a tournament has ended for the player, and what its places bring.
#pragma once

#include "game/menu/parts/rows.h"
#include "game/menu/shell/shell_popups.h"
#include "game/tournament/tournament_rewards.h"
#include "services/backend/records/item_settings.h"
#include "services/tournaments/records.h"

class TournamentBadge;

class PopupTournamentCompletedView : public HidingPopupView {
 public:
  Ref<TournamentBadge> badge;  // his score and place
  Ref<SceneObject> ClaimButton, GotItButton;
  int goldsForOwned = 0;  // that the service gives in place of a prize which he has already
  std::optional<GameOn::GetMatchDetailsResponse> matchDetailsResponse;  // set before it is shown

  void OnLeaderboardInfoUpdated(const GameOn::GetMatchLeaderboardResponse* info);  // none: nobody knows
  void OnBtnClaimClick();
  void OnBtnGotItClick() { Close(); }

 protected:
  void WhenEnabled() override;

 private:
  void OnClaimPrizesSuccess(const std::vector<CrateOptionItem>& won);
  void OnClaimPrizesFail();
};

// The prizes of the tournament on offer, a tile for each range of places.
class PopupTournamentRewardsView : public HidingPopupView {
 public:
  Rows<TournamentRewardItemController> rewards;
  std::array<Color, 3> medals;  // colours of the first ranges of places; the others get the last one

 protected:
  void WhenEnabled() override;
};
