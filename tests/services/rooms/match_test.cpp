// Plays one match on the service, with both transports.
#include "tests/services/rooms/relayed_transport.h"

namespace {

using testing::Test;

const std::vector<std::string> kLobbyKeys{"TimeRoom",   "GameMode",   "LevelName",   "CustomSceneName",
                                          "FirstBlood", "RoomClosed", "MasterLevel", "Tournament",
                                          "Waiting",    "MatchLobby"};

RoomOptions MatchOptions() {
  RoomOptions options{8, {}, kLobbyKeys};
  options.properties = {{"TimeRoom", 600},
                        {"GameMode", std::string("TDM")},
                        {"LevelName", std::string("Dock")},
                        {"CustomSceneName", std::string("The docks")},
                        {"FirstBlood", 0},
                        {"RoomClosed", false},
                        {"MasterLevel", 7},
                        {"Tournament", false},
                        {"Waiting", true},
                        {"MatchLobby", true},
                        {"StartTimeRoom", 0.0f}};
  return options;
}

class RoomMatch : public testing::TestWithParam<const char*> {
 protected:
  RoomMatch() {
    if (GetParam() == std::string("local")) {
      transport = std::make_unique<LocalTransport>(clock);
    } else {
      Limits limits;
      limits.untilLinkLost = 2;
      transport = std::make_unique<RelayedTransport>(clock, limits);
    }
  }
  template <class Condition>
  [[nodiscard]] bool Until(const Condition& condition) {
    return RunUntil(*transport, {&a, &b, &c, &d, &forger}, condition);
  }
  // Returns the lines that a player has seen since `from`, once `last` is among them.
  std::vector<std::string> SeenFrom(BareClient& client, std::size_t from, const std::string& last) {
    const auto came = [&] {
      return std::find(client.seen.begin() + from, client.seen.end(), last) != client.seen.end();
    };
    EXPECT_TRUE(Until(came)) << client.session.LocalPlayer()->nickname << " never saw " << last;
    return {client.seen.begin() + from, client.seen.end()};
  }

