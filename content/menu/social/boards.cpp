// The leaderboards: one for the rating, and one for matches against monsters.
#include "content/menu/menu.h"
#include "content/menu/social/look.h"
#include "content/menu/social/social.h"
#include "game/menu/social/leaderboards.h"
#include "game/menu/social/social_link.h"

using namespace MenuLook;
using namespace SocialLook;
using Leaderboards::LeaderboardsController;
using Leaderboards::LeaderboardsView;

namespace {

// kOwnRow is the height of the player's own row at the bottom of a board. The list ends kOwnRow +
// kBetween = 122 units above that bottom, so the two don't overlap.
constexpr float kBetween = 8, kOwnRow = 114;

// Builds a board under area, hidden, and stores its parts in board. The rows of the list and the
// player's own row come from the same builder, so both follow hasLeague.
SceneObject& AddBoard(SceneObject& area, const std::string& name, LeaderboardsView::Board& board,
                      bool hasLeague) {
  SceneObject& tab = area.AddChild(name);
  PlaceOf(tab) = Place();
  tab.SetActive(false);
  board.tab = &tab;
  board.scrollRect = &Child<ScrollView>(tab, "List");
  board.scrollRect->place = Place::Fill({.bottom = kOwnRow + kBetween});
  board.scrollRect->MakeColumn(kRowGap);
  // Captures hasLeague by value, because the template is kept in the board and outlives this call.
  board.rows.row =
      std::make_shared<Template>([hasLeague](SceneObject& row) { BuildBoardRow(row, hasLeague); });
  board.rows.content = board.scrollRect->content;
  // Sits beside the list rather than in its content, so it stays in place while the list scrolls.
  SceneObject& me = tab.AddChild("leaderboardItemMe");
  BuildBoardRow(me, hasLeague);
  PlaceOf(me) = {{0, 0}, {1, 0}, {0.5f, 0}, {0, 0}, {0, kOwnRow}};
  board.me = me.Get<LeaderboardItem>();
  return tab;
}

// Adds what is shown while the friends' leaderboard is empty: how to find friends, and a button for linking
// the social network.
void AddWithoutFriends(SceneObject& tab, LeaderboardsView& view) {
  view.friendsEmpty = &Empty(tab, "podium", "board_no_friends");
  view.friendsFacebookConnect = &Empty(tab, "friends", "board_connect");
  // A child of the hint, so the button is shown and hidden together with it.
  SceneObject& connect = view.friendsFacebookConnect->AddChild("Connect");
  PlaceOf(connect) = {Anchor::Center, {0, -250}, {Columns(1), kFinger}};
  AddSocialLink(connect);
}

void AddFailure(SceneObject& area, LeaderboardsView& view) {
  SceneObject& failed = area.AddChild("failed");
  PlaceOf(failed) = Place();
  // The text and the retry button share this parent, so switching view.failed switches both.
  failed.SetActive(false);
  Empty(failed, "reload", "board_failed");
  PlainButton(failed, "btnAgain", {Anchor::Center, {0, -200}, {Columns(1), kFinger}}, "board_again")
      .OnClick.Add(&view, &LeaderboardsView::OnBtnAgainClick);
  view.failed = &failed;
}

}

void FillBoards(LeaderboardsController& controller, const char* titleKey, bool isAgainstMonsters) {
  LeaderboardsView& view = controller.View();
  SceneObject& page = view.Owner();
  AddHeader(view, titleKey, {}, &LeaderboardsView::OnBtnBackClick);
  const auto tabs = SideTabs(page, {"board_world", "board_friends"});
  view.globalToggle = tabs.front();
  // With two tabs, one listener is enough: the first toggle going on means world, and going off
  // means friends.
  view.globalToggle->OnChanged.Add(
      [&view](bool on) { on ? view.OnBtnGlobalTabClick() : view.OnBtnFriendsTabClick(); });

  SceneObject& area = page.AddChild("Area");
  PlaceOf(area) = Rest(kColumn);
  view.global.rows.empty =
      &Empty(AddBoard(area, "Global", view.global, !isAgainstMonsters), "podium", "board_empty");
  AddWithoutFriends(AddBoard(area, "Friends", view.friends, !isAgainstMonsters), view);
  view.loading = &Busy(area);
  AddFailure(area, view);
  // Otherwise StatName keeps the value that the view already has.
  if (isAgainstMonsters) view.StatName = "GV_BestScore";
  AddBattleButton(page).OnClick.Add(&view, isAgainstMonsters ? &LeaderboardsView::OnBtnMorkinBattleClick
                                                             : &LeaderboardsView::OnBtnBattleClick);
}
