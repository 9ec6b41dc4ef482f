// One player tries to harm the others in a room, or those in the lobby.
#include "tests/services/rooms/bare_clients.h"

namespace {

// Puts three connected players into one room on a local service and lets Eve misbehave while Ann,
// its creator and first master, and Bob look on. A test sends through the sessions, calls Settle
// or Until to move messages both ways, then compares what each client saw.
class HostileInRoom : public testing::Test {
 protected:
  HostileInRoom() {
    for (BareClient* client : {&ann, &bob, &eve}) client->Connect(service.Open());
    // Waiting for Eve is enough to go on, as she connects last.
    EXPECT_TRUE(Until([&] { return eve.Saw("lobby joined"); }));
    ann.session.Create("room", {8, {{"GameMode", std::string("FFA")}, {"Score", 0}}, {"GameMode"}});
    EXPECT_TRUE(Until([&] { return ann.Saw("room joined"); }));
    bob.session.Join("room"), eve.session.Join("room");
    EXPECT_TRUE(Until([&] { return ann.Saw("joined: Eve") && eve.Saw("room joined"); }));
  }
  template <class Condition>
  [[nodiscard]] bool Until(const Condition& condition) {
    return RunUntil(service, playing, condition);
  }
  // Runs everyone until all messages have arrived.
  void Settle() {
    // Each turn runs the service before the clients, so a request is handled and its answer read
    // in the same turn. What a client sends in reply needs the next one.
    for (int turn = 0; turn < 3; ++turn) {
      service.Run();
      for (BareClient* client : playing) client->Turn();
    }
  }
  static std::string Mode(const BareClient& client) {
    return Property<std::string>(client.session.Room()->properties, "GameMode");
  }

  // Members are initialized in this order, and the service and the clients are all built from the
  // clock.
  SetClock clock{DateTime(2024, 5, 17)};
  LocalTransport service{clock};
  // The fourth client shares Bob's name and stays unconnected until a test needs it.
  BareClient ann{clock, "Ann"}, bob{clock, "Bob"}, eve{clock, "Eve"}, late{clock, "Bob"};
  std::vector<BareClient*> playing{&ann, &bob, &eve, &late};
};

TEST_F(HostileInRoom, OnlyTheMasterChangesWhatTheLobbyShows) {
  // GameMode is the only key listed for the lobby, so a guest's change to it is dropped, while
  // Score below goes through.
  eve.session.SetRoomProperties({{"GameMode", std::string("GV")}});
  eve.session.SetRoomProperties({{"Score", 7}});
  Settle();
  for (const BareClient* client : {&ann, &bob, &eve}) {
    EXPECT_EQ(Mode(*client), "FFA");
    EXPECT_EQ(Property<int>(client->session.Room()->properties, "Score"), 7);
  }
  ann.session.SetMaster(eve.Number());
  // Eve must be master before the next write, or it would fail for the wrong reason.
  Settle();
  eve.session.SetRoomProperties({{"GameMode", std::string(2000, 'x')}});  // too long for the lobby's list
  Settle();
  EXPECT_EQ(Mode(eve), "FFA");
  eve.session.SetRoomProperties({{"GameMode", std::string("TDM")}});
  Settle();
  EXPECT_EQ(Mode(ann), "TDM");
}

TEST_F(HostileInRoom, GuestsCanOnlyChangeNumbersInTheRoomsTable) {
  eve.session.SetRoomProperties({{"Score", {}}});
  eve.session.SetRoomProperties({{"Score", std::string(16'000, 'x')}});
  eve.session.AddToRoomProperty("sum", 1);
  // None of these new keys may stay in the table, as the comparison at the end covers all its
  // entries.
  for (int i = 0; i < 70; ++i) eve.session.SetRoomProperties({{"key " + ToText(i), i}});
  Settle();
  ann.session.SetRoomProperties({{"StartTime", 5.5f}});
  // A guest may add to an existing number: 0 + 7 = 7, which also shows that Score was neither
  // emptied nor turned into text.
  bob.session.AddToRoomProperty("Score", 7);
  Settle();
  for (const BareClient* client : {&ann, &bob, &eve}) {
    EXPECT_EQ(Sorted(client->session.Room()->properties),
              Sorted({{"GameMode", std::string("FFA")}, {"Score", 7}, {"StartTime", 5.5f}}));
  }
}

TEST_F(HostileInRoom, NamesAreUniqueButReturningPlayersGetTheirPlaceBack) {
  // Another username with the nickname Bob, so this is a stranger to the service.
  wire::Hello stranger;
  stranger.application = kTestApplication, stranger.version = "1.0", stranger.region = Region::eu;
  stranger.username = "somebody else", stranger.token = kGoodTicket;
  late.session.Connect(service.Open(), stranger);
  ASSERT_TRUE(Until([&] { return late.Saw("lobby joined"); }));
  late.session.Join("room");
  Settle();
  EXPECT_FALSE(late.session.InRoom());
  EXPECT_EQ(ann.session.Players().size(), 3u);

  late.session.Disconnect();
  late.Connect(service.Open());  // the same player again, after losing the old connection
  // Checks the state, because the first connection already left "lobby joined" among the lines
  // seen.
  ASSERT_TRUE(Until([&] { return late.session.GetState() == RoomSession::State::Lobby; }));
  late.session.Join("room");
  EXPECT_TRUE(Until([&] { return late.session.InRoom() && ann.Saw("left: Bob"); }));
  EXPECT_TRUE(bob.Saw("connection failed: LinkLost"));
}

TEST_F(HostileInRoom, ObjectsAreLimitedPerPlayer) {
  for (int i = 0; i < 300; ++i) {
    eve.Make("Avatar of Eve");
    clock.Advance(0.1);
    Settle();
  }
  ann.Make("Avatar"), ann.Make("Bot", true);
  EXPECT_TRUE(Until([&] { return bob.Saw("made: Avatar") && bob.Saw("made: Bot"); }));
  // Two of the six are Ann's, which leaves at most four for Eve after 300 attempts.
  EXPECT_LE(bob.objects.size(), 6u);
}

TEST_F(HostileInRoom, AnAvatarCanBeReplacedAnyNumberOfTimes) {
  constexpr int kLives = 50;
  for (int life = 0; life < kLives; ++life) {
    const int avatar = ann.Make("Avatar");
    clock.Advance(5);
    Settle();
    // Destroying frees the place, so 50 avatars in a row all reach Bob, unlike Eve's in the test
    // before.
    ann.session.DestroyObject(avatar);
  }
  Settle();
  EXPECT_EQ(std::count(bob.seen.begin(), bob.seen.end(), "made: Avatar"), kLives);
}

TEST_F(HostileInRoom, EndlessJoiningAndLeavingClosesTheLink) {
  eve.session.Leave();
  ASSERT_TRUE(Until([&] { return eve.session.GetState() == RoomSession::State::Lobby; }));
  for (int i = 0; i < 20 && eve.session.GetState() != RoomSession::State::Off; ++i) {
    eve.session.Join("room");
    Settle();
    eve.session.Leave();
    Settle();
  }
  EXPECT_TRUE(eve.Saw("connection failed: TooMuch"));
  // The count includes the joining in the constructor, so the loop may add eight at most.
  EXPECT_LT(std::count(ann.seen.begin(), ann.seen.end(), "joined: Eve"), 10);
}

}
