// Friends, names and the link to the social network in the real menu. Other players send requests to the
// backend directly.
#include "app/service_host.h"
#include "content/content.h"
#include "content/menu/menu.h"
#include "engine/net/http.h"
#include "engine/scene/find.h"
#include "engine/scene/scenes.h"
#include "engine/storage/files.h"
#include "engine/ui/pointer.h"
#include "engine/ui/steps.h"
#include "engine/ui/toggle.h"
#include "game/account/own.h"
#include "game/account/playfab_manager.h"
#include "game/framework/texts/localization_text.h"
#include "game/menu/friends/friend_list.h"
#include "game/menu/friends/friends.h"
#include "game/menu/friends/recent_teams.h"
#include "game/menu/friends/search_friend.h"
#include "game/menu/friends/social_friends.h"
#include "game/menu/hub/main_scene_connection.h"
#include "game/menu/parts/player_profile.h"
#include "game/menu/parts/your_reward.h"
#include "game/menu/paying/store_popups.h"
#include "game/menu/shell/menu_hud.h"
#include "game/menu/social/kill_signs.h"
#include "game/menu/social/leaderboards.h"
#include "game/menu/social/league_ranking.h"
#include "game/menu/social/leagues.h"
#include "game/menu/social/profile.h"
#include "game/menu/social/rename.h"
#include "game/menu/welcome/new_league.h"
#include "game/widgets/navigation.h"
#include "game/widgets/toggle_button.h"
#include "game/widgets/tournament_badge.h"
#include "services/panels/panel.h"
#include "services/social/social_network.h"
#include "tests/support/hands.h"
#include "tests/support/shop.h"

namespace {

// Plays the friends, ranking, league and profile pages against a backend that the fixture hosts
// itself. The game reaches it directly or, after AskByHttp(), through a mounted address where
// isSilent and answerDelay make the service fail or lag. Someone() and Friend() create other
// players with their own sessions, while Login(), Own::Store() and the buttons act for the player
// on the screen. What others do reaches a page when it loads its data again, so tests reopen the
// page or let time pass.
class SocialPagesTest : public BackendTest {
 protected:
  SocialPagesTest() {
    BackendClient::SetShared(std::make_unique<BackendClient>(host.Backend()));
    RegisterContent();
  }
  // Sends these requests to the same backend that the game uses, so other players and the player
  // on the screen share one world. It stays direct even after AskByHttp(), so others can act while
  // the service is silent for the game.
  BackendAnswer Answer(const BackendRequest& request) override { return host.Backend().Handle(request); }

  // Tests must call this before they use LoggedInUserInfo. The ASSERT leaves just this method: the
  // test itself goes on after a failed login.
  void Open(const std::string& page) {
    RegisterMenuVisit("Menu/" + page);
    Scenes::Load("Menu/" + page);
    Play(2);
    ASSERT_TRUE(Login().LoggedInUserInfo);
  }
  // Switching the page off and on makes it load its lists at once, without loading the scene
  // again.
  void OpenFriendsAgain() {
    SceneObject& page = Find<FriendsController>()->Owner();
    page.SetActive(false);
    page.SetActive(true);
    Play(0.5f);
  }
  // Process, identity and phone are all derived from the name, so players with different names
  // stay apart. The new player has a name but no saved progress.
  Game Someone(const std::string& name) {
    Game game = NewGame("process of " + name);
    game.SignIn("identity of " + name, "phone of " + name);
    game.Ask("SetDisplayName", {{"name", name}});
    return game;
  }
  // The request goes to the player on the screen, whose id is known only after Open().
  static void AskForFriendship(Game& game) {
    game.Result("requestFriend", {{"friendPlayFabId", Login().LoggedInUserInfo->playFabId}});
  }
  // Makes both halves of a friendship: the other player asks, and the player on the screen
  // accepts. The page may need a moment or a reopening to show it.
  Game Friend(const std::string& name) {
    Game game = Someone(name);
    AskForFriendship(game);
    Login().AcceptFriend(game.id, true);
    return game;
  }
  static PlayFabLogin& Login() { return Own::Login(); }
  static PlayerSettingsData& Profile() { return *Own::Profile(); }

  // Checks that the button can be reached before tapping it, so a popup that covers it fails the
  // test. The ASSERT leaves just this method. The half second after the tap counts in tests that
  // measure time.
  static void Press(const std::string& name) {
    ASSERT_TRUE(CanPress(name)) << name << " isn't there, or is covered";
    Tap(*FindByName(name));
    Play(0.5f);
  }
  static void DoubleClick(const std::string& name) {
    ::DoubleClick(*FindByName(name));
    Play(0.5f);
  }
  // Lists the row's buttons in their order, with a space after each, so one comparison covers
  // which actions are offered, their order and that there are no others.
  static std::string ActionsOf(const Friends::FriendItem& row) {
    std::string names;
    for (const Button* button : row.Owner().FindChild("Inside/Actions")->GetAllBelow<Button>())
      names += button->Owner().name + " ";
    return names;
  }
  static std::string Label(const std::string& tab) {
    return FindByName(tab)->FindChild("Label")->Get<Text>()->text;
  }

