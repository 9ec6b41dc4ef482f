// Tests problems that occur with real connections and real players.
#include <csignal>

#include "services/rooms/enet_host.h"
#include "tests/services/rooms/relayed_transport.h"

namespace {

using Lines = std::vector<std::string>;

// The system's clock, plus the time that a test skips.
class SkippingClock : public Clock {
 public:
  // Raising `skipped` lets time pass at once for whatever asks this clock. ENet has a clock of its
  // own, which doesn't follow.
  double RealSeconds() const override { return Clock::RealSeconds() + skipped; }
  std::atomic<double> skipped = 0;
};

// A room over UDP. A is its master, B and C have joined.
class RoomFaults : public testing::Test {
 protected:
  // Only A gets a link that can be cut. The players join one after the other, which gives A, B and
  // C the numbers 1, 2 and 3 that the tests rely on. D stays in the lobby for tests that need
  // someone to join later.
  void Start(const Limits& limits = {}) {
    transport = std::make_unique<RelayedTransport>(clock, limits);
    a.Connect(transport->OpenFragile());
    for (BareClient* client : {&b, &c, &d}) client->Connect(transport->Open());
    ASSERT_TRUE(Until([&] {
      return a.Saw("lobby joined") && b.Saw("lobby joined") && c.Saw("lobby joined") && d.Saw("lobby joined");
    }));
    a.session.Create("room", {});
    // Joining by name has to wait until the room has reached the lists of the others.
    ASSERT_TRUE(Until(
        [&] { return !b.session.List().empty() && !c.session.List().empty() && !d.session.List().empty(); }));
    b.session.Join("room");
    ASSERT_TRUE(Until([&] { return b.Saw("room joined"); }));
    c.session.Join("room");
    ASSERT_TRUE(Until([&] { return c.Saw("room joined") && a.Saw("joined: C"); }));
  }
  template <class Condition>
  [[nodiscard]] bool Until(const Condition& condition) {
    // Only clients in `playing` get their turn. A test silences a game by taking it out, and lets
    // it continue by putting it back.
    return RunUntil(*transport, playing, condition);
  }
  static int MasterOf(const BareClient& client) {
    const PlayerPtr master = client.session.Master();
    return master ? master->actorNumber : 0;
  }

  // Declared before the clients and the transport, which refer to it until they are destroyed.
  SkippingClock clock;
  std::unique_ptr<RelayedTransport> transport;
  BareClient a{clock, "A"}, b{clock, "B"}, c{clock, "C"}, d{clock, "D"};
  std::vector<BareClient*> playing{&a, &b, &c, &d};
};

TEST_F(RoomFaults, BothEndsNoticeALostConnection) {
  Limits limits;
  limits.untilLinkLost = 0.5;
  Start(limits);
  // Not even the disconnection gets through, so A and the service each have to conclude from the
  // silence that the link is lost.
  transport->CutFragile();
  EXPECT_TRUE(Until([&] { return a.Saw("disconnected") && b.Saw("left: A") && c.Saw("left: A"); }));
  EXPECT_EQ(Lines(a.seen.end() - 3, a.seen.end()),
            (Lines{"connection failed: LinkLost", "room left", "disconnected"}));
  // B has the lowest number of those who remain.
  EXPECT_EQ(MasterOf(b), 2);
}

// Connection attempts with forged sender addresses, which never send anything else.
TEST_F(RoomFaults, SilentStrangersAreDroppedToMakeRoomForPlayers) {
  constexpr int kAddresses = 40, kLinks = 64;
  EnetTransport service(clock);
  const ENetAddress to{htonl(INADDR_LOOPBACK), static_cast<enet_uint16>(service.Port())};
  for (int i = 0; i < kAddresses; ++i) {
    const ENetAddress from{htonl(INADDR_LOOPBACK + 1 + i), 0};
    // Destroyed at the end of each round, right after its requests have left. Nobody then answers
    // the service, and these connections never get beyond their beginning.
    const std::unique_ptr<ENetHost, decltype(&enet_host_destroy)> stranger(
        enet_host_create(&from, kLinks, 2, 0, 0), enet_host_destroy);
    ASSERT_TRUE(stranger);
    for (int link = 0; link < kLinks; ++link) enet_host_connect(stranger.get(), &to, 2, 0);
    enet_host_flush(stranger.get());
    service.Run();
  }
  const auto start = std::chrono::steady_clock::now();
  a.Connect(service.Open());
  EXPECT_TRUE(RunUntil(service, {&a}, [&] { return a.Saw("lobby joined"); }));
  // ENet by default waits at least five seconds before it gives up a silent peer. A has to get in
  // sooner than that.
  EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::seconds(4));
}

