// The best by rating and, when the player stands further down, those around him. It lies over the leagues'
// page.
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
  Ref<LeaderboardItem> leaderboardItemMe;  // pinned below the list while his own row lies further down
  Ref<SceneObject> loading, failed;        // until the first answer; the latter after a while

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
  int questions = 0;        // without an answer
  bool isAnswered = false;  // at an earlier visit in this menu: what is kept knows of the last match
};

}