  Clock clock;
  std::unique_ptr<Transport> transport;
  BareClient a{clock, "A"}, b{clock, "B"}, c{clock, "C"}, d{clock, "D"}, forger{clock, "E"};
};

TEST_P(RoomMatch, AWholeMatchFromConnectingToLeaving) {
  using Lines = std::vector<std::string>;

  // All players connect. A forged ticket is refused.
  ASSERT_TRUE(a.Connect(transport->OpenFragile()));
  // Regions don't separate players.
  ASSERT_TRUE(b.Connect(transport->Open(), kGoodTicket, "1.0", Region::us));
  for (BareClient* client : {&c, &d}) ASSERT_TRUE(client->Connect(transport->Open()));
  ASSERT_TRUE(forger.Connect(transport->Open(), "forged"));
  ASSERT_TRUE(
      Until([&] { return forger.Saw("connect failed: TicketRefused") && !forger.session.RoundTrip(); }));
  ASSERT_TRUE(Until([&] {
    return a.Saw("lobby joined") && b.Saw("lobby joined") && c.Saw("lobby joined") && d.Saw("lobby joined");
  }));

  // A creates the room, and is its first player and its master. The lobby lists ten properties.
  ASSERT_TRUE(a.session.Create("Room 1", MatchOptions()));
  EXPECT_FALSE(a.session.InRoom());
  EXPECT_EQ(SeenFrom(a, 1, "room joined"), (Lines{"room created", "room joined"}));
  EXPECT_EQ(a.Number(), 1);
  EXPECT_TRUE(a.session.IsMaster());
  EXPECT_GT(a.session.Time(), 9'999);  // half a round trip is only an estimate
  EXPECT_LT(a.session.Time(), 10'060);
  ASSERT_TRUE(Until([&] { return b.session.List().size() == 1; }));
  const RoomInfo& listed = b.session.List()[0];
  EXPECT_EQ(listed.maximum, 8);
  ASSERT_EQ(listed.properties.Size(), kLobbyKeys.size());
  EXPECT_TRUE(std::equal(kLobbyKeys.begin(), kLobbyKeys.end(), listed.properties.begin(),
                         [](const std::string& key, const auto& entry) { return key == entry.first; }));

  // A can read its own changes immediately.
  ASSERT_TRUE(a.session.LoadLevel("Dock"));
  for (const char* key : {"Team1Score", "Team2Score"}) {
    a.session.SetRoomProperties({{key, 0}});
    EXPECT_EQ(Property(a.session.Room()->properties, key, -1), 0);
  }
  for (int i = 0; i < 17; ++i) {
    a.session.LocalPlayer()->SetProperties({{"Key" + ToText(i), i}});
    EXPECT_EQ(Property(a.session.LocalPlayer()->Table(), "Key" + ToText(i), -1), i);
  }

  // B and C join. They receive the other players' properties before they load the level.
  b.session.LocalPlayer()->SetProperties({{"Level", 3}});
  ASSERT_TRUE(b.session.Join("Room 1"));
  EXPECT_EQ(SeenFrom(b, 1, "level: Dock"), (Lines{"room joined", "level: Dock"}));
  ASSERT_TRUE(Until([&] {  // the last of A's changes may still be in flight
    return Sorted(b.session.FindPlayer(1)->Table()) == Sorted(a.session.LocalPlayer()->Table());
  }));
  ASSERT_TRUE(c.session.Join("Room 1"));
  EXPECT_EQ(SeenFrom(c, 1, "level: Dock"), (Lines{"room joined", "level: Dock"}));
  EXPECT_EQ(c.session.Players().size(), 3u);
  EXPECT_EQ(SeenFrom(a, 3, "joined: C"), (Lines{"joined: B", "joined: C"}));
  EXPECT_EQ(Property(a.session.FindPlayer(2)->Table(), "Level", 0), 3);
  EXPECT_NEAR(a.session.Time(), c.session.Time(), 0.5);

  // A and B set B's team at the same time: all games must end up with the same value.
  b.session.LocalPlayer()->SetProperties({{"Team", std::string("None")}});
  a.session.FindPlayer(2)->SetProperties({{"Team", std::string("Delta")}});
  b.session.RaiseEvent(1, {}, Cache::Sender);  // arrives after all changes before it
  ASSERT_TRUE(Until([&] { return a.Saw("event: 1") && c.Saw("event: 1"); }));
  a.session.RaiseEvent(2, {}, Cache::Sender);
  ASSERT_TRUE(Until([&] { return b.Saw("event: 2") && c.Saw("event: 2"); }));
  const auto team = [](const PlayerPtr& player) { return Property<std::string>(player->Table(), "Team"); };
  EXPECT_NE(team(c.session.FindPlayer(2)), "");
  EXPECT_EQ(team(a.session.FindPlayer(2)), team(c.session.FindPlayer(2)));
  EXPECT_EQ(team(b.session.LocalPlayer()), team(c.session.FindPlayer(2)));

  // The end of the waiting time, the bots with their numbers and the start of the round arrive in this order.
  b.watched = c.watched = a.session.Room()->properties;
  const std::size_t bSeen = b.seen.size(), cSeen = c.seen.size();
  a.session.SetRoomProperties({{"Waiting", false}, {"MatchLobby", false}});
  Lines bots;
  std::vector<int> botViews;
  for (int i = 0; i < 5; ++i) {
    botViews.push_back(a.Make("Bot " + ToText(i), true, {std::string("Bot")}));
    a.session.RaiseEvent(212, {{10, botViews.back()}, {11, i}}, Cache::Room);
    bots.insert(bots.end(),
                {"made: Bot " + ToText(i), "event: 212 " + ToText(botViews.back()) + " " + ToText(i)});
  }
  a.session.SetRoomProperties({{"StartTimeRoom", 10'005.5f}});
  Lines start{"written: Waiting False MatchLobby False"};
  start.insert(start.end(), bots.begin(), bots.end());
  start.push_back("written: StartTimeRoom 10005.5");
  EXPECT_EQ(SeenFrom(b, bSeen, start.back()), start);
  EXPECT_EQ(SeenFrom(c, cSeen, start.back()), start);

  // Avatars and their streams.
  const int avatarA = a.Make("Avatar A"), avatarB = b.Make("Avatar B");
  ASSERT_TRUE(Until([&] {
    a.session.SendStream(avatarA, {Vec3(1), std::string("A")});
    b.session.SendStream(avatarB, {Vec3(2), std::string("B")});
    return !a.streams[avatarB].empty() && !b.streams[avatarA].empty() && !c.streams[avatarB].empty();
  }));
  EXPECT_TRUE(a.streams[avatarA].empty());
  EXPECT_EQ(a.streams[avatarB][0], (Values{Vec3(2), std::string("B")}));

  // B hits A. The calls that A makes in response reach C after the hit.
  const std::size_t beforeHit = c.seen.size();
  a.onCall = [&](int view, const std::string& name) {
    if (name != "SyncDamage") return;
    a.session.Call(view, "SyncHealth", {0.0f}, true);
    a.session.Call(view, "SyncDie", {std::string("B")}, true);
    a.session.DestroyObject(view);
  };
  ASSERT_TRUE(b.session.Call(avatarA, "SyncDamage", {100.0f, b.session.LocalPlayer()}, true));
  const std::string death = "destroyed: " + ToText(avatarA);
  EXPECT_EQ(SeenFrom(c, beforeHit, death),
            (Lines{"called: SyncDamage 100 player B", "called: SyncHealth! 0", "called: SyncDie! B", death}));

  // D joins late, and receives everything that exists, but nothing that was destroyed.
  ASSERT_TRUE(a.session.Call(botViews[0], "SyncHealth", {50.0f}, true));
  ASSERT_TRUE(Until([&] { return c.Saw("called: SyncHealth! 50"); }));
  ASSERT_TRUE(d.session.Join("Room 1"));
  Lines kept{"room joined", "level: Dock", "event: 1", "event: 2"};
  kept.insert(kept.end(), bots.begin(), bots.end());
  kept.insert(kept.end(), {"made: Avatar B", "called: SyncHealth! 50"});
  EXPECT_EQ(SeenFrom(d, 1, "called: SyncHealth! 50"), kept);

  // B becomes master, and from then on only B controls the bots.
  a.session.SetMaster(2);
  EXPECT_TRUE(a.session.IsMaster());
  // A sends these before it learns about the new master. A bot's death still counts. A new bot doesn't, and
  // is removed from A's game, too.
  a.session.Call(botViews[1], "SyncDie", {}, false);
  const std::string ghost = "destroyed: " + ToText(a.Make("Ghost", true));
  ASSERT_TRUE(Until([&] { return c.Saw("called: SyncDie!") && a.Saw(ghost); }));
  EXPECT_FALSE(c.Saw("made: Ghost"));
  ASSERT_TRUE(Until(
      [&] { return a.Saw("master: B") && b.Saw("master: B") && c.Saw("master: B") && d.Saw("master: B"); }));
  a.session.SendStream(botViews[0], {1});
  ASSERT_TRUE(Until([&] {
    b.session.SendStream(botViews[0], {2});
    return !a.streams[botViews[0]].empty() && !c.streams[botViews[0]].empty();
  }));
  EXPECT_TRUE(b.streams[botViews[0]].empty());
  EXPECT_EQ(c.streams[botViews[0]][0], Values{2});

  // A's connection is cut: A's objects are destroyed, the bots remain.
  a.Make("Turret");
  ASSERT_TRUE(Until([&] { return d.Saw("made: Turret"); }));
  transport->CutFragile();
  a.session.Disconnect();
  EXPECT_EQ(a.seen[a.seen.size() - 2] + ", " + a.seen.back(), "room left, disconnected");
  ASSERT_TRUE(Until([&] { return b.Saw("left: A") && c.Saw("left: A") && d.Saw("left: A"); }));
  std::set<int> left(botViews.begin(), botViews.end());
  left.insert(avatarB);
  EXPECT_EQ(d.objects, left);

  // The others leave. The room ends with the last player.
  for (BareClient* client : {&b, &c, &d}) {
    const std::size_t before = client->seen.size();
    client->session.Leave();
    client->session.Leave();
    EXPECT_TRUE(client->session.InRoom());
    const Lines seen = SeenFrom(*client, before, "lobby joined");
    EXPECT_EQ(Lines(seen.end() - 2, seen.end()), (Lines{"room left", "lobby joined"}));
    EXPECT_EQ(client->session.List().size(), client == &d ? 0u : 1u);
  }
  ASSERT_TRUE(Until([&] { return b.session.List().empty() && c.session.List().empty(); }));
}

INSTANTIATE_TEST_SUITE_P(Over, RoomMatch, testing::Values("local", "enet"),
                         [](const auto& info) { return std::string(info.param); });

}
