/*
 * Loads the global and the friends' board through a chain of requests and shows them under two
 * tabs. The order is the friends list, the global top 25, the player's own entry if it is not
 * among them, and then the same two requests for friends. GoTo enters a step and sends its
 * request, a timer repeats it, and the matching answer leads to the next step. A reload runs
 * through the same chain while the old boards stay visible. Once they are ready, a second timer
 * fetches the details of the players on the open tab.
 */
#include "game/menu/social/leaderboards.h"

#include "engine/picture/screen.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/toggle.h"
#include "game/account/own.h"
#include "game/account/playfab_manager.h"
#include "game/account/social/facebook_controller.h"
#include "game/menu/hub/main_scene_connection.h"

namespace Leaderboards {

namespace {

constexpr int kPlaces = 25;
constexpr int kMonstersMap = 4;
constexpr int kAskAgain = 2, kPatience = 10;  // seconds
constexpr const char* kAsking = "AskAgain";
constexpr const char* kChecking = "CheckPlayers";

const std::vector<LeaderboardEntry> kNobody;

// True if the friends' board only contains the player.
bool IsAlone(const std::vector<LeaderboardEntry>& entries) {
  return entries.size() == 1 && entries.front().playFabId == Own::Id();
}

}

void LeaderboardsController::_OnEnable() {
  LeaderboardsView& view = View();
  view.globalToggle->SetOn(true);
  view.OnBtnBattleClickEvent.Hear(this, &LeaderboardsController::OnBattleBtn);
  view.OnBtnMorkinBattleClickEvent.Hear(this, &LeaderboardsController::OnMorkinBattleBtn);
  view.OnBtnGlobalTabClickEvent.Hear(this, &LeaderboardsController::OnGlobalTabBtn);
  view.OnBtnFriendsTabClickEvent.Hear(this, &LeaderboardsController::OnFriendsTabClickBtn);
  view.OnBtnAgainClickEvent.Hear(this, &LeaderboardsController::AskFromTheStart);
  auto& backend = *PlayFabManager::Instance();
  backend.PlayFabGameService().OnLeaderboardListLoaded.Hear(this,
                                                            &LeaderboardsController::OnLeaderboardListLoaded);
  backend.PlayFabLogin().OnFriendsListLoaded.Hear(this, &LeaderboardsController::OnFriendsListLoaded);
  backend.PlayFabLogin().OnLinkSuccess.Hear(this, &LeaderboardsController::OnLinkSuccess);
  // Hiding both tabs makes AreBoardsShown false, so the page opens with the loading picture and
  // not with boards from the last visit. It has to happen before AskFromTheStart, which checks
  // this.
  for (auto* board : {&view.global, &view.friends}) {
    board->scrollRect->SetVerticalPosition(1);
    board->tab->SetActive(false);
  }
  isFriendsTab = false;
  AskFromTheStart();
}

void LeaderboardsController::_OnDisable() {
  // A load interrupted here is not resumed; the next opening starts again with the friends list.
  StopTimer(kAsking);
  StopTimer(kChecking);
}

// --- loading ---

void LeaderboardsController::GoTo(Step next) {
  step = next;
  // The time limit applies to a single step, not to the whole chain.
  waited = 0;
  const bool isEmpty = next != Step::Ready && !AreBoardsShown();
  if (isEmpty) KeepPicture();  // the service often answers immediately
  View().loading->SetActive(isEmpty);
  View().failed->SetActive(false);
  if (next == Step::Ready) {
    StopTimer(kAsking);
    ShowTab();
  } else {
    Ask();
    StartTimer(kAsking, kAskAgain, kAskAgain, &LeaderboardsController::AskAgain);
  }
}

// Repeats the request, because the service ignores requests while it answers another one. Gives up after some
// time.
void LeaderboardsController::AskAgain() {
  // With 2 and 10 seconds, the request is repeated after 2, 4, 6 and 8 seconds, and the call after
  // 10 gives up.
  waited += kAskAgain;
  if (waited < kPatience) return Ask();
  if (AreBoardsShown()) return GoTo(Step::Ready);  // keeps the old ones
  // The step stays as it is. A late answer is therefore still accepted, and GoTo then hides the
  // failure and continues the chain.
  StopTimer(kAsking);
  View().loading->SetActive(false);
  View().failed->SetActive(true);
}

void LeaderboardsController::Ask() {
  auto& backend = *PlayFabManager::Instance();
  auto& boards = backend.PlayFabGameService();
  const std::string& statistic = View().StatName;
  switch (step) {
    case Step::Friends:
      return backend.PlayFabLogin().GetFriendsList({}, {}, false);
    case Step::Top:
      return boards.GetLeaderboard(statistic, 0, kPlaces, false);
    case Step::Own:
      // Asks for a single entry around the player, which is the player's own.
      // OnLeaderboardListLoaded takes it from the front of the list.
      return boards.GetLeaderboardAroundPlayer(statistic, Own::Id(), 1, false);
    case Step::FriendsTop:
      return boards.GetFriendLeaderboard(statistic, 0, kPlaces, false);
    case Step::FriendsOwn:
      return boards.GetFriendLeaderboardAroundPlayer(statistic, Own::Id(), 1, false);
    case Step::Ready:
      return;
  }
}

// Also called after each change to the friends list. The boards are then reloaded.
void LeaderboardsController::OnFriendsListLoaded(const PlayFabLogin::FriendList& list) {
  // The count is updated in any step, because it decides later whether friends' boards are
  // requested. The chain itself is not restarted in the middle of a load, so a second answer to a
  // repeated request can't throw it back.
  friendsCount = list.size();
  if (step == Step::Friends || step == Step::Ready) GoTo(Step::Top);
}

// Reloads the boards, so that the player's row shows their profile picture.
void LeaderboardsController::OnLinkSuccess(const std::string& platform) {
  if (platform == "Facebook") AskFromTheStart();
}

void LeaderboardsController::OnLeaderboardListLoaded(
    const std::string& statName, const std::shared_ptr<std::vector<LeaderboardEntry>>& entries,
    bool aroundPlayer, bool isFriends) {
  const Step answered = isFriends ? (aroundPlayer ? Step::FriendsOwn : Step::FriendsTop)
                                  : (aroundPlayer ? Step::Own : Step::Top);
  // Both pages of the menu can hear the same answer, and the statistic's name tells whose it is.
  // The step rejects duplicates: once the top 25 has moved the chain on to Own, a second top 25 no
  // longer matches. Without entries the step doesn't change, so the timer asks again.
  if (statName != View().StatName || step != answered || !entries) return;
  auto& board = isFriends ? View().friends : View().global;
  int& least = isFriends ? score25Friends : score25;
  if (aroundPlayer) {
    // `least` still holds the 25th score from the step before, so the own row is measured against
    // the same value as the board.
    if (!entries->empty()) board.me->SetData(entries->front(), least);
  } else if (!FillBoard(board, isFriends && IsAlone(*entries) ? kNobody : *entries, least)) {
    // The player is not among the entries, so their row needs a request of its own. A friends'
    // board with nobody but the player is treated as empty and also comes this way.
    return GoTo(isFriends ? Step::FriendsOwn : Step::Own);
  }
  // Removes friends left from an earlier load, since no request for friends will follow. The chain
  // then ends after the global board.
  if (friendsCount == 0) FillBoard(View().friends, kNobody, score25Friends);
  GoTo(isFriends || friendsCount == 0 ? Step::Ready : Step::FriendsTop);
}

// Returns true if the player is on the board.
bool LeaderboardsController::FillBoard(LeaderboardsView::Board& board,
                                       const std::vector<LeaderboardEntry>& entries, int& least) {
  // 25 entries give the score at index 24; 24 entries give 0. It is set before the rows are
  // filled, because they read it.
  least = entries.size() >= kPlaces ? entries[kPlaces - 1].value : 0;
  board.rows.Fit(entries,
                 [&](LeaderboardItem& row, const LeaderboardEntry& entry) { row.SetData(entry, least); });
  const auto own = std::ranges::find(entries, Own::Id(), &LeaderboardEntry::playFabId);
  if (own == entries.end()) return false;
  // The separate own row repeats the entry, so the player finds it without scrolling.
  board.me->SetData(*own, least);
  return true;
}

void LeaderboardsController::CheckPlayers() {
  LeaderboardItem::RequestNext(isFriendsTab ? View().friends.rows.Shown() : View().global.rows.Shown());
}

// --- buttons ---

// False until the boards have been loaded for the first time since the page opened.
bool LeaderboardsController::AreBoardsShown() const {
  return View().global.tab->ActiveSelf() || View().friends.tab->ActiveSelf();
}

void LeaderboardsController::ShowTab() {
  View().global.tab->SetActive(!isFriendsTab);
  View().friends.tab->SetActive(isFriendsTab);
  SelectFriendsTabState();
  // Loads the players' details only now, because the rows of a hidden tab don't receive the answers.
  StartTimer(kChecking, 0, 2, &LeaderboardsController::CheckPlayers);
}

void LeaderboardsController::SelectFriendsTabState() {
  const bool isEmpty = View().friends.rows.Shown().empty();
  // The Facebook controller and the account's login must both report a connection. If either
  // doesn't, an empty board offers to connect.
  const bool isConnected = FacebookController::Instance()->IsLoggedIn() && Own::Login().FacebookLoggedIn;
  View().friendsEmpty->SetActive(isEmpty && isConnected);
  View().friendsFacebookConnect->SetActive(isEmpty && !isConnected);
  View().friends.me->Owner().SetActive(!isEmpty);
}

void LeaderboardsController::OnGlobalTabBtn() {
  isFriendsTab = false;
  // During the first load, the click is just remembered, and GoTo opens the selected tab when the
  // boards are ready. Showing it earlier would make AreBoardsShown true before there is anything
  // to see.
  if (AreBoardsShown()) ShowTab();
}
void LeaderboardsController::OnFriendsTabClickBtn() {
  isFriendsTab = true;
  if (AreBoardsShown()) ShowTab();
}

void LeaderboardsController::OnBattleBtn() {
  Owner().Root().Get<MainSceneConnection>()->BattleNow();
}
void LeaderboardsController::OnMorkinBattleBtn() {
  Owner().Root().Get<MainSceneConnection>()->OwnGame(kMonstersMap, GameMode::GV);
}

}
