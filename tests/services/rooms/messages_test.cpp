// Tests messages: complete, cut off, changed, and a million of them sent to a running service.
#include "services/rooms/messages.h"

#include "engine/base/random.h"
#include "services/rooms/player.h"
#include "services/rooms/server.h"
#include "tests/services/rooms/bare_clients.h"

namespace {

// Checks the wire format of room messages and how a RoomServer copes with damaged, forbidden or
// excessive ones. Two lists supply one sample per message type; CheckEach writes, reads, cuts and
// changes them, and later tests reuse the samples as traffic. The server tests call Opened,
// Received and Tick directly, with a clock that the test moves by hand. NoLinks takes the place of
// the network and counts outgoing messages by type. A link has to be opened and say hello before
// its room messages have an effect.
const wire::Bytes& PackedTestValues() {
  // Static, so the returned reference stays valid for the whole run and each call gives the same
  // bytes.
  static const wire::Bytes packed = wire::Pack(Values{
      {}, true, 7, std::int64_t{1} << 40, 0.5f, std::string("Grüße"), Vec3(1, 2, 3), kNoTurn, PlayerPtr()});
  return packed;
}
const wire::Bytes& PackedTestEvent() {
  static const wire::Bytes packed = wire::Pack(EventData{{10, 1'000'001}, {15, std::string("sign")}});
  return packed;
}

// One entry per kind of value: string, int, 64-bit int, float, bool and empty. The type of
// "Rating" is spelled out because a plain 1500 would be an int like "Kills".
const Properties kTable{{"Team", std::string("Delta")},
                        {"Kills", 3},
                        {"Rating", std::int64_t{1500}},
                        {"Time", 1.5f},
                        {"Open", true},
                        {"Gone", {}}};

// The order is that of the variant's alternatives, and others depend on it: CheckEach asserts it,
// EveryServiceMessage picks samples 6, 7, 8 and 10, and HelloOf takes sample 0. The list is
// returned by value, so a caller may change its copy.
std::vector<wire::FromPlayer> EveryPlayerMessage() {
  wire::Hello hello;
  hello.application = kTestApplication, hello.version = "1.0", hello.region = Region::usw;
  hello.username = "somebody", hello.token = kGoodTicket;
  return {hello,
          wire::Ping{9},
          wire::CreateRoom{"room", {8, kTable, {"Team", "Open"}}, "me", kTable},
          wire::JoinRoom{"room", "me", kTable},
          wire::LeaveRoom{},
          wire::WriteProperties{1, kTable},
          wire::Call{1'000'001, true, "SyncDamage", {PackedTestValues()}},
          wire::RaiseEvent{212, Cache::Room, {PackedTestEvent()}},
          wire::MakeObject{1'000'001, true, "Bots/Bot", Vec3(1), kNoTurn, {PackedTestValues()}},
          wire::DestroyObject{1'000'001},
          wire::Stream{1'000'001, {PackedTestValues()}},
          wire::HandOver{2},
          wire::LoadLevel{"Dock"}};
}

// Also in the order of the variant. Four samples wrap a player's message, for example sent[6], the
// Call, inside Called. If the positions shifted, std::get would throw instead of testing the wrong
// message.
std::vector<wire::FromService> EveryServiceMessage() {
  const auto sent = EveryPlayerMessage();
  const RoomInfo room{"room", 1, 8, kTable};
  return {wire::Welcome{},
          wire::Pong{9, 12.5},
          wire::RoomListed{room},
          wire::RoomUnlisted{"room"},
          wire::LobbyEntered{},
          wire::PlayerListed{2, "you", kTable},
          wire::RoomEntered{true, 1, "Ann", 1, 3.5, room},
          wire::RoomLeft{},
          wire::PlayerLeft{2, 1},
          wire::MasterMoved{2},
          wire::Streamed{std::get<wire::Stream>(sent[10])},
          wire::PropertiesWritten{1, 0, kTable},
          wire::Called{1, true, std::get<wire::Call>(sent[6])},
          wire::EventRaised{1, true, std::get<wire::RaiseEvent>(sent[7])},
          wire::ObjectMade{1, std::get<wire::MakeObject>(sent[8])},
          wire::ObjectDestroyed{1'000'001},
          wire::LevelLoaded{"Dock"}};
}

// The first argument isn't used; its type alone selects the overload, so that CheckEach can serve
// both directions.
std::optional<wire::FromPlayer> ReadAs(const wire::FromPlayer&, std::span<const std::byte> bytes) {
  return wire::ReadFromPlayer(bytes);
}
std::optional<wire::FromService> ReadAs(const wire::FromService&, std::span<const std::byte> bytes) {
  return wire::ReadFromService(bytes);
}

// Reading and writing a message again gives the same bytes. A message that is cut off is invalid. A changed
// one is either refused or valid.
template <class Messages>
void CheckEach(const std::vector<Messages>& messages) {
  // Fails when a message type is added to the variant without a sample. Together with the index
  // check in the loop, this means that each type is covered exactly once.
  ASSERT_EQ(messages.size(), std::variant_size_v<Messages>);
  for (std::size_t index = 0; index < messages.size(); ++index) {
    SCOPED_TRACE(index);
    ASSERT_EQ(messages[index].index(), index);
    wire::Bytes bytes = wire::Write(messages[index]);
    const auto read = ReadAs(messages[index], bytes);
    ASSERT_TRUE(read);
    EXPECT_EQ(wire::Write(*read), bytes);
    // Covers each shorter length, from no bytes at all to one byte short. The full length was
    // accepted just before.
    for (std::size_t length = 0; length < bytes.size(); ++length) {
      // Copied to the heap in its exact size, so that the sanitizer notices reads beyond the end.
      const wire::Bytes cut(bytes.begin(), bytes.begin() + static_cast<std::ptrdiff_t>(length));
      EXPECT_FALSE(ReadAs(messages[index], cut)) << "cut at " << length;
    }
    for (std::byte& byte : bytes) {
      // These flip the lowest bit, the highest bit and all bits of the byte: 0x05 becomes 0x04,
      // 0x85 and 0xFA.
      for (const int change : {1, 0x80, 0xFF}) {
        byte ^= std::byte(change);
        if (const auto changed = ReadAs(messages[index], bytes)) {
          // Whatever the reader lets through has to survive another round. The bytes aren't
          // compared, because the reader only promises a valid message, not the damaged bytes
          // again.
          EXPECT_TRUE(ReadAs(messages[index], wire::Write(*changed)));
        }
        // The same XOR again restores the byte, so each attempt differs from the original in one
        // place only.
        byte ^= std::byte(change);
      }
    }
  }
}

// An ASSERT that fails in CheckEach ends only that call, so the second list is still checked.
TEST(RoomMessages, EveryTypeIsReadBackAndDamagedOnesAreRefused) {
  CheckEach(EveryPlayerMessage());
  CheckEach(EveryServiceMessage());
}

// Negative numbers in both widths, false and an empty string would expose a reader that loses the
// sign or takes such values for missing ones.
TEST(RoomMessages, ValuesArriveAsTheyWereSent) {
  const auto sender = std::make_shared<Player>();
  sender->actorNumber = 4;
  const Values sent{{},    false, -1, std::int64_t{-5}, 2.5f, std::string(), Vec3(1, 2, 3), Quat(0, 1, 0, 0),
                    sender};
  const wire::Bytes packed = wire::Pack(sent);
  // A player is looked up by number when unpacking. The function has to hand back the same pointer
  // for 4; any other number gives null and makes the comparison fail.
  EXPECT_EQ(
      wire::Unpack(wire::PackedValues{packed}, [&](int number) { return number == 4 ? sender : nullptr; }),
      sent);
}

// The limits are tested on the reading side: each message is written first, and the reader
// decides.
TEST(RoomMessages, TooLargeAndInvalidValuesAreRefused) {
  const auto isRead = [](const wire::FromPlayer& message) {
    return wire::ReadFromPlayer(wire::Write(message)).has_value();
  };
  // The packed bytes have a name here, so they last until isRead has returned.
  const auto stream = [&](const Values& values) {
    const wire::Bytes packed = wire::Pack(values);
    return isRead(wire::Stream{1, {packed}});
  };
  Properties many;
  // This table is large by its number of entries, key0 to key64, whereas "look" further down is a
  // single entry with a long value.
  for (int i = 0; i < 65; ++i) many.Set("key" + ToText(i), i);

  // A level name may have 128 characters, but not 129.
  EXPECT_TRUE(isRead(wire::LoadLevel{std::string(128, 'x')}));
  EXPECT_FALSE(isRead(wire::LoadLevel{std::string(129, 'x')}));
  EXPECT_FALSE(isRead(wire::LoadLevel{std::string(70'000, 'x')}));
  // 0xC3 begins a two-byte UTF-8 character whose second byte is absent. The name is short enough,
  // so only the check for valid text can refuse it.
  EXPECT_FALSE(isRead(wire::LoadLevel{"\xC3"}));
  EXPECT_FALSE(isRead(wire::WriteProperties{0, many}));
  EXPECT_FALSE(isRead(wire::WriteProperties{0, {{"look", std::string(16'384, 'x')}}}));
  // A position is accepted in a stream, but not in a table of properties.
  EXPECT_FALSE(isRead(wire::WriteProperties{0, {{"place", Vec3(0)}}}));
  // With parentheses this is 32 empty values, not one value of 32, so only the count matters: 32
  // pass and 33 don't.
  EXPECT_TRUE(stream(Values(32)));
  EXPECT_FALSE(stream(Values(33)));
  // These two only bracket the limit for a single text, which lies between 4000 and 4095
  // characters.
  EXPECT_TRUE(stream({std::string(4000, 'x')}));
  EXPECT_FALSE(stream({std::string(4096, 'x')}));
  EXPECT_FALSE(stream({std::numeric_limits<float>::quiet_NaN()}));
  EXPECT_FALSE(stream({Vec3(0, kInfinity, 0)}));
  // A rotation of length zero can't be normalised. In the next one each component is finite, but
  // 1e30 squared exceeds the range of a float, so its length would be infinite.
  EXPECT_FALSE(stream({Quat(0, 0, 0, 0)}));
  EXPECT_FALSE(stream({Quat(1e30f, 0, 0, 0)}));
}

// Links that lead nowhere. They count what is sent, and remember which player each link became.
struct NoLinks : ServerLinks {
  using Sent = wire::FromService;
  // The first byte of a message is its index in the variant, which selects the counter. A message
  // to several links counts once.
  void Send(std::span<const LinkId> to, Delivery, std::span<const std::byte> message) override {
    static const std::size_t kEntered = Sent(wire::RoomEntered{}).index();
    const auto type = std::to_integer<std::size_t>(message[0]);
    ++sent[type];
    // The player's number is needed later to build ids that the link may use. Entering another
    // room overwrites it; leaving doesn't clear it.
    if (type == kEntered)
      numbers[to[0]] = std::get<wire::RoomEntered>(*wire::ReadFromService(message)).player;
  }
  // Closing is only recorded. The server hears nothing back, so a test that wants to go on has to
  // open a new link itself.
  void Close(LinkId link, Cause) override { closed.push_back(link); }
  std::array<int, std::variant_size_v<Sent>> sent{};
  std::map<LinkId, int> numbers;
  std::vector<LinkId> closed;
};

// Each link has its own account.
wire::Bytes HelloOf(LinkId link) {
  auto hello = std::get<wire::Hello>(EveryPlayerMessage()[0]);
  hello.username = ToText(link);
  return wire::Write(hello);
}

// Each case first sends as many messages as are tolerated, then a few more, and the link has to
// close exactly once.
TEST(RoomMessages, ExceedingALimitClosesTheLink) {
  struct Case {
    const char* flood;
    wire::Bytes message;
    int taken, answered;
  };
  const Limits limits;
  // Two seconds' worth of calls may come at once. The clock stands still in this test, so nothing
  // of that allowance returns.
  const int burst = static_cast<int>(2 * limits.callsPerSecond);
  // Garbage consists of bytes of 200, far above the 13 types of player messages, and gets no
  // answer. Each question within the allowance gets one, and those beyond it none, so there both
  // numbers are the same.
  const std::vector<Case> cases{
      {"garbage", wire::Bytes(Limits::kMessageBytes / 2, std::byte{200}), limits.unreadableMessages - 1, 0},
      {"questions", wire::Write(wire::Ping{}), burst, burst}};
  for (const Case& one : cases) {
    SCOPED_TRACE(one.flood);
    const SetClock clock{DateTime(2024, 5, 17)};
    NoLinks links;
    RoomServer server(clock, TakeTestTicket, links, limits);
    server.Opened(1);
    for (int i = 0; i < one.taken; ++i) server.Received(1, one.message);
    EXPECT_TRUE(links.closed.empty());
    // Messages that arrive after the closing must neither close the link again nor be answered.
    for (int i = 0; i < 10; ++i) server.Received(1, one.message);
    EXPECT_EQ(links.closed, std::vector<LinkId>{1});
    EXPECT_EQ(std::accumulate(links.sent.begin(), links.sent.end(), 0), one.answered);
  }
}

TEST(RoomMessages, StrangersGetNoAnswerAndGuestsCantLoadLevels) {
  constexpr LinkId kMaster = 1, kGuest = 2, kStranger = 3;
  const SetClock clock{DateTime(2024, 5, 17)};
  NoLinks links;
  RoomServer server(clock, TakeTestTicket, links);
  server.Opened(kStranger);
  for (const wire::FromPlayer& message : EveryPlayerMessage()) {
    // The service answers a ping even before the hello, so these two are left out; the total below
    // has to stay zero.
    const bool isOpenToAll =
        std::holds_alternative<wire::Hello>(message) || std::holds_alternative<wire::Ping>(message);
    if (!isOpenToAll) server.Received(kStranger, wire::Write(message));
  }
  EXPECT_EQ(std::accumulate(links.sent.begin(), links.sent.end(), 0), 0);

  for (const LinkId link : {kMaster, kGuest}) {
    server.Opened(link);
    server.Received(link, HelloOf(link));
  }
  server.Received(kMaster, wire::Write(wire::CreateRoom{"room", {8, {}, {}}, "me", {}}));
  server.Received(kGuest, wire::Write(wire::JoinRoom{"room", "you", {}}));
  // A reference to the counter, so it follows what the server sends later on.
  const int& led = links.sent[wire::FromService(wire::LevelLoaded{}).index()];
  server.Received(kGuest, wire::Write(wire::LoadLevel{"Dock"}));
  EXPECT_EQ(led, 0);
  server.Received(kMaster, wire::Write(wire::LoadLevel{"Dock"}));
  EXPECT_EQ(led, 1);
}

TEST(RoomMessages, TheLobbyGetsFewUpdatesAboutABusyRoom) {
  constexpr LinkId kMaster = 1, kWaiting = 2;
  SetClock clock{DateTime(2024, 5, 17)};
  NoLinks links;
  RoomServer server(clock, TakeTestTicket, links);
  for (const LinkId link : {kMaster, kWaiting}) {
    server.Opened(link);
    server.Received(link, HelloOf(link));
  }
  server.Received(kMaster, wire::Write(wire::CreateRoom{"room", {8, kTable, {"Kills"}}, "me", {}}));
  // The counter starts before the loop, so it includes the first listing of the new room.
  int& listed = links.sent[wire::FromService(wire::RoomListed{}).index()];
  for (int kills = 0; kills < 300; ++kills) {
    server.Received(kMaster, wire::Write(wire::WriteProperties{0, {{"Kills", kills}}}));
    clock.Advance(0.01);
    server.Tick();
  }
  // 300 changes within 3 seconds may cause only 4 to 9 listings in all.
  EXPECT_GT(listed, 3);
  EXPECT_LT(listed, 10);
  // The last change may still be waiting, so it gets a second to go out. After that nothing has
  // changed, and another second must bring no update.
  clock.Advance(1);
  server.Tick();
  const int before = listed;
  clock.Advance(1);
  server.Tick();
  EXPECT_EQ(listed, before);
}

TEST(RoomMessages, LargeRoomsCantFloodTheLobby) {
  constexpr LinkId kWaiting = 0, kStrangers = 60;
  struct : NoLinks {
    void Send(std::span<const LinkId> to, Delivery, std::span<const std::byte> message) override {
      const auto content = wire::ReadFromService(message);
      const auto* listed = std::get_if<wire::RoomListed>(&*content);
      // Only listings for the waiting client count. It has link 0, creates no room and so stays in
      // the lobby.
      if (!listed || to.front() != kWaiting) return;
      bytes += message.size();
      shown[listed->room.name] = listed->room.properties.Get("Text");
    }
    std::size_t bytes = 0;
    std::map<std::string, Value> shown;
  } links;
  SetClock clock{DateTime(2024, 5, 17)};
  const Limits limits;
  RoomServer server(clock, TakeTestTicket, links, limits);
  // Turn 1 gives 900 times 'b' and turn 10 gives 'k', so the text shows which change arrived last.
  const auto text = [](int turn) { return std::string(900, static_cast<char>('a' + turn)); };
  for (LinkId link = kWaiting; link <= kStrangers; ++link) {
    server.Opened(link);
    server.Received(link, HelloOf(link));
    if (link == kWaiting) continue;
    server.Received(link, wire::Write(wire::CreateRoom{ToText(link), {8, {}, {"Text"}}, "", {}}));
  }
  constexpr int kTurns = 10;
  // Rooms change during the first 10 turns only. The other 10 let the lobby catch up, since 60
  // rooms with 900 characters each make 54'000 per turn.
  for (int turn = 1; turn <= 2 * kTurns; ++turn) {
    for (LinkId link = 1; link <= kStrangers && turn <= kTurns; ++link)
      server.Received(link, wire::Write(wire::WriteProperties{0, {{"Text", text(turn)}}}));
    links.bytes = 0;
    clock.Advance(limits.betweenLists);
    server.Tick();
    // Applies to each turn by itself, with room for two entries beyond the allowance.
    EXPECT_LT(links.bytes, limits.changesAtOnce + 2 * Limits::kListedBytes);
  }
  // Limiting must not starve a room: all 60 have to appear, each with its final text.
  EXPECT_EQ(links.shown.size(), kStrangers);
  for (const auto& [room, shown] : links.shown) EXPECT_EQ(shown, Value(text(kTurns))) << room;
}

// Clients get the complete list when they connect, and again when they leave a room.
TEST(RoomMessages, TheRoomListIsLimitedPerAddress) {
  constexpr LinkId kMaster = 0;
  constexpr int kNewcomers = 20;
  SetClock clock{DateTime(2024, 5, 17)};
  NoLinks links;
  Limits limits;
  // A list with the one room takes over 900 bytes, so this is enough for about five of them.
  limits.listBytesPerAddress = 5000;
  RoomServer server(clock, TakeTestTicket, links, limits);
  const int& entered = links.sent[wire::FromService(wire::LobbyEntered{}).index()];
  for (LinkId link = kMaster; link <= kNewcomers; ++link) {
    // The maker of the room has an address of its own and doesn't use up the allowance of the
    // newcomers.
    server.Opened(link, link == kMaster ? "near" : "far");
    server.Received(link, HelloOf(link));
    const Properties table{{"Text", std::string(900, 'x')}};
    if (link == kMaster)
      server.Received(link, wire::Write(wire::CreateRoom{"room", {8, table, {"Text"}}, "", {}}));
  }
  EXPECT_LT(entered, 1 + kNewcomers / 2);
  // Those over the limit are kept waiting, not turned away. As time passes, all 20 get their list.
  for (int i = 0; i < 4; ++i) {
    clock.Advance(10);
    server.Tick();
  }
  EXPECT_EQ(entered, 1 + kNewcomers);
}

// What a room keeps for late joiners is a thousand times longer than a request to join.
TEST(RoomMessages, RepeatedJoiningGetsFewKeptMessages) {
  constexpr LinkId kMaker = 0, kStranger = 1;
  struct : NoLinks {
    void Send(std::span<const LinkId> to, Delivery delivery, std::span<const std::byte> message) override {
      // Counts all that the stranger receives, then passes it on so that the base class keeps its
      // records too.
      if (to.front() == kStranger) bytes += message.size();
      NoLinks::Send(to, delivery, message);
    }
    std::size_t bytes = 0;
  } links;
  SetClock clock{DateTime(2024, 5, 17)};
  const Limits limits;
  RoomServer server(clock, TakeTestTicket, links, limits);
  for (const LinkId link : {kMaker, kStranger}) {
    server.Opened(link, ToText(link));
    server.Received(link, HelloOf(link));
  }
  server.Received(kMaker, wire::Write(wire::CreateRoom{"room", {8, {}, {}}, "me", {}}));
  const wire::Bytes event = wire::Pack(EventData{{10, std::string(16'000, 'x')}});
  // Half a minute of events with 16'000 characters each, all marked to be kept for later players.
  for (int i = 0; i < 300; ++i) {
    clock.Advance(0.1);
    server.Received(kMaker, wire::Write(wire::RaiseEvent{212, Cache::Room, {event}}));
  }
  for (int i = 0; i < 100; ++i) {
    clock.Advance(0.2);
    server.Tick();
    server.Received(kStranger, wire::Write(wire::JoinRoom{"room", "you", {}}));
    clock.Advance(0.2);
    server.Received(kStranger, wire::Write(wire::LeaveRoom{}));
  }
  // The stranger joins 100 times, once per 0.4 seconds. It must get more than one full set, but
  // far from 100, and it isn't closed for trying.
  EXPECT_GT(links.bytes, limits.keptBytes);
  EXPECT_LT(links.bytes, 6 * limits.keptBytes) << "in 40 seconds";
  EXPECT_TRUE(links.closed.empty());
}

// One million messages in all, split into tests that run in parallel.
class DamagedRoomMessages : public testing::TestWithParam<std::uint64_t> {};

// Senders with mostly valid ids send randomly damaged messages. The seed fixes the whole course,
// so a failure can be repeated.
TEST_P(DamagedRoomMessages, DontHarmARunningService) {
  constexpr int kMessages = 250'000;
  struct Sender {
    LinkId link = 0;
    int view = 0;  // the newest one
  };
  SetClock clock{DateTime(2024, 5, 17)};
  Random random(GetParam());
  NoLinks links;
  Limits limits;
  // Small limits, because each of the many joiners receives all of it.
  limits.keptBytes = 10'000, limits.livingObjects = 20;
  limits.movesPerSecond = limits.messagesPerSecond;
  RoomServer server(clock, TakeTestTicket, links, limits);

  LinkId last = 0;
  int made = 0;
  std::array<Sender, Limits::kPlayersAtOnce> senders;
  auto messages = EveryPlayerMessage();
  // Returns a reference, because callers change the chosen element in place. The list must not be
  // empty.
  const auto anyOf = [&](auto& list) -> auto& { return list[random.Below(0, std::ssize(list))]; };
  const auto connect = [&](Sender& sender) {
    server.Opened(sender.link = ++last);
    server.Received(sender.link, HelloOf(sender.link));
  };
  // Fills in ids that the sender may use, so that many messages are accepted.
  const auto address = [&](wire::FromPlayer& message, Sender& sender) {
    // This is 0 until the link has entered a room.
    const int number = links.numbers[sender.link];
    std::visit(
        [&]<class M>(M& content) {
          if constexpr (std::same_as<M, wire::MakeObject>)
            sender.view = number * Limits::kViewsPerPlayer + ++made;
          // Fills the field in whichever messages have one. MakeObject has just set a new id, so
          // later calls, streams and removals refer to the sender's newest object.
          if constexpr (requires { content.view; }) content.view = sender.view;
          if constexpr (requires { content.nickname; }) content.nickname = ToText(sender.link);
          // Either 0, which is the room, or the sender's own number.
          if constexpr (requires { content.target; }) content.target = random.Below(0, 2) * number;
          if constexpr (std::same_as<M, wire::HandOver>) content.player = links.numbers[anyOf(senders).link];
        },
        message);
  };
  const auto damage = [&](wire::Bytes& bytes) {
    // Makes 0 to 3 changes, before any cutting, as a byte can't be picked from an empty message. A
    // quarter get no change and one in eight is cut, so at least 22% arrive intact.
    for (int changes = random.Below(0, 4); changes > 0; --changes)
      anyOf(bytes) = std::byte(random.Below(0, 256));
    if (random.Below(0, 8) == 0)
      bytes.resize(static_cast<std::size_t>(random.Below(0, std::ssize(bytes) + 1)));
  };

  for (Sender& sender : senders) connect(sender);
  for (int i = 0; i < kMessages; ++i) {
    Sender& sender = anyOf(senders);
    wire::FromPlayer& message = anyOf(messages);
    address(message, sender);
    wire::Bytes bytes = wire::Write(message);
    damage(bytes);
    server.Received(sender.link, bytes);
    clock.Advance(0.001);
    server.Tick();
    // A closed link can't be used again, so its sender goes on with a new one.
    if (!links.closed.empty()) connect(sender), links.closed.clear();
  }
  // Guards the test itself: if the traffic were mostly refused, some types of answer would hardly
  // occur and little would be tested.
  for (std::size_t type = 0; type < links.sent.size(); ++type) {
    EXPECT_GT(links.sent[type], 25) << "hardly ever came to message " << type;
  }

  // The service still works for normal clients.
  links.sent = {};
  server.Opened(++last);
  server.Received(last, HelloOf(last));
  // Type 0 is the Welcome, due exactly once for the new client's hello.
  EXPECT_EQ(links.sent[0], 1);
}

// The end isn't included: seeds 0 to 3 with 250'000 messages each.
INSTANTIATE_TEST_SUITE_P(Seeds, DamagedRoomMessages, testing::Range<std::uint64_t>(0, 4));

}
