// Names, friends and invitations between two players.
#include "tests/game/account/account_test.h"

namespace {

// Lets the signed-in player, Ann, and a second player, Bob, act on each other through the backend.
// Listeners turn the answers into words in two strings, so a single comparison covers which
// answers came and in which order. Answers need played time to arrive, so tests play frames
// between a request and its check. Ann gets her name before the listener is added, which keeps
// that answer out of the record.
class FriendsTest : public AccountTest {
 protected:
  void SetUp() override {
    Start();
    login.UpdateDisplayName("Ann", false);
    PlayFrame();
    login.OnUserNameChecked.Add([this](const PlayFabLogin::NameAnswer& answer) {
      names += answer.available ? answer.changed ? "changed " : "free " : "taken ";
    });
    for (auto [event, name] : std::initializer_list<std::pair<Event<std::string, bool>*, const char*>>{
             {&login.OnAcceptFriendResult, "accepted"},
             {&login.OnRemoveFriendResult, "removed"},
             {&login.OnBlockFriendResult, "blocked"}}) {
      // The label is copied into the listener, which outlives the loop. Failures and answers about
      // other players aren't recorded.
      event->Add([this, name = std::string(name)](const std::string& id, bool ok) {
        if (ok && id == bob.id) results += name + " ";
      });
    }
    login.OnFriendsListLoaded.Add([this](const PlayFabLogin::FriendList& list) {
      friends = list;
      results += "list ";
    });
  }
  Game bob = Player("Bob");
  std::string names, results;
  PlayFabLogin::FriendList friends;
};

TEST_F(FriendsTest, CheckingANameRestoresTheOldOne) {
  // Negative results are refusals without a request: -2 for a name of 2 or 21 characters, -1 for
  // the name already in use by the player. Zero means that an answer will follow.
  EXPECT_EQ(login.UpdateDisplayName("Al", false), -2);
  EXPECT_EQ(login.UpdateDisplayName(std::string(21, 'x'), false), -2);
  EXPECT_EQ(login.UpdateDisplayName("Ann", false), -1);
  EXPECT_EQ(login.CheckDisplayName("Bob"), 0);
  Play(0.1f);
  EXPECT_EQ(login.CheckDisplayName("Anna"), 0);
  Play(0.1f);
  EXPECT_EQ(names, "taken free ");
  EXPECT_EQ(bob.Ask("AccountInfoOf", {{"player", "Ann"}}).result.value("playFabId", ""), login.playFabId);

  // The check takes the new name for a moment and then goes back to the old one. Bob gets hold of
  // "Ann" in between, so going back fails, the check reports "taken", and the player is left with
  // "Anna".
  login.CheckDisplayName("Anna");
  bob.Ask("SetDisplayName", {{"name", "Ann"}});  // before Ann can take this name again
  Play(0.1f);
  EXPECT_EQ(names, "taken free taken ");
  EXPECT_EQ(login.LoggedInUserInfo->displayName, "Anna");
}

TEST_F(FriendsTest, AnswersForThePreviousAccountAreIgnored) {
  login.UpdateDisplayName("Anna", false);
  // The new sign-in begins while the rename is under way, so the listener hears "free" and never
  // "changed".
  login.ReloginNeeded = true;
  manager.LogIn();
  PlayFrame();
  EXPECT_EQ(names, "free ");
}

TEST_F(FriendsTest, RequestsAreReportedUntilTheyWereShown) {
  std::string announced;
  manager.OnFriendInvitationReceivedEvent.Add([&](const PlayFabLogin::FriendList& list) {
    for (const auto& one : list) announced += one.Name + " ";
    // The same request is announced again until it is marked as shown. Marking it at the second
    // announcement must prevent a third in the 60 seconds played below.
    if (announced == "Bob Bob ") login.RequestsWereShown(list);
  });
  int changes = 0;
  login.OnFriendsNotificationCountChanged.Add([&](int) { ++changes; });
  bob.Result("requestFriend", {{"friendPlayFabId", login.playFabId}});
  Play(60);
  EXPECT_EQ(announced, "Bob Bob ");
  EXPECT_EQ(login.FriendsNotificationCount, 1);
  // Announced twice, but the count went from none to one just once.
  EXPECT_EQ(changes, 1);

  bob.Result("checkInvitation");  // marks Bob as online
  bool isThere = false;
  // Added before the friend is accepted, because the status comes with the list that follows.
  login.OnUpdateUserOnlineStatus.Add(
      [&](const std::string& id, const PlayFabLogin::UserOnlineStatusInfo& status) {
        isThere = id == bob.id && status.isOnline;
      });
  login.AcceptFriend(bob.id, true);
  Play(0.2f);
  EXPECT_EQ(results, "list accepted ");
  // The list includes who is online, so that the game needn't ask for each of 400 friends.
  EXPECT_TRUE(isThere);
  EXPECT_TRUE(Store().CheckCachePlayerInfo(bob.id, true));
  ASSERT_EQ(friends.size(), 1u);
  EXPECT_TRUE(friends[0].Tags.empty());
  login.BlockPlayer(bob.id, false);
  login.UnblockPlayer(bob.id, false);
  login.RemoveFriend(bob.id, false);
  Play(0.2f);
  // Unblocking is reported through the same event as accepting, hence the second "accepted".
  EXPECT_EQ(results, "list accepted blocked accepted removed ");
  EXPECT_FALSE(login.ResetFriendNotificationTags({}, true));
}

TEST_F(FriendsTest, AnInvitationCanBeReceivedAcceptedAndLeft) {
  int received = 0;
  manager.OnInvitationReceivedEvent.Add([&] { ++received; });
  bob.Result("invitePlayer", {{"playFabId", login.playFabId}, {"room", "squad"}, {"region", "EU"}});
  Play(10.5f);
  EXPECT_EQ(received, 1);
  ASSERT_TRUE(login.Invitation());
  EXPECT_EQ(login.Invitation()->room, "squad");

  EXPECT_TRUE(login.AcceptInvitation());
  PlayFrame();
  // Accepting only starts a request; the invitation shows the new state after the next frame.
  ASSERT_TRUE(login.Invitation() && login.Invitation()->socket1);
  EXPECT_EQ(login.Invitation()->socket1->state, "accepted");

  PlayFabLogin::MaybeInvitation answered;
  login.OnResetInvitationResult.Add([&](const auto& invitation) { answered = invitation; });
  EXPECT_TRUE(login.ResetInvitation(false, true, false, false, {}, false, true));
  PlayFrame();
  EXPECT_FALSE(login.Invitation());
  // The listener still receives the invitation that was reset, although the player no longer has
  // one.
  EXPECT_TRUE(answered);
  EXPECT_FALSE(login.AcceptInvitation());
}

}
