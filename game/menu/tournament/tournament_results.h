// How a tournament has ended for the player, and the prizes for its places.
#pragma once

#include "game/framework/core/popup_manager.h"
#include "game/menu/parts/rows.h"
#include "game/menu/tournament/tournament_rewards.h"
#include "services/backend/records/item_settings.h"
#include "services/tournaments/records.h"

class TournamentBadge;

class PopupTournamentCompletedView : public HidingPopupView {
 public:
  Ref<TournamentBadge> badge;  // the player's score and place
  Ref<SceneObject> ClaimButton, GotItButton;
  int goldsForOwned = 0;  // what the service gives instead of a prize that the player already owns
  std::optional<GameOn::GetMatchDetailsResponse> matchDetailsResponse;  // set before it is shown

  void OnLeaderboardInfoUpdated(const GameOn::GetMatchLeaderboardResponse* info);  // null if unknown
  void OnBtnClaimClick();
  void OnBtnGotItClick() { Close(); }

 protected:
  void WhenEnabled() override;

 private:
  void OnClaimPrizesSuccess(const std::vector<CrateOptionItem>& won);
  void OnClaimPrizesFail();
};

// The prizes of the current tournament, with a tile for each range of places.
class PopupTournamentRewardsView : public HidingPopupView {
 public:
  Rows<TournamentRewardItemController> rewards;
  std::array<Color, 3> medals;  // colours of the first ranges of places; the others get the last one

 protected:
  void WhenEnabled() override;
};
