// Players who change their minds before a room has answered, or create the same room.
#include "tests/services/rooms/bare_clients.h"

namespace {

using Lines = std::vector<std::string>;

// Both clients share one clock and one transport, and each test starts with both of them in the
// lobby.
class RoomsInAHurry : public testing::Test {
 protected:
  void SetUp() override {
    ASSERT_TRUE(ann.Connect(transport.Open()));
    ASSERT_TRUE(bob.Connect(transport.Open()));
    ASSERT_TRUE(Until([&] { return ann.Saw("lobby joined") && bob.Saw("lobby joined"); }));
  }
  template <class Condition>
  bool Until(const Condition& condition) {
    return RunUntil(transport, {&ann, &bob}, condition);
  }

  // The order matters: the transport and the clients are built with the clock, so it has to come
  // first.
  Clock clock;
  LocalTransport transport{clock};
  BareClient ann{clock, "Ann"}, bob{clock, "Bob"};
};

TEST_F(RoomsInAHurry, LeavingBeforeTheAnswerLeadsBackToTheLobby) {
  ASSERT_TRUE(ann.session.Create("Ann's", {}));
  ASSERT_TRUE(Until([&] { return bob.session.List().size() == 1; }));
  // Each call only has to be accepted. Even joining "Cid's" returns true at first, because a
  // missing room can show only in the later answer.
  const std::pair<const char*, std::function<bool()>> ways[] = {
      {"a new room", [&] { return bob.session.Create("Bob's", {}); }},
      {"another's", [&] { return bob.session.Join("Ann's"); }},
      {"one that is gone", [&] { return bob.session.Join("Cid's"); }},
  };
  for (const auto& [way, enter] : ways) {
    SCOPED_TRACE(way);
    // Without this, the "lobby joined" of an earlier round would end the wait below at once.
    bob.seen.clear();
    ASSERT_TRUE(enter());
    // The transport doesn't run between entering and leaving, so the answer is still outstanding
    // here.
    bob.session.Leave();
    ASSERT_TRUE(Until([&] { return bob.Saw("lobby joined"); }));
    // The whole list is compared, so a short visit to the room or a reported failure would show up
    // too.
    EXPECT_EQ(bob.seen, Lines{"lobby joined"});
    EXPECT_EQ(bob.session.List().size(), 1u);
  }
  ASSERT_TRUE(bob.session.Join("Ann's"));
  ASSERT_TRUE(Until([&] { return bob.Saw("room joined"); }));
  EXPECT_EQ(ann.session.Players().size(), 2u);
}

TEST_F(RoomsInAHurry, PlayersWhoCreateTheSameRoomMeetInIt) {
  for (BareClient* client : {&ann, &bob}) ASSERT_TRUE(client->session.Create("The cup's", {}));
  ASSERT_TRUE(Until([&] { return ann.Saw("joined: Bob") && bob.Saw("room joined"); }));
  // Both requests are sent before the transport runs. Ann's comes first, so Bob's request to
  // create the room ends as joining it.
  EXPECT_FALSE(bob.Saw("room created"));
}

}