// Players from many addresses who sign in and then only wait, either in the lobby or each alone in a room.
class CrowdOfIdlePlayers : public RoomFaults, public testing::WithParamInterface<bool> {
 protected:
  // Has to be called again and again: ENet confirms and answers pings only while its host is
  // served. The players thus stay connected, but say nothing after their greeting. What they
  // receive is thrown away.
  void Serve() {
    ENetEvent event;
    for (const auto& host : hosts_) {
      while (enet_host_service(host.get(), &event, 0) > 0) {
        if (event.type == ENET_EVENT_TYPE_RECEIVE) enet_packet_destroy(event.packet);
        if (event.type == ENET_EVENT_TYPE_CONNECT) Greet(*event.peer);
      }
    }
  }
  void Come(int port) {
    const ENetAddress to{htonl(INADDR_LOOPBACK), static_cast<enet_uint16>(port)};
    for (int i = 0; i < kAddresses; ++i) {
      const ENetAddress from{htonl(INADDR_LOOPBACK + 1 + i), 0};
      hosts_.push_back(MakeEnetHost(&from, kLinks, 1 << 20));
      for (int link = 0; link < kLinks; ++link) enet_host_connect(hosts_.back().get(), &to, kChannels, 0);
    }
  }
  // Counts greetings that were sent, 32 * 60 = 1920 in the end, not players that the service has
  // let in.
  bool AreAllHere() const { return greeted_ == kAddresses * kLinks; }

 private:
  static constexpr int kAddresses = 32, kLinks = 60;

  void Greet(ENetPeer& peer) {
    wire::Hello hello;
    hello.application = kTestApplication, hello.region = Region::eu, hello.token = kGoodTicket;
    // Different versions, so that their rooms aren't listed for each other.
    hello.username = hello.version = "idle " + ToText(++greeted_);
    Send(peer, hello);
    // The name contains the player's number, so no two of them ask for the same room.
    if (GetParam()) Send(peer, wire::CreateRoom{hello.username, {}, hello.username, {}});
  }
  static void Send(ENetPeer& peer, const wire::FromPlayer& message) {
    enet_peer_send(&peer, 0, MakeEnetPacket(Delivery::Reliable, wire::Write(message)));
  }
  std::vector<EnetHost> hosts_;
  int greeted_ = 0;
};

TEST_P(CrowdOfIdlePlayers, MakesRoomForNewPlayersWithoutDroppingActiveOnes) {
  Limits limits;
  limits.untilIdle = 2;
  EnetTransport service(clock, limits);
  b.Connect(service.Open());
  ASSERT_TRUE(RunUntil(service, {&b}, [&] { return b.Saw("lobby joined"); }));
  b.session.Create("room", {});
  ASSERT_TRUE(RunUntil(service, {&b}, [&] { return b.Saw("room joined"); }));
  double played = 0;
  int turns = 0;
  // Keeps B active with a change at most every 0.05 seconds, far below the two seconds after which
  // a player counts as idle. It also serves the crowd, so it has to run in each turn.
  const auto playOn = [&] {
    Serve();
    if (clock.RealSeconds() - played < 0.05) return;
    played = clock.RealSeconds();
    b.session.SetRoomProperties({{"Turns", ++turns}});
  };

  Come(service.Port());
  // The comma runs playOn in each turn and then gives the condition. Without it the crowd would
  // never connect, and B would become idle itself.
  EXPECT_TRUE(RunUntil(service, {&b}, [&] { return playOn(), AreAllHere(); }));
  // A comes only after the whole crowd has greeted. B must still be in its room when A has been
  // let in.
  a.Connect(service.Open());
  EXPECT_TRUE(RunUntil(service, {&a, &b}, [&] { return playOn(), a.Saw("lobby joined"); }));
  EXPECT_TRUE(b.session.InRoom());
}
INSTANTIATE_TEST_SUITE_P(RoomFaults, CrowdOfIdlePlayers, testing::Bool(),
                         [](const auto& info) { return info.param ? "InRoomsOfTheirOwn" : "InTheLobby"; });

