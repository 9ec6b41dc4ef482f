// Messages as they travel: whole, cut, changed, and by the hundred thousand into a running service.
#include "services/rooms/messages.h"

#include "engine/base/random.h"
#include "services/rooms/player.h"
#include "services/rooms/server.h"
#include "tests/services/rooms/bare_clients.h"

namespace {

// One value of each kind, among them an integer too large for 32 bits, text with multi-byte
// letters and an empty player pointer. The bytes are static, so a message that only refers to them
// stays valid after this returns.
const wire::Bytes& PackedTestValues() {
  static const wire::Bytes packed = wire::Pack(Values{
      {}, true, 7, std::int64_t{1} << 40, 0.5f, std::string("Grüße"), Vec3(1, 2, 3), kNoTurn, PlayerPtr()});
  return packed;
}
const wire::Bytes& PackedTestEvent() {
  static const wire::Bytes packed = wire::Pack(EventData{{10, 1'000'001}, {15, std::string("sign")}});
  return packed;
}

// Covers the kinds a property can have here, including the empty value. A vector is missing on
// purpose: LimitsAndBrokenValuesAreRefused expects it to be refused in a table.
const Properties kTable{{"Team", std::string("Delta")},
                        {"Kills", 3},
                        {"Rating", std::int64_t{1500}},
                        {"Time", 1.5f},
                        {"Open", true},
                        {"Gone", {}}};

// The order must be that of the variant's alternatives, which CheckEach verifies. Other code also
// picks messages by position: 2 and 3 create and join the room, and 6, 7, 8 and 10 are wrapped by
// EveryServiceMessage.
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

std::vector<wire::FromService> EveryServiceMessage() {
  // Four of the service's messages carry a player's message inside. If the order changed, std::get
  // would throw instead of taking the wrong type.
  const auto sent = EveryPlayerMessage();
  const RoomInfo room{"room", 1, 8, kTable};
  return {wire::Welcome{},
          wire::Pong{9, 12.5},
          wire::RoomListed{room},
          wire::RoomUnlisted{"room"},
          wire::LobbyEntered{},
          wire::PlayerListed{2, "you", kTable},
          wire::RoomEntered{true, 1, 1, 3.5, room},
          wire::RoomLeft{},
          wire::PlayerLeft{2, 1},
          wire::MasterMoved{2},
          wire::PropertiesWritten{1, 0, kTable},
          wire::Called{1, true, std::get<wire::Call>(sent[6])},
          wire::EventRaised{1, std::get<wire::RaiseEvent>(sent[7])},
          wire::ObjectMade{1, std::get<wire::MakeObject>(sent[8])},
          wire::ObjectDestroyed{1'000'001},
          wire::Streamed{1, std::get<wire::Stream>(sent[10])},
          wire::LevelLoaded{"Dock"}};
}

// The unnamed first parameter only selects the overload, so that CheckEach can read both
// directions with the same call.
std::optional<wire::FromPlayer> ReadAs(const wire::FromPlayer&, std::span<const std::byte> bytes) {
  return wire::ReadFromPlayer(bytes);
}
std::optional<wire::FromService> ReadAs(const wire::FromService&, std::span<const std::byte> bytes) {
  return wire::ReadFromService(bytes);
}

// What is read is written as the same bytes again; a shorter message is none; a changed one is refused or
// valid.
template <class Messages>
void CheckEach(const std::vector<Messages>& messages) {
  // A message type added to the variant without an example here fails at this point. Together with
  // the index check below, this proves that each type is tested exactly once.
  ASSERT_EQ(messages.size(), std::variant_size_v<Messages>);
  for (std::size_t place = 0; place < messages.size(); ++place) {
    SCOPED_TRACE(place);
    ASSERT_EQ(messages[place].index(), place);
    wire::Bytes bytes = wire::Write(messages[place]);
    const auto read = ReadAs(messages[place], bytes);
    ASSERT_TRUE(read);
    // Comparing bytes finds lost or altered fields without needing equality for every message
    // type.
    EXPECT_EQ(wire::Write(*read), bytes);
    // Starts at zero, so the empty message is refused too, and stops one byte short of the whole.
    for (std::size_t length = 0; length < bytes.size(); ++length) {
      // On the heap and no longer than that, so that the sanitizer sees a step beyond the end.
      const wire::Bytes cut(bytes.begin(), bytes.begin() + static_cast<std::ptrdiff_t>(length));
      EXPECT_FALSE(ReadAs(messages[place], cut)) << "cut at " << length;
    }
    for (std::byte& byte : bytes) {
      // Flips the lowest bit, the highest bit, then all bits of one byte: 0x05 becomes 0x04, 0x85
      // and 0xFA.
      for (const int change : {1, 0x80, 0xFF}) {
        byte ^= std::byte(change);
        if (const auto changed = ReadAs(messages[place], bytes)) {
          // Damage may still give a valid message, but then it must survive being written and read
          // again.
          EXPECT_TRUE(ReadAs(messages[place], wire::Write(*changed)));
        }
        // The same XOR again restores the byte (0x85 ^ 0x80 = 0x05), so each damage is tested
        // alone.
        byte ^= std::byte(change);
      }
    }
  }
}

TEST(RoomMessages, EveryTypeSurvivesTheWayAndNoDamageGetsThrough) {
  // A failed ASSERT leaves only the CheckEach call it is in, so the second direction is still
  // checked.
  CheckEach(EveryPlayerMessage());
  CheckEach(EveryServiceMessage());
}

TEST(RoomMessages, ValuesArriveAsTheyWereSent) {
  const auto sender = std::make_shared<Player>();
  sender->actorNumber = 4;
  const Values sent{{},    false, -1, std::int64_t{-5}, 2.5f, std::string(), Vec3(1, 2, 3), Quat(0, 1, 0, 0),
                    sender};
  const wire::Bytes packed = wire::Pack(sent);
  // A player travels as a number. The lookup turns 4 back into the same pointer, which the
  // comparison needs; any other number would give null and fail.
  EXPECT_EQ(
      wire::Unpack(wire::PackedValues{packed}, [&](int number) { return number == 4 ? sender : nullptr; }),
      sent);
}

TEST(RoomMessages, LimitsAndBrokenValuesAreRefused) {
  const auto isRead = [](const wire::FromPlayer& message) {
    return wire::ReadFromPlayer(wire::Write(message)).has_value();
  };
  // The packed bytes are a named local, so they outlive the reading of the message that is built
  // from them.
  const auto stream = [&](const Values& values) {
    const wire::Bytes packed = wire::Pack(values);
    return isRead(wire::Stream{1, {packed}});
  };
  Properties many;
  for (int i = 0; i < 65; ++i) many.Set("key" + ToText(i), i);

  EXPECT_TRUE(isRead(wire::LoadLevel{std::string(128, 'x')}));
  // One byte above the longest name that is accepted.
  EXPECT_FALSE(isRead(wire::LoadLevel{std::string(129, 'x')}));
  EXPECT_FALSE(isRead(wire::LoadLevel{std::string(70'000, 'x')}));
  // 0xC3 begins a two-byte UTF-8 character, but the second byte is missing.
  EXPECT_FALSE(isRead(wire::LoadLevel{"\xC3"}));
  EXPECT_FALSE(isRead(wire::WriteProperties{0, many}));
  EXPECT_FALSE(isRead(wire::WriteProperties{0, {{"look", std::string(16'384, 'x')}}}));
  EXPECT_FALSE(isRead(wire::WriteProperties{0, {{"place", Vec3(0)}}}));
  // Parentheses make 32 empty values; braces would make a single value, 32.
  EXPECT_TRUE(stream(Values(32)));
  EXPECT_FALSE(stream(Values(33)));
  EXPECT_TRUE(stream({std::string(4000, 'x')}));
  EXPECT_FALSE(stream({std::string(4096, 'x')}));
  EXPECT_FALSE(stream({std::numeric_limits<float>::quiet_NaN()}));
  // One infinite component is enough to refuse the whole vector.
  EXPECT_FALSE(stream({Vec3(0, kInfinity, 0)}));
}

// Links that end nowhere.
struct NoLinks : ServerLinks {
  void Send(std::span<const LinkId>, Delivery, std::span<const std::byte> message) override {
    // Counts a message once, however many links it goes to. The test needs only proof that the
    // server still sends.
    bytes += message.size();
  }
  void Close(LinkId link, Cause) override { closed.push_back(link); }
  std::size_t bytes = 0;
  std::vector<LinkId> closed;
};

TEST(RoomMessages, ALiveServiceTakesAnyNumberOfDamagedOnes) {
  constexpr int kMessages = 1'000'000, kPlayers = 8;
  constexpr auto kLongest = std::chrono::seconds(20);
  Clock clock;
  // The fixed seed repeats the same sequence of messages, though the time limit may end it earlier
  // on a slower machine.
  Random random(4);
  NoLinks links;
  Limits limits;
  // Practically no rate limit, or the flood itself would get the links closed before the damaged
  // content was tried.
  limits.messagesPerSecond = limits.bytesPerSecond = 1e12;
  RoomServer server(clock, TakeTestTicket, links, limits);

  LinkId last = 0;
  std::vector<LinkId> players(kPlayers);
  auto messages = EveryPlayerMessage();
  const wire::Bytes hello = wire::Write(messages[0]);
  // Gives the player a fresh link number, says hello first, then creates the room on odd numbers
  // and joins it on even ones. Link 1 creates, link 2 joins.
  const auto enter = [&](LinkId& player) {
    server.Opened(player = ++last);
    server.Received(player, hello);
    server.Received(player, wire::Write(last % 2 ? messages[2] : messages[3]));
  };
  for (LinkId& player : players) enter(player);

  const auto end = std::chrono::steady_clock::now() + kLongest;
  int sent = 0;
  // Looks at the time only once in 1024 messages, to keep that cost out of the loop.
  for (; sent < kMessages && (sent % 1024 != 0 || std::chrono::steady_clock::now() < end); ++sent) {
    LinkId& player = players[static_cast<std::size_t>(random.Below(0, kPlayers))];
    wire::Bytes message =
        wire::Write(messages[static_cast<std::size_t>(random.Below(0, std::ssize(messages)))]);
    // Zero to three bytes change, so some messages arrive intact and reach deeper into the server.
    for (int changes = random.Below(0, 4); changes > 0; --changes) {
      message[static_cast<std::size_t>(random.Below(0, std::ssize(message)))] =
          std::byte(random.Below(0, 256));
    }
    // One message in eight is cut, possibly to nothing. This comes after the changes, which need
    // at least one byte to pick from.
    if (random.Below(0, 8) == 0)
      message.resize(static_cast<std::size_t>(random.Below(0, std::ssize(message) + 1)));
    server.Received(player, message);
    if (sent % 64 == 0) server.Tick();
    if (links.closed.empty()) continue;
    // Emptied before entering, so that a link closed while entering is noticed after the next
    // message.
    links.closed.clear();
    enter(player);
  }
  RecordProperty("messages", sent);
  // Without this minimum, a very slow run could pass after hardly any messages.
  EXPECT_GT(sent, 50'000);
  EXPECT_GT(links.bytes, 0u);

  // It still works for somebody who behaves.
  links.bytes = 0;
  LinkId guest = ++last;
  server.Opened(guest);
  server.Received(guest, hello);
  // The count restarted at zero, so earlier traffic can't satisfy this: the server must send
  // something for the new guest's hello.
  EXPECT_GT(links.bytes, 0u);
}

}
