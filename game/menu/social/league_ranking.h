// The players with the highest rating. If the local player isn't among them, also shows those ranked around
// them. Opens on top of the leagues page.
#pragma once

#include "game/menu/parts/rows.h"
#include "game/menu/shell/menu_page.h"
#include "game/menu/social/leaderboard_item.h"

class ScrollView;

namespace Leagues {

class LeaderboardsView : public MenuPageView {
 public:
  Rows<LeaderboardItem> rows;
  Ref<ScrollView> scrollRect;
  Ref<LeaderboardItem> leaderboardItemMe;  // shown below the list while the player's own row is further down
  // Shown until the first answer; `failed` replaces `loading` after some time.
  Ref<SceneObject> loading, failed;

  Event<> OnBtnBattleClickEvent;
  void OnBtnBattleClick() { OnBtnBattleClickEvent.Raise(); }
};

class LeaderboardsController : public UIController<LeaderboardsView> {
 protected:
  void _OnEnable() override;
  void _OnDisable() override;

 private:
  void AskForTop();
  void OnLeaderboardListLoaded(const std::string& statName,
                               const std::shared_ptr<std::vector<LeaderboardEntry>>& entries,
                               bool aroundPlayer, bool isFriends);
  void Fill();
  void OnScrollChanged();
  void CheckPlayers();
  void OnBattleBtn();

  std::vector<LeaderboardEntry> top, around;
  int questions = 0;  // requests without an answer
  // True after the first successful visit. The cached answers then already include the last match.
  bool isAnswered = false;
};

}
