// The leaderboards of all players and of the player's friends. The menu contains this page twice: one ranks
// players by rating, the other by their results against monsters.
#pragma once

#include "game/account/playfab_login.h"
#include "game/menu/parts/rows.h"
#include "game/menu/shell/menu_page.h"
#include "game/menu/social/leaderboard_item.h"

class ScrollView;
class Toggle;

namespace Leaderboards {

class LeaderboardsView : public MenuPageView {
 public:
  struct Board {
    Rows<LeaderboardItem> rows;
    Ref<LeaderboardItem> me;  // the local player's own row, which is always visible
    Ref<ScrollView> scrollRect;
    Ref<SceneObject> tab;
  };
  std::string StatName = "Rating";
  Board global, friends;
  Ref<Toggle> globalToggle;
  Ref<SceneObject> loading, failed;  // shown instead of the boards; `failed` has a button that tries again
  // Shown if the friends' board is empty: friendsFacebookConnect until the player has connected their social
  // network account, friendsEmpty after that.
  Ref<SceneObject> friendsEmpty, friendsFacebookConnect;

  Event<> OnBtnBattleClickEvent, OnBtnMorkinBattleClickEvent, OnBtnGlobalTabClickEvent,
      OnBtnFriendsTabClickEvent;
  Event<> OnBtnAgainClickEvent;

  void OnBtnBattleClick() { OnBtnBattleClickEvent.Raise(); }
  void OnBtnMorkinBattleClick() { OnBtnMorkinBattleClickEvent.Raise(); }
  void OnBtnGlobalTabClick() { OnBtnGlobalTabClickEvent.Raise(); }
  void OnBtnFriendsTabClick() { OnBtnFriendsTabClickEvent.Raise(); }
  void OnBtnAgainClick() { OnBtnAgainClickEvent.Raise(); }
};

class LeaderboardsController : public MenuPageController<LeaderboardsView> {
 protected:
  void _OnEnable() override;
  void _OnDisable() override;

 private:
  // What is being loaded. Each answer starts the next step.
  enum class Step { Friends, Top, Own, FriendsTop, FriendsOwn, Ready };
  void GoTo(Step next);
  void Ask();
  void AskAgain();
  void AskFromTheStart() { GoTo(Step::Friends); }

  void OnFriendsListLoaded(const PlayFabLogin::FriendList& list);
  void OnLeaderboardListLoaded(const std::string& statName,
                               const std::shared_ptr<std::vector<LeaderboardEntry>>& entries,
                               bool aroundPlayer, bool isFriends);
  bool FillBoard(LeaderboardsView::Board& board, const std::vector<LeaderboardEntry>& entries, int& score25);
  void OnLinkSuccess(const std::string& platform);
  bool AreBoardsShown() const;
  void ShowTab();
  void SelectFriendsTabState();
  void CheckPlayers();

  void OnBattleBtn();
  void OnMorkinBattleBtn();
  void OnGlobalTabBtn();
  void OnFriendsTabClickBtn();

  Step step = Step::Friends;
  int waited = 0;  // seconds without an answer in this step
  bool isFriendsTab = false;
  std::size_t friendsCount = 0;
  int score25 = 0, score25Friends = 0;  // the 25th player's score on each board, or 0
};

}