  // Replaces the direct connection. Call it before Open(), so that the page's requests take this
  // way from the start. Both switches are read when a request arrives: changing them later doesn't
  // affect requests that are already waiting.
  void AskByHttp() {
    Http::Mount("http://service", [this](const HttpRequest& request) {
      if (isSilent) return HttpAnswer{.delay = 1e6};
      HttpAnswer answer = host.AnswerBackend(request);
      answer.delay = answerDelay;
      return answer;
    });
    BackendClient::SetShared(std::make_unique<BackendClient>("http://service"));
  }
  // The mounted handler holds a pointer to this fixture, so it has to go before the fixture's
  // members do.
  ~SocialPagesTest() override { Http::Mount("http://service", {}); }

  // Requests sent while this is true stay unanswered even after it is set back. Tests therefore
  // play about eleven more seconds until these have timed out.
  bool isSilent = false;
  // In seconds, and only for requests that come through AskByHttp().
  double answerDelay = 0;
  ServiceHost host{Files::PlayerFolder() / "services", LoadEconomy(), {}};
};

TEST_F(SocialPagesTest, FriendsCanBeAcceptedBlockedUnblockedAndRemoved) {
  Open("Friends");
  EXPECT_EQ(Label("friends_accepted"), "Friends (0/0)");
  Game zoe = Someone("Zoe");
  AskForFriendship(zoe);
  OpenFriendsAgain();
  EXPECT_EQ(Label("friends_requests"), "Requests (1)");
  Press("friends_requests");
  Press("btnAccept");
  EXPECT_EQ(Label("friends_accepted"), "Friends (1/1)");
  Press("friends_accepted");
  EXPECT_TRUE(FindByName("onlineStatus"));

  Press("btnBlock");
  Press("btnCancel");
  // Cancelling the question must change nothing; confirming it below takes the friend off the
  // list.
  EXPECT_EQ(Label("friends_accepted"), "Friends (1/1)");
  Press("btnBlock");
  Press("btnConfirm");
  EXPECT_EQ(Label("friends_accepted"), "Friends (0/0)");
  Press("friends_black_list");
  EXPECT_TRUE(CanPress("btnDelete"));  // they are still friends in the backend
  Press("btnUnblock");
  EXPECT_FALSE(FindByName("btnUnblock"));

  Press("friends_title");
  // Blocking only hid the friendship. It still exists in the backend, so unblocking brings the
  // friend back without a new request.
  EXPECT_EQ(Label("friends_accepted"), "Friends (1/1)");
  Press("btnDelete");
  Press("btnConfirm");
  EXPECT_EQ(Label("friends_accepted"), "Friends (0/0)");
  EXPECT_FALSE(FindByName("btnDelete"));
}

TEST_F(SocialPagesTest, ADoubleClickOnUnblockAsksForNoFriendship) {
  Open("Friends");
  Game zoe = Someone("Zoe");
  // Puts Zoe on the page of recent players without playing a match with her.
  Profile().Progress.RecentPlayers = {{"Zoe", zoe.id}};
  Login().BlockPlayer(zoe.id, true);
  Play(0.5f);
  Press("friends_recent");
  DoubleClick("btnUnblock");
  // Unblocking puts btnAdd into the row. If the second click reached it, a request would now be
  // waiting for approval.
  EXPECT_FALSE(FindByName("waitingForApproval"));
  EXPECT_TRUE(CanPress("btnAdd"));
}

// After the first click, the next player's row moves up to that place.
TEST_F(SocialPagesTest, ADoubleClickInAListAffectsOnePlayerOnly) {
  Open("Friends");
  // Four players per list, so that there is still a next row to move up after each double click,
  // even in the list of requests, which is used twice.
  for (int i = 0; i < 4; ++i) {
    Game asking = Someone("Asking " + ToText(i));
    AskForFriendship(asking);
    Login().RequestFriend(Someone("Asked " + ToText(i)).id, false);
    Login().BlockPlayer(Someone("Blocked " + ToText(i)).id, false);
  }
  OpenFriendsAgain();
  using enum Friends::FriendItem::Type;
  for (const auto& [tab, button, type] : {std::tuple{"friends_requests", "btnAccept", Incoming},
                                          {"friends_requests", "btnDecline", Incoming},
                                          {"friends_outgoing", "btnTakeBack", Outgoing},
                                          {"friends_black_list", "btnUnblock", Blocked}}) {
    Press(tab);
    // The row type's number is also the index of its section in the list.
    const auto& rows = Find<FriendList>()->sections[static_cast<std::size_t>(type)].scrollRect->content;
    const std::size_t before = rows->Children().size();
    DoubleClick(button);
    // Exactly one row less. If the second click hit the row that moved up, two would be gone.
    EXPECT_EQ(rows->Children().size(), before - 1) << button;
  }
}

TEST_F(SocialPagesTest, PlayersAreFoundByNameAndCanBeAskedForFriendship) {
  Open("Friends");
  Game zoe = Someone("Zoe");
  Press("friends_search");
  const Ref<SearchFriend> search = Find<SearchFriend>();
  Type(search->inputField, "Nobody");
  Play(0.5f);
  EXPECT_TRUE(search->rejectHint->ActiveSelf());
  // The spaces around the name must not keep the search from finding Zoe.
  Type(search->inputField, " Zoe ");
  Play(0.5f);
  EXPECT_FALSE(search->rejectHint->ActiveSelf());
  EXPECT_EQ(search->item->Id(), zoe.id);
  Press("btnAdd");
  EXPECT_FALSE(FindByName("btnAdd"));
  EXPECT_TRUE(FindByName("waitingForApproval"));
  Play(0.2f);  // the new button ignores double clicks
  Press("btnTakeBack");
  EXPECT_TRUE(FindByName("btnAdd"));
}

// Loading the lists again, which happens every ten seconds, must not make the button new.
TEST_F(SocialPagesTest, PlayersCanBeAddedAtAnyMoment) {
  Open("Friends");
  Game zoe = Someone("Zoe");
  Press("friends_search");
  Type(Find<SearchFriend>()->inputField, "Zoe");
  Play(1);
  int ignored = 0;
  // Checks in each frame, because a button that is new for a few frames would ignore a press just
  // then.
  for (int frame = 0; frame < 600; ++frame, PlayFrame()) ignored += !CanPress("btnAdd");
  EXPECT_EQ(ignored, 0);
}

// The player types another name, but then removes the friend who was found before. The press starts the new
// search, and its answer arrives while the game asks whether to remove the friend.
TEST_F(SocialPagesTest, OnlyTheFriendInTheQuestionIsRemoved) {
  AskByHttp();
  Open("Friends");
  Friend("Zoe");
  const Game max = Friend("Max");
  Play(0.5f);
  Press("friends_search");
  const Ref<SearchFriend> search = Find<SearchFriend>();
  Type(search->inputField, "Zoe");
  Play(0.5f);
  // Shorter than the half second that Press() plays, so the answer for Max arrives while the
  // question about Zoe is still open.
  answerDelay = 0.2;
  Tap(search->inputField);
  // The text is fed without ending the input. The press on btnDelete does that and thereby starts
  // the search.
  Input::FeedText("Max");
  Press("btnDelete");
  // Makes sure that the dangerous moment is reached: the row behind the question already shows
  // Max.
  ASSERT_EQ(search->item->Id(), max.id);
  Press("btnConfirm");
  Play(3);
  const auto& friends = Find<FriendList>()->sections[0].scrollRect->content->Children();
  ASSERT_EQ(friends.size(), 1u);
  EXPECT_EQ(friends.front()->Get<Friends::FriendItem>()->Id(), max.id);
}

// The friend's row disappears while the game asks.
TEST_F(SocialPagesTest, FriendsCanBeBlockedEvenIfTheyLeaveDuringTheQuestion) {
  Open("Friends");
  Game zoe = Friend("Zoe");
  Play(0.5f);
  Press("btnBlock");
  // Zoe ends the friendship in the backend. The page notices when it loads the lists again, which
  // the eleven seconds below include.
  zoe.Result("removeFriend", {{"friendPlayFabId", Own::Id()}});
  Play(11);
  Press("btnConfirm");
  Press("friends_black_list");
  EXPECT_TRUE(CanPress("btnUnblock"));
}

TEST_F(SocialPagesTest, AReopenedProfileShowsThatARequestWasSent) {
  Open("Friends");
  Game zoe = Someone("Zoe");
  ShowPlayerProfile(zoe.id);
  Play(0.5f);
  Press("AddToFriendsButton");
  Find<PopupPlayerProfileView>()->Close();
  ShowPlayerProfile(zoe.id);
  Play(0.5f);
  EXPECT_FALSE(FindByName("AddToFriendsButton"));
  // A request that was sent but not accepted already counts here: the profile offers to take it
  // back with the same button that removes a friend.
  EXPECT_TRUE(FindByName("RemoveFromFriendsButton"));
}

TEST_F(SocialPagesTest, RecentPlayersHaveTheSameActionsAsInTheLists) {
  Open("Friends");
  Game zoe = Someone("Zoe");
  AskForFriendship(zoe);
  Profile().Progress.RecentPlayers = {{"Zoe", zoe.id}};
  Profile().Progress.HasNewRecentPlayers = true;
  OpenFriendsAgain();
  const auto& page = *Find<FriendsController>();
  EXPECT_TRUE(page.recentTeamsTabNotification->ActiveSelf());
  Press("friends_recent");
  // Opening the tab clears the mark on the page as well as the stored flag, so it doesn't return
  // on the next visit.
  EXPECT_FALSE(page.recentTeamsTabNotification->ActiveSelf());
  EXPECT_FALSE(Profile().Progress.HasNewRecentPlayers);
  Press("btnAccept");
  // After accepting, the row must change from the actions for a request to those for a friend.
  EXPECT_EQ(ActionsOf(*Find<RecentTeams>()->rows.Shown()[0]), "btnDelete btnBlock ");
}

TEST_F(SocialPagesTest, RowsOfferWhatFitsThePlayer) {
  Open("Friends");
  Game asking = Someone("Asking");
  AskForFriendship(asking);
  const Game asked = Someone("Asked"), blocked = Someone("Blocked");
  Login().RequestFriend(asked.id, false);
  Login().BlockPlayer(blocked.id, false);
  // One player for each relation: friend, asked, asking, blocked and stranger. The order is also
  // that of the rows, since the recent players are filled from this list. The actions serve as the
  // players' names there, which makes a wrong row easy to recognise.
  const std::vector<std::pair<std::string, std::string>> expected{
      {Friend("Friend").id, "btnDelete btnBlock "},
      {asked.id, "btnTakeBack "},
      {asking.id, "btnAccept btnDecline "},
      {blocked.id, "btnUnblock "},
      {Someone("Stranger").id, "btnAdd btnBlock "}};
  Profile().Progress.RecentPlayers.clear();
  for (const auto& [id, actions] : expected) Profile().Progress.RecentPlayers.push_back({actions, id});
  OpenFriendsAgain();
  Press("friends_recent");
  for (const float seconds : {0.0f, 11.0f}) {  // before and after the lists are loaded again
    Play(seconds);
    std::vector<std::pair<std::string, std::string>> shown;
    for (const auto& row : Find<RecentTeams>()->rows.Shown()) shown.emplace_back(row->Id(), ActionsOf(*row));
    EXPECT_EQ(shown, expected);
  }
}

// The game can only mark 25 requests as seen at a time.
TEST_F(SocialPagesTest, AllNewRequestsAreMarkedAsSeen) {
  Open("Friends");
  // One more than fits into a single request, so the game has to send a second one.
  for (int i = 0; i < 26; ++i) {
    Game game = Someone("Player " + std::to_string(i));
    AskForFriendship(game);
  }
  OpenFriendsAgain();
  // Section 2 holds the incoming requests; section 0, used in other tests, holds the friends.
  const Ref<SceneObject> news = Find<FriendList>()->sections[2].notification;
  Play(2);
  EXPECT_TRUE(news->ActiveSelf());
  Press("friends_requests");
  // Half a second after opening the tab, the mark is still there. It disappears within the next
  // one and a half.
  EXPECT_TRUE(news->ActiveSelf());
  Play(1.5f);
  EXPECT_FALSE(news->ActiveSelf());
  EXPECT_EQ(Login().FriendsNotificationCount, 0);  // the first page is updated, too
}

// The backend accepts 500 friends, but only 50 open requests at a time.
TEST_F(SocialPagesTest, FiveHundredFriendsAppearImmediately) {
  Open("Friends");
  // The page is closed while the friends are made, so that opening it below is what has to show
  // all 500 within 0.2 seconds.
  Find<FriendsController>()->Owner().SetActive(false);
  for (int group = 0; group < 10; ++group) {
    for (int i = 0; i < 50; ++i) {
      Game game = Someone("Friend " + std::to_string(group * 50 + i));
      AskForFriendship(game);
      Login().AcceptFriend(game.id, false);
    }
    Play(0.1f);
  }
  Find<MenuPages>()->Open<FriendsController>();
  Play(0.2f);
  EXPECT_EQ(Label("friends_accepted"), "Friends (500/500)");
  const auto& rows = Find<FriendList>()->sections[0].scrollRect->content->Children();
  EXPECT_EQ(rows.back()->Get<Friends::FriendItem>()->levelText->text, "00");  // this friend has no profile

  // A gamepad can move down the whole list, although rows are disabled while out of view.
  Vec2 at = ScreenRectOf(*rows.front()).Centre();
  // Each step should move one row down, so 30 steps from the first row lead to rows[30]. The short
  // pause after each step lets the list scroll and enable the rows that come into view.
  for (int step = 0; step < 30; ++step) {
    at = StepFrom(at, {0, -1});
    Play(0.04f);
  }
  EXPECT_TRUE(Pointer::ControlAt(at)->IsBelow(*rows[30]));
}

TEST_F(SocialPagesTest, ANewLeagueGivesItsCrateAndAllPagesShowTheSameRating) {
  Open("Home");
  PlayFabStore& store = Own::Store();
  // The last number is the rating won, 15, which every page below has to show.
  store.MatchEnded(9, 1, 1, true, 15);
  Profile().Progress.LeagueWasOpened.Set("Bronze", false);  // the results of the match do this
  // Stores the changed progress, so that the data loaded by the next line doesn't bring back the
  // old state of the league.
  PlayFabManager::Instance()->SetUserData("Progress", JsonText(Profile().Progress), true);
  store.GetCombinedInfo({});
  Play(0.5f);
  ShowPopup<PopupNewLeagueView>();
  Play(0.1f);
  EXPECT_EQ(Find<PopupNewLeagueView>()->ratingText->text, "15");
  Press("btnOpen");
  Play(2.5f);  // the crate opens
  EXPECT_FALSE(Find<PopupNewLeagueView>());
  EXPECT_TRUE(Find<PopupYourRewardView>());
  EXPECT_TRUE(Profile().Progress.LeagueWasOpened.Get("Bronze"));
  // The reward would otherwise cover the buttons of the pages that follow.
  PopupManager::Instance()->CloseAllPopups();

  const MenuPages& pages = *Find<MenuPages>();
  pages.Open<LeaguesController>();
  EXPECT_EQ(pages.Find<LeaguesController>()->View().CurrentRating->text, "15");
  EXPECT_EQ(pages.Find<LeaguesController>()->View().WelcomeRewardText->text, "LEAGUE CRATE");
  Press("btnRanking");
  EXPECT_EQ(Find<Leagues::LeaderboardsController>()->View().rows.Shown().front()->rating->text, "15");
  pages.Find<LeaguesController>()->Owner().SetActive(false);
  pages.Open<Leaderboards::LeaderboardsController>();
  Play(0.5f);
  EXPECT_EQ(pages.Find<Leaderboards::LeaderboardsController>()->View().global.me->rating->text, "15");
  pages.Find<Leaderboards::LeaderboardsController>()->Owner().SetActive(false);
  pages.Open<PlayerProfileController>();
  Play(0.5f);
  // The other pages have shown the number 15; the profile shows the place instead. Nobody else has
  // played, so that is the first.
  EXPECT_TRUE(pages.Find<PlayerProfileController>()->View().careerRank->leaderboardRank1->Active());
}

TEST_F(SocialPagesTest, ABoardOpensWithAllPlayersAndShowsNoRankWithoutPoints) {
  Open("Leaderboards");
  Game zoe = Someone("Zoe");
  zoe.Result("matchEnded", {{"score", 9}, {"kills", 1}, {"deaths", 1}, {"victory", true}, {"rating", 7}});
  const MenuPages& pages = *Find<MenuPages>();
  const auto& view = pages.Find<Leaderboards::LeaderboardsController>()->View();
  Press("board_friends");
  EXPECT_TRUE(view.friends.tab->Active());
  // Leaves the page with the friends' board open. The next visit must start with all players
  // again.
  view.Owner().SetActive(false);
  pages.Open<Leaderboards::LeaderboardsController>();
  Play(0.5f);
  EXPECT_TRUE(view.global.tab->Active());
  EXPECT_TRUE(view.globalToggle->IsOn());
  EXPECT_TRUE(view.global.me->rank->leaderboardRankNone->Active());

  view.Owner().SetActive(false);
  pages.Open<LeaguesController>();
  Press("btnRanking");
  const auto rows = Find<Leagues::LeaderboardsController>()->View().rows.Shown();
  ASSERT_EQ(rows.size(), 4u);  // Zoe, and the player between two separators
  // Zoe leads with 7 points. Index 1 is a separator, so the player, who has no points yet and thus
  // no rank, is at index 2.
  EXPECT_TRUE(rows[0]->rank->leaderboardRank1->Active());
  EXPECT_TRUE(rows[2]->rank->leaderboardRankNone->Active());

  const auto& card = *PopupManager::Instance()->GetRegisteredPopup<PopupPlayerProfileView>();
  Tap(rows[2]->Owner());
  Play(0.5f);
  EXPECT_TRUE(card.list->Active());
  EXPECT_TRUE(card.rank->leaderboardRankNone->Active());
  Own::Store().MatchEnded(9, 1, 1, true, 5);
  clock.Advance(11);  // profiles are cached until then
  ShowPlayerProfile(Own::Id());
  Play(0.5f);
  // With 5 points against Zoe's 7, the player is now second.
  EXPECT_TRUE(card.rank->leaderboardRank2->Active());
  ShowPlayerProfile(zoe.id);
  Play(0.5f);
  EXPECT_TRUE(card.rank->leaderboardRank1->Active());
}

TEST_F(SocialPagesTest, TheBoardShowsFriendsLevelsImmediately) {
  Open("Home");
  Game zoe = Friend("Zoe");
  zoe.Result("matchEnded", {{"score", 9}, {"kills", 1}, {"deaths", 1}, {"victory", true}, {"rating", 7}});
  const MenuPages& pages = *Find<MenuPages>();
  pages.Open<Leaderboards::LeaderboardsController>();
  Play(0.5f);
  Press("board_friends");
  const auto& view = pages.Find<Leaderboards::LeaderboardsController>()->View();
  // Zoe has played but stored no progress, so her level is shown as "00".
  EXPECT_EQ(view.friends.rows.Shown().front()->currentLevel->text, "00");

  // Only the progress changes, not the points. The reopened board must show the new level, with
  // two digits.
  zoe.Write("Progress", {{"CurrentLevel", 3}});
  view.Owner().SetActive(false);
  pages.Open<Leaderboards::LeaderboardsController>();
  Play(0.5f);
  Press("board_friends");
  EXPECT_EQ(view.friends.rows.Shown().front()->currentLevel->text, "03");
}

TEST_F(SocialPagesTest, PlayersBelowTheBestSeeTheirNewPoints) {
  // These 25 players stay ahead with 15 points each, so the player is below the best and comes
  // from the ranking around the player.
  for (int i = 0; i < 25; ++i) {
    Game rook = Someone("Rook " + std::to_string(i));
    rook.Result("matchEnded", {{"score", 9}, {"kills", 1}, {"deaths", 1}, {"victory", true}, {"rating", 15}});
  }
  Open("Home");
  Own::Store().MatchEnded(9, 1, 1, true, 4);
  // An earlier menu has loaded the ranking with these points.
  PlayFabManager::Instance()->PlayFabGameService().GetLeaderboardAroundPlayer("Rating", Own::Id(), 5, true);
  // The second match makes 4 + 4 = 8 points, while the ranking requested above still says 4.
  Own::Store().MatchEnded(9, 1, 1, true, 4);
  Find<MenuPages>()->Open<LeaguesController>();
  Press("btnRanking");
  const auto rows = Find<Leagues::LeaderboardsController>()->View().rows.Shown();
  ASSERT_EQ(rows.size(), 28u);  // the player's own row is between two separators
  // 25 rows and a separator come first, so the player's own row has index 26, and the second
  // separator makes 28.
  EXPECT_EQ(rows[26]->rating->text, "8");
}

TEST_F(SocialPagesTest, ASilentServiceIsReportedAndTheRequestRepeated) {
  AskByHttp();
  Open("Home");
  const MenuPages& pages = *Find<MenuPages>();
  isSilent = true;
  pages.Open<FriendsController>();  // sends a request every second
  // With a request every second and no answers, many are waiting by now. The pages opened below
  // must report the failure nevertheless.
  Play(40);
  ShowPlayerProfile("somebody");
  Play(25);
  // The card must not open without the data of its player.
  EXPECT_FALSE(Find<PopupPlayerProfileView>());
  Tap(Panel::Top()->buttons[0]);  // closes the message that the service doesn't answer
  pages.Find<FriendsController>()->Owner().SetActive(false);
  pages.Open<LeaguesController>();
  Press("btnRanking");
  // Just longer than a request may take, so the ranking has given up and shows its failure.
  Play(11);
  EXPECT_TRUE(Find<Leagues::LeaderboardsController>()->View().failed->Active());
  pages.Find<LeaguesController>()->Owner().SetActive(false);
  pages.Open<Leaderboards::LeaderboardsController>();
  Play(11);
  isSilent = false;
  Press("btnAgain");
  Play(11);  // until the earlier requests have timed out
  EXPECT_TRUE(pages.Find<Leaderboards::LeaderboardsController>()->View().global.tab->Active());
}

// A change of the friends list reloads the boards.
TEST_F(SocialPagesTest, TheBoardsCanBeSwitchedWhileTheServiceIsSilent) {
  AskByHttp();
  Open("Leaderboards");
  const auto& view = Find<Leaderboards::LeaderboardsController>()->View();
  // The service falls silent in the very moment the friends arrive. The boards' reload that
  // follows from it therefore gets no answer.
  Login().GetFriendsList([this](const std::string&, bool) { isSilent = true; }, {}, false);
  Play(1);
  // The press must switch the board at once, without waiting for the reload.
  Press("board_friends");
  EXPECT_TRUE(view.friends.tab->Active());
  Press("board_world");
  EXPECT_TRUE(view.global.tab->Active());

  Play(40);
  isSilent = false;
  Play(11);  // until the earlier requests have timed out
  Own::Store().MatchEnded(9, 1, 1, true, 5);
  Login().GetFriendsList({}, {}, false);
  Play(1);
  // The points of the new match prove that a reload works again after the failed one.
  EXPECT_EQ(view.global.me->rating->text, "5");
}

// The page requests the status of a friend every second, but the service can't answer as fast.
TEST_F(SocialPagesTest, ASlowServiceDoesntDelayThePlayerMoreAndMore) {
  AskByHttp();
  Open("Friends");
  Friend("Zoe");
  Play(0.5f);
  answerDelay = 1;
  // In a minute, requests could pile up if the page sent them without regard to the answers still
  // due.
  Play(60);
  Press("btnDelete");
  Press("btnConfirm");
  // Removing the friend may take a few of these slow answers, but it must not wait behind a
  // minute's worth of requests.
  Play(7);
  EXPECT_FALSE(FindByName("btnDelete"));
}

TEST_F(SocialPagesTest, TheProfilePageRequestsFriendsUntilAnAnswerArrives) {
  AskByHttp();
  Open("Home");
  isSilent = true;
  Find<MenuPages>()->Open<PlayerProfileController>();
  // The page's first request falls into the silent second and is lost. The 25 seconds below leave
  // time for it to fail and be repeated.
  Play(1);
  isSilent = false;
  Play(25);
  const SceneObject& hint = *Find<SocialFriendsList>()->rows.empty;
  EXPECT_TRUE(hint.Active());
  EXPECT_THAT(hint.GetBelow<Text>()->text, testing::HasSubstr("“Friends” page"));
}

TEST_F(SocialPagesTest, AFailedSearchDoesntSayThatNobodyHasTheName) {
  AskByHttp();
  Open("Friends");
  Press("friends_search");
  const Ref<SearchFriend> search = Find<SearchFriend>();
  // Searches for a name that nobody has and returns the key of the hint. The text is the same in
  // both searches, so a different key can only come from the state of the service.
  const auto find = [&](float patience) {
    Type(search->inputField, "Nobody");
    Play(patience);
    return search->rejectHint->GetBelow<LocalizationTextUI>(true)->LocalizationKey();
  };
  isSilent = true;
  EXPECT_EQ(find(35), "name_unchecked");
  isSilent = false;
  Play(11);  // until the earlier requests have timed out
  EXPECT_EQ(find(0.5f), "friends_search_nobody");
}

TEST_F(SocialPagesTest, AFailedChangeOfNameIsReportedAndCanBeRepeated) {
  AskByHttp();
  Open("Profile");
  Press("btnChangeNickname");
  const Ref<ChangePlayerNamePopupView> popup = Find<ChangePlayerNamePopupView>();
  Type(popup->inputField, "Bea");
  Play(0.5f);
  isSilent = true;
  Tap(popup->changeButton);
  Play(35);
  EXPECT_TRUE(popup->rejectHint->ActiveSelf());
  EXPECT_EQ(popup->rejectHint->Get<LocalizationTextUI>()->LocalizationKey(), "name_unchecked");
  isSilent = false;
  // Lets the failed request end. The popup is still open with the name in it, so another tap is
  // enough.
  Play(11);
  Tap(popup->changeButton);
  Play(3);
  EXPECT_EQ(Login().LoggedInUserInfo->displayName, "Bea");
}

TEST_F(SocialPagesTest, OnlyTheFirstChangeOfNameIsFree) {
  Open("Profile");
  // Gives the player a first name, so that "Bea" below is the first change of it.
  Login().UpdateDisplayName("Ann", true);
  Play(0.1f);
  const auto change = [](const std::string& name) {
    Press("btnChangeNickname");
    const Ref<ChangePlayerNamePopupView> popup = Find<ChangePlayerNamePopupView>();
    Type(popup->inputField, name);
    Play(0.5f);
    // The free button is active until the free change is used; from then on the one with a price
    // takes its place.
    Tap(popup->changeButton->Owner().Active() ? popup->changeButton : popup->premiumChangeButton);
    Play(3);  // the menu is loaded again
  };
  struct {
    const char* name;
    const char* then;
    int golds;
  } const kCases[]{{"Bea", "Bea", 60}, {"Cat", "Cat", 10}, {"Dee", "Cat", 10}};
  // Bea is free and leaves 60 Golds. Cat costs 50, so 10 are left. These don't pay for Dee: the
  // name stays Cat, the balance stays at 10, and the popup for lacking currency opens.
  for (const auto& [name, then, golds] : kCases) {
    change(name);
    EXPECT_EQ(Login().LoggedInUserInfo->displayName, then);
    EXPECT_EQ(Profile().Currency->Get("GD"), golds);
  }
  EXPECT_TRUE(Find<PopupNotEnoughCurrencyView>());
}

class SocialLinkTest : public SocialPagesTest {
 protected:
  // Fills in the social network's panel.
  static void LogIn(const std::string& name, std::size_t button = 0) {
    Press("btnConnectFacebook");
    ASSERT_TRUE(Panel::Top());
    Type(Panel::Top()->input, name);
    Tap(Panel::Top()->buttons[button]);
    Play(1);
  }
};

TEST_F(SocialLinkTest, TheButtonWorksAgainAfterCancelling) {
  Open("Friends");
  LogIn("Ann", 1);
  LogIn("Ann");
  EXPECT_TRUE(CanPress("btnInviteFriends"));
  EXPECT_TRUE(Login().FacebookLoggedIn);
}

TEST_F(SocialLinkTest, UnlinkingRemovesTheProfilePicture) {
  Open("Profile");
  LogIn("Ann");
  Press("profile_signs");
  Press("facebookAvatarButton");
  EXPECT_NE(Own::Store().AvatarURL(), "");
  Press("profile_overview");
  Press("btnDisconnectFacebook");
  // Unlinking loads the menu again, so the player has to be signed in once more before the picture
  // is checked.
  Play(3);
  ASSERT_TRUE(Login().LoggedInUserInfo);
  EXPECT_EQ(Own::Store().AvatarURL(), "");
}

// The menu is loaded again after the answer. That would throw the player out of a match.
TEST_F(SocialLinkTest, PlayersCantStartAMatchWhileTheirAccountIsBeingUnlinked) {
  AskByHttp();
  Open("Profile");
  LogIn("Ann");
  // Press() plays half a second, so the answer is still on its way when btnBack is checked.
  answerDelay = 2;
  Press("btnDisconnectFacebook");
  EXPECT_FALSE(CanPress("btnBack"));
  // Speeds up the requests that follow. The one for unlinking keeps its two seconds.
  answerDelay = 0;
  Play(6);
  EXPECT_TRUE(CanPress("btnBack"));
}

TEST_F(SocialLinkTest, ThePictureButtonShowsTheStoredState) {
  AskByHttp();
  Open("Profile");
  LogIn("Ann");
  Press("profile_signs");
  ToggleButton& button = *Find<KillsignController>()->facebookAvatarButton;
  button.Toggle();
  // On and off again ends at off. The answer to the first change must not switch the button back
  // on.
  button.Toggle();  // before the answer
  Play(1);
  EXPECT_FALSE(button.IsOn());
  EXPECT_EQ(Own::Store().AvatarURL(), "");

  isSilent = true;
  button.Toggle();
  // The button shows the player's choice at once. When the request fails, it returns to off, the
  // state that is stored, and can be used again.
  EXPECT_TRUE(button.IsOn());
  Play(45);
  EXPECT_FALSE(button.IsOn());
  EXPECT_TRUE(button.interactable);
}

// Until a friend has points, the friends' ranking explains how to find friends.
TEST_F(SocialLinkTest, TheAccountCanBeLinkedFromTheEmptyFriendsBoard) {
  Open("Leaderboards");
  Press("board_friends");
  LogIn("Ann");
  const auto& view = Find<Leaderboards::LeaderboardsController>()->View();
  EXPECT_FALSE(view.friendsFacebookConnect->Active());
  EXPECT_TRUE(view.friendsEmpty->Active());
  EXPECT_FALSE(view.friends.me->Owner().Active());

  Game zoe = Friend("Zoe");
  zoe.Result("matchEnded", {{"score", 9}, {"kills", 1}, {"deaths", 1}, {"victory", true}, {"rating", 7}});
  Login().GetFriendsList({}, {}, false);
  Play(1);
  EXPECT_FALSE(view.friendsEmpty->Active());
  // Zoe is the only one with points. The player isn't listed among the rows but appears in the
  // separate row below the check.
  ASSERT_EQ(view.friends.rows.Shown().size(), 1u);
  EXPECT_TRUE(view.friends.me->Owner().Active());
}

TEST_F(SocialLinkTest, LinkingAnotherAccountsIdentitySignsInToThatAccount) {
  Open("Friends");
  Game zoe = Someone("Zoe");
  // Logs in to the network directly, not with LogIn(), whose button would link the identity to the
  // player on the screen. Only the token is needed here, to link it to Zoe's account.
  SocialNetwork::LogIn({}, {});
  Play(0.1f);
  Type(Panel::Top()->input, "Zoe");
  Tap(Panel::Top()->buttons[0]);
  Play(0.1f);
  const Identity identity{IdentityKind::SocialNetwork, SocialNetwork::Token()->text, {}};
  EXPECT_FALSE(zoe.Ask("Link", {{"identity", identity}, {"force", true}, {"socialName", "Zoe"}}).error);
  // Ends that session, so that the button opens the network's panel again and the player logs in
  // with an identity that already belongs to Zoe.
  SocialNetwork::LogOut();
  LogIn("Zoe");
  Play(3);
  EXPECT_EQ(Login().LoggedInUserInfo->playFabId, zoe.id);
}

}