TEST_F(RoomFaults, ASuspendedGameLearnsThatItWasDropped) {
  Limits limits;
  limits.untilLinkLost = 0.5;
  Start(limits);
  // Stops the whole process, like a suspended device, until another one wakes it.
  const std::string wake = "(sleep 1; kill -CONT " + std::to_string(getpid()) + ") &";
  // The & lets the shell return at once, so the process stops itself before the signal comes. The
  // second of sleep is twice the time after which a link counts as lost.
  ASSERT_EQ(std::system(wake.c_str()), 0);
  std::raise(SIGSTOP);
  EXPECT_TRUE(Until([&] { return a.Saw("connection failed: LinkLost"); }));
}

TEST_F(RoomFaults, SettingTheSystemsDateDisconnectsNobody) {
  Start();
  int sent = 0;
  for (const int minutes : {60, -60, 1}) {
    // Moves ENet's time relative to the current one: an hour ahead, an hour back, then a minute
    // ahead.
    enet_time_set(enet_time_get() + minutes * 60'000);  // the same to ENet as another date
    for (int i = 0; i < 20; ++i) {
      a.session.RaiseEvent(1, {{0, ++sent}}, Cache::Sender);
      // Also ends when A is disconnected, so that a failure shows at once instead of after half a
      // minute of waiting. The check at the end tells the two apart.
      ASSERT_TRUE(Until([&] { return b.Saw("event: 1 " + ToText(sent)) || a.Saw("disconnected"); }));
    }
  }
  EXPECT_FALSE(a.Saw("disconnected"));
}

TEST_F(RoomFaults, ASilentGameIsDroppedDespiteItsLiveConnection) {
  Limits limits;
  limits.untilSilent = 1.5;  // the others send something every second
  Start(limits);
  // A no longer gets its turn and so sends no sign of life, although its link has not been cut.
  playing = {&b, &c};
  EXPECT_TRUE(Until([&] { return b.Saw("left: A"); }));
  // A has to get its turn again to read why it was dropped.
  playing = {&a, &b, &c};
  EXPECT_TRUE(Until([&] { return a.Saw("connection failed: Silent"); }));
}

TEST_F(RoomFaults, ReadingNothingForHalfAMinuteLosesOnlyOldStreams) {
  constexpr int kMessages = 1500;
  constexpr double kSeconds = 30;
  Limits limits;
  // Less than the streams need: 1500 of them with 500 characters each are 750,000 bytes. Some have
  // to be dropped for C, while its events must all be kept.
  limits.waitingBytes = 400'000;
  Start(limits);
  const int avatar = a.Make("Avatar");
  ASSERT_TRUE(Until([&] { return c.Saw("made: Avatar"); }));
  playing = {&a, &b};
  const std::size_t before = c.seen.size();
  for (int i = 1; i <= kMessages; ++i) {
    a.session.RaiseEvent(1, {{0, i}}, Cache::Sender);
    a.session.SendStream(avatar, {i, std::string(500, 'x')});
    if (i % 50 != 0) continue;
    // Every 50 messages the clock moves on by 30 * 50 / 1500 = 1 second. Waiting for B then makes
    // sure that only C falls behind.
    clock.skipped = kSeconds * i / kMessages;
    ASSERT_TRUE(Until([&] { return b.Saw("event: 1 " + ToText(i)); }));
  }
  playing = {&a, &b, &c};
  ASSERT_TRUE(Until([&] { return c.Saw("event: 1 " + ToText(kMessages)); }));
  Lines events;
  for (int i = 1; i <= kMessages; ++i) events.push_back("event: 1 " + ToText(i));
  // From the moment when C stopped reading, its lines must be exactly the events in order. A
  // disconnection or a lost event would show here.
  EXPECT_EQ(Lines(c.seen.begin() + static_cast<std::ptrdiff_t>(before), c.seen.end()), events);
  const auto& streams = c.streams[avatar];
  ASSERT_FALSE(streams.empty());
  EXPECT_LT(std::ssize(streams), kMessages);
  // The last stream that arrived must be newer than number 1350. It's the old ones that are given
  // up, not the latest.
  EXPECT_GT(std::get<int>(streams.back()[0]), kMessages * 9 / 10);
}

TEST_F(RoomFaults, ALinkThatReceivesNothingIsClosedBeforeMessagesPileUp) {
  Limits limits;
  // The 200 events of 1000 characters need twice as much. As the time for a lost link is too long
  // to matter here, only the waiting bytes can close A's link.
  limits.waitingBytes = 100'000;
  limits.untilLinkLost = 40;  // longer than this test runs
  Start(limits);
  transport->CutFragile();
  const std::size_t before = c.seen.size();
  for (std::size_t sent = 1; sent <= 200; ++sent) {
    b.session.RaiseEvent(1, {{0, std::string(1000, 'x')}}, Cache::Sender);
    if (sent % 20 != 0) continue;
    // Waiting for C shows that the service has passed the messages on, so they pile up for A and
    // not on their way from B.
    ASSERT_TRUE(Until([&] { return c.seen.size() >= before + sent; }));
  }
  EXPECT_TRUE(Until([&] { return b.Saw("left: A") && c.Saw("left: A"); }));
}

// This also holds between two checks for clients that receive too slowly.
TEST_F(RoomFaults, MessagesWaitingForALinkAreLimited) {
  constexpr int kMessages = 400;
  Limits limits;
  limits.waitingBytes = 100'000;
  limits.untilLinkLost = limits.untilSilent = 2000;  // the service then checks its links every 50 s
  Start(limits);
  // Nothing gets through the relay any more. C still hears the events below, so this concerns A's
  // link alone.
  transport->relay.lost = 1;
  const std::string text(1000, 'x');
  for (int i = 1; i <= kMessages; ++i) {
    b.session.RaiseEvent(1, {{0, i}, {1, text}}, Cache::Sender);
    if (i % 20 != 0) continue;
    ASSERT_TRUE(Until([&] { return c.Saw("event: 1 " + ToText(i) + " " + text); }));
  }
  transport->relay.lost = 0;
  const auto heard = [&] {
    return std::count_if(a.seen.begin(), a.seen.end(),
                         [](auto& line) { return line.starts_with("event: 1"); });
  };
  const double end = clock.RealSeconds() + 1;
  // Waits for a full second even if 50 have arrived earlier, so that further ones would be counted
  // too.
  EXPECT_TRUE(Until([&] { return heard() > 50 && clock.RealSeconds() > end; }));
  // A hundred texts of 1000 characters would fill the 100,000 bytes before anything else in the
  // messages is counted, so fewer than 100 of the 400 can have waited.
  EXPECT_LT(heard(), 100);
  // Skips more than the 50 seconds between two checks, so the next one finds that A took too
  // little.
  clock.skipped = 100;
  EXPECT_TRUE(Until([&] { return a.Saw("connection failed: NotTaking") && b.Saw("left: A"); }));
}

TEST_F(RoomFaults, TheLongestCallReachesTheOthers) {
  Start();
  const int avatar = a.Make("Avatar");
  const std::string name = "Say";
  const std::string text(Limits::kTextBytes, 'x');
  // What remains for the second string once the rest of the message is written with an empty one.
  // This relies on the length of a string taking the same space whatever it is. One character more
  // than this has to be refused, exactly this many must arrive.
  const std::size_t rest =
      Limits::kMessageBytes -
      wire::Write(wire::Call{avatar, false, name, {wire::Pack(Values{text, std::string()})}}).size();
  EXPECT_FALSE(a.session.Call(avatar, name, {text, std::string(rest + 1, 'x')}, false));
  EXPECT_TRUE(a.session.Call(avatar, name, {text, std::string(rest, 'x')}, false));
  bool heard = false;
  b.onCall = [&](int, const std::string&) { heard = true; };
  EXPECT_TRUE(Until([&] { return heard; }));
}

// Whenever the master disconnects, the others agree on the next one, and existing bots remain.
TEST_F(RoomFaults, TheMastersGameMayCrashAtAnyMoment) {
  struct Case {
    const char* when;
    std::function<void()> before;
    // `next` is the number of the player who must become master, `bots` how many objects must
    // remain.
    int next, bots;
  };
  const std::vector<Case> cases{
      {"right after handing over", [&] { a.session.SetMaster(3); }, 3, 0},
      {"after half a wave",
       [&] {
         // Made for the room, so they don't disappear with the player who made them.
         for (int i = 0; i < 5; ++i) a.Make("Bot", true);
       },
       2, 5},
      {"during a join", [&] { a.Make("Bot", true), d.session.Join("room"); }, 2, 1},
  };
  for (const Case& one : cases) {
    SCOPED_TRACE(one.when);
    for (BareClient* client : playing) {
      client->session.Disconnect();
      // Otherwise Start would find "lobby joined" from the previous case and not wait for the new
      // connection.
      client->seen.clear(), client->objects.clear();
    }
    Start();
    // A gets no turn between this and its disconnection, so the others may learn of both at nearly
    // the same time.
    one.before();
    a.session.Disconnect();
    const auto agree = [&](BareClient& client) {
      return !client.session.FindPlayer(1) && MasterOf(client) == one.next &&
             std::ssize(client.objects) == one.bots;
    };
    // D's join may or may not succeed before A is gone. If D is in the room, it has to agree with
    // the others.
    EXPECT_TRUE(Until([&] { return agree(b) && agree(c) && (!d.session.InRoom() || agree(d)); }));
  }
}

TEST_F(RoomFaults, ASlowerConnectionStillCarriesAllStreams) {
  constexpr int kMessages = 150;
  Start();
  const int avatar = a.Make("Avatar");
  int sent = 0;
  double next = 0;
  EXPECT_TRUE(Until([&] {
    if (sent < kMessages && clock.RealSeconds() >= next) {
      next = clock.RealSeconds() + 0.02;
      // A delay now and then, as on a busy machine.
      transport->relay.longestDelay = sent % 30 < 15 ? 0 : 0.018f;
      a.session.RaiseEvent(1, {{0, ++sent}}, Cache::Sender);
      a.session.SendStream(avatar, {sent});
    }
    return b.Saw("event: 1 " + ToText(kMessages));
  }));
  EXPECT_GT(std::ssize(b.streams[avatar]), kMessages * 9 / 10);
}

TEST_F(RoomFaults, MessagesStayInOrderOnALossyConnection) {
  constexpr int kMessages = 200;
  Start();
  transport->relay.lost = 0.1f;
  // Up to 0.1 seconds at 0.005 seconds between messages means that one can be overtaken by about
  // 20 later ones.
  transport->relay.longestDelay = 0.1f;
  const int avatar = a.Make("Avatar");
  const std::string last = "event: 1 " + ToText(kMessages);
  int sent = 0;
  double next = 0;
  EXPECT_TRUE(Until([&] {
    if (sent < kMessages && clock.RealSeconds() >= next) {
      next = clock.RealSeconds() + 0.005;
      a.session.RaiseEvent(1, {{0, ++sent}}, Cache::Sender);
      a.session.SendStream(avatar, {sent});
    }
    return b.Saw(last) && c.Saw(last);
  }));
  for (BareClient* client : {&b, &c}) {
    Lines events, expected;
    for (const std::string& line : client->seen) {
      if (line.starts_with("event")) events.push_back(line);
    }
    for (int i = 1; i <= kMessages; ++i) expected.push_back("event: 1 " + ToText(i));
    // Events must be complete and in order despite the losses. Streams may have gaps, but an older
    // one must not follow a newer one.
    EXPECT_EQ(events, expected);
    const auto& streams = client->streams[avatar];
    EXPECT_FALSE(streams.empty());
    EXPECT_TRUE(std::is_sorted(streams.begin(), streams.end(), [](const Values& one, const Values& other) {
      return std::get<int>(one[0]) < std::get<int>(other[0]);
    }));
  }
}

// One side sends, the other confirms. ENet's clock is moved ahead instead of waiting.
class RoomLine : public testing::Test {
 protected:
  static constexpr int kTurn = 20;  // ms

  // The cut is static because ENet takes a plain function pointer, and a lambda for that can't
  // capture the fixture. It therefore has to be reset for each test.
  RoomLine() {
    isCut = false;
    // Returning 1 tells ENet that the datagram is dealt with, so the receiver ignores it and
    // confirms nothing. With 0 it is handled as usual.
    to->intercept = [](ENetHost*, ENetEvent*) { return isCut ? 1 : 0; };
    ENetAddress address{};
    // The host was made with port 0, so the port that the system chose is read from the socket.
    enet_socket_get_address(to->socket, &address);
    peer = enet_host_connect(from.get(), &address, kChannels, 0);
    Play(1000);
    EXPECT_EQ(peer->state, ENET_PEER_STATE_CONNECTED);
  }
  void Send(std::size_t bytes) {
    enet_peer_send(peer, 0, MakeEnetPacket(Delivery::Reliable, std::vector<std::byte>(bytes)));
    ++sent;
  }
  void Play(int length) {
    for (const int end = now + length; now < end; now += kTurn) {
      // Both hosts share this clock, which advances 20 ms per step however long the step really
      // takes.
      enet_time_set(enet_time_get() + kTurn);
      for (ENetHost* host : {from.get(), to.get()}) {
        // `now` is a multiple of 20, and so has to be `betweenLooks`. With 260, every 13th step
        // looks at the one peer that each host has.
        if (now % betweenLooks == 0) RepeatSoon(*host->peers);
        ENetEvent event;
        // Waits up to a millisecond for datagrams that are under way. While the line is cut there
        // is nothing to wait for, which keeps long interruptions short in real time.
        while (enet_host_service(host, &event, isCut ? 0 : 1) > 0) {
          if (event.type == ENET_EVENT_TYPE_CONNECT) SetPatience(*event.peer, {});
          if (event.type == ENET_EVENT_TYPE_RECEIVE) enet_packet_destroy(event.packet), ++arrived;
        }
      }
    }
  }

  inline static bool isCut = false;
  const ENetAddress here{htonl(INADDR_LOOPBACK), 0};
  const EnetHost from = MakeEnetHost(&here, 1, 1 << 20), to = MakeEnetHost(&here, 1, 1 << 20);
  ENetPeer* peer = nullptr;
  int now = 0, betweenLooks = 260;  // ms, as on the service
  int sent = 0, arrived = 0;
};

// Delayed messages must arrive soon after an interruption, whenever it ends, even if nothing new is sent.
TEST_F(RoomLine, DelayedMessagesArriveSoonAfterAnInterruption) {
  constexpr int kSoon = 1000;  // ms
  // Eleven lengths from 100 to 7900 ms. ENet waits longer after each failed repetition, so the
  // line returns at different points of such a pause.
  for (int length = 100; length <= 8000; length += 780) {
    isCut = true;
    for (int i = 0; i < 10; ++i) Send(10);
    Play(length);
    isCut = false;
    Play(kSoon);
    // Both numbers keep growing over the rounds, so a message missing from an earlier one fails
    // here too.
    EXPECT_EQ(arrived, sent) << "after " << length;
  }
}

TEST_F(RoomLine, UnconfirmedMessagesAreRepeatedSparingly) {
  constexpr int kMessages = 50, kBytes = 1000;
  // RepeatSoon is then called in every step, and still must not repeat the messages each time.
  betweenLooks = kTurn;  // as on the client
  isCut = true;
  for (int i = 0; i < kMessages; ++i) Send(kBytes);
  Play(1000);  // ENet's first repetitions follow each other quickly
  from->totalSentData = 0;
  Play(8000);
  // One copy of all messages is 50,000 bytes. Within eight seconds less than five such copies may
  // be sent, headers included.
  EXPECT_LT(from->totalSentData, 5 * kMessages * kBytes);
}

TEST_F(RoomFaults, FloodingDisconnectsOnlyTheSender) {
  Start();
  Random random(3);
  const auto garbage = [&](ClientLink& link) {
    wire::Bytes bytes(static_cast<std::size_t>(random.Below(1, 2000)));
    for (std::byte& byte : bytes) byte = std::byte(random.Below(0, 256));
    // Makes sure that none of the random messages can be read by chance.
    bytes[0] = std::byte{200};  // no message has this type
    link.Send(Delivery::Reliable, bytes);
  };
  const auto pings = [](ClientLink& link) {
    // Each message is valid here. Only their number, a hundred per turn, is too much.
    for (std::uint32_t i = 0; i < 100; ++i) link.Send(Delivery::Reliable, wire::Write(wire::Ping{i}));
  };
  const std::vector<std::pair<std::function<void(ClientLink&)>, Cause>> floods{{garbage, Cause::Unreadable},
                                                                               {pings, Cause::TooMuch}};
  for (const auto& [flood, cause] : floods) {
    const auto link = transport->Open();
    EXPECT_TRUE(Until([&] {
      // Sends again in each turn, but not before the link is open, and stops when the service has
      // closed it.
      if (link->GetState() == ClientLink::State::Open) flood(*link);
      return link->GetState() == ClientLink::State::Closed;
    }));
    EXPECT_EQ(link->ClosedFor(), cause);
  }
  // The room must still work for the others after both floods.
  a.session.RaiseEvent(1, {}, Cache::Sender);
  EXPECT_TRUE(Until([&] { return b.Saw("event: 1") && c.Saw("event: 1"); }));
}

TEST_F(RoomFaults, EventsAndObjectsKeptForJoinersAreLimited) {
  constexpr int kFlood = 100;
  Limits limits;
  // Ten texts of 1000 characters would reach this limit on their own. With what else is counted
  // for an event, eight are kept.
  limits.keptBytes = 10'000;
  limits.livingObjects = 5;
  Start(limits);
  const std::string text(1000, 'x'), event = "event: 1 " + text;
  const auto count = [](const BareClient& client, const std::string& line) {
    return std::count(client.seen.begin(), client.seen.end(), line);
  };
  for (int i = 0; i < kFlood; ++i) {
    a.session.RaiseEvent(1, {{0, text}}, Cache::Sender);
    a.Make("Thing", true);
  }
  // B is already in the room and gets all 100. The limit applies only to what is kept for those
  // who join later.
  ASSERT_TRUE(Until([&] { return count(b, event) == kFlood; }));

  d.session.Join("room");
  ASSERT_TRUE(Until([&] { return a.Saw("joined: D"); }));
  // Sent after D has joined, and so behind the kept events. Once D has it, nothing kept can still
  // be on its way, and the counts below are final.
  b.session.RaiseEvent(2, {}, Cache::Sender);
  ASSERT_TRUE(Until([&] { return d.Saw("event: 2"); }));
  EXPECT_EQ(count(d, event), 8);
  EXPECT_EQ(count(d, "made: Thing"), 5);
}

}
