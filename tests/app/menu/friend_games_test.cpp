// Two complete games whose players use the friends page.
#include "engine/scene/application.h"
#include "game/framework/rooms/player_properties.h"
#include "game/menu/friends/friends.h"
#include "services/panels/panel.h"
#include "tests/app/menu/squad_games.h"

namespace {

// Ann's and Bob's games both run the same test body, and isAnn and isBob choose who acts. Play
// stays outside these conditions, so that both games spend the same time and their steps keep
// matching.
class FriendGamesTest : public SquadGames {
 protected:
  static std::string Friends() {  // the number of friends online, and of all friends
    return FindByName("friends_accepted")->FindChild("Label")->Get<Text>()->text;
  }
  // Ann's game presses nothing but waits the same two seconds per button.
  void PressAsBob(std::initializer_list<const char*> buttons) {
    for (const char* button : buttons) {
      if (isBob) Press(button);
      Play(2);
    }
  }
  // Ann has to look up Bob first, because a request needs his account id. She is already in her
  // match when Bob accepts, so afterwards they are friends and only Bob is in the menu.
  void BefriendAnnWhilePlaying() {
    EnterMenu();
    const auto ask = [](const auto& bob) { Own::Login().RequestFriend(bob->PlayFabId, false); };
    if (isAnn) Own::Login().GetAnotherAccountInfo("Bob", {}, ask);
    RoomOptions match{8, {{"LevelName", std::string("Kestrun")}, {PropiertiesKeys::MatchLobby, false}}, {}};
    match.lobbyKeys = {"LevelName", PropiertiesKeys::MatchLobby};
    if (isAnn) Rooms::Create("match", match);
    Play(1);
    if (isBob) Find<MenuPages>()->Open<FriendsController>();
    Play(1);
    PressAsBob({"friends_requests", "btnAccept", "friends_accepted"});
  }
};

TEST_F(FriendGamesTest, ChangesByFriendsAppearAndAcceptedRequestsCantBeWithdrawn) {
  EnterMenu();
  const auto ask = [](const auto& bob) { Own::Login().RequestFriend(bob->PlayFabId, false); };
  if (isAnn) Own::Login().GetAnotherAccountInfo("Bob", {}, ask);
  Play(1);
  Find<MenuPages>()->Open<FriendsController>();
  Play(1);
  Press(isAnn ? "friends_outgoing" : "friends_requests");
  Play(0.5f);
  if (isBob) Press("btnAccept");
  Play(0.5f);
  if (isAnn) Press("btnTakeBack");  // Ann's game doesn't know yet that Bob has accepted
  Play(1);
  // Both games must agree on the friendship, so taking back the accepted request had no effect.
  EXPECT_EQ(Friends(), "Friends (1/1)");

  for (const char* button : {"friends_accepted", "btnDelete", "btnConfirm"}) {
    if (isAnn) Press(button);
    Play(0.5f);
  }
  // Bob pressed nothing here, so his open page has to learn of the deletion by itself within this
  // time.
  Play(11);
  EXPECT_EQ(Friends(), "Friends (0/0)");
}

TEST_F(FriendGamesTest, TheSquadPageShowsWhoIsInAMatch) {
  BefriendAnnWhilePlaying();
  PressAsBob({"btnBack", "btnBattle"});
  Play(4);
  // One line checks both games: the status must be found in Bob's and must be missing in Ann's.
  EXPECT_EQ(FindByName("inMatchStatus") != nullptr, isBob);
}

TEST_F(FriendGamesTest, TheOpenSquadPageShowsWhenAFriendsMatchStartsAndEnds) {
  EnterMenu();
  // Ann becomes a recent player in Bob's profile without any friend request, so the squad page can
  // list her under that tab.
  const auto met = [](const auto& ann) { Progress().RecentPlayers.push_back({"Ann", ann->PlayFabId}); };
  if (isBob) Own::Login().GetAnotherAccountInfo("Ann", {}, met);
  Play(1);
  Press("btnBattle");
  Play(3);
  PressAsBob({"squad_recent"});
  EXPECT_EQ(FindByName("onlineStatus") != nullptr, isBob);
  EXPECT_FALSE(FindByName("inMatchStatus"));
  if (isAnn) Press("btnStart");
  Play(8);
  EXPECT_EQ(FindByName("inMatchStatus") != nullptr, isBob);
  // Bob's page stays open without another press, so the status has to change back on its own.
  if (isAnn) Rooms::Leave();
  Play(8);
  EXPECT_EQ(FindByName("onlineStatus") != nullptr, isBob);
  EXPECT_FALSE(FindByName("inMatchStatus"));
}

TEST_F(FriendGamesTest, MinimisingTheGameDoesntStopItFromJoiningAFriendsMatch) {
  BefriendAnnWhilePlaying();
  if (isBob) Press("btnJoin");
  Play(0.5f);
  // Pauses only Bob's game, half a second after he pressed the button, while joining is still
  // under way. Ann's game gets false and runs on.
  Application::SetPaused(isBob);
  Play(2);
  Application::SetPaused(false);
  Play(4);
  // Holds for Ann anyway, who created the match; for Bob it proves that he got in.
  EXPECT_TRUE(Rooms::InRoom());
}

TEST_F(FriendGamesTest, JoiningAFriendsMatchTooLateShowsAMessage) {
  BefriendAnnWhilePlaying();
  PressAsBob({"btnJoin"});
  if (isAnn) Rooms::Leave();  // Bob still sees the loading screen
  Play(6);
  // Stops the test if Bob has no message, since the top panel is dereferenced below. Ann must not
  // see one.
  ASSERT_EQ(Panel::Top() != nullptr, isBob);
  if (isBob) {
    EXPECT_EQ(Panel::Top()->text->text, "Cannot join this match.");
  }
}

}
