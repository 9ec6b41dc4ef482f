// Players without a scene, and the service that connects them, with either transport.
#pragma once

#include <gtest/gtest.h>

#include <thread>

#include "engine/base/text.h"
#include "services/rooms/enet_link.h"
#include "services/rooms/local_link.h"
#include "services/rooms/session.h"

inline constexpr std::string_view kGoodTicket = "good", kTestApplication = "test application";

// The only application and token that the service accepts. The second argument is ignored, and any
// other token lets a test see how a player is refused.
inline bool TakeTestTicket(std::string_view application, std::string_view, std::string_view token) {
  return application == kTestApplication && token == kGoodTicket;
}

// Where the service runs, and how players connect to it.
class Transport {
 public:
  virtual ~Transport() = default;
  virtual std::unique_ptr<ClientLink> Open() = 0;
  // One step of the service. RunUntil calls it in turn with the clients, so it has to return even
  // if there is nothing to do.
  virtual void Run() = 0;

  // Opens a link that can be cut. After that, not even the disconnection arrives. Links within a process
  // can't be cut.
  virtual std::unique_ptr<ClientLink> OpenFragile() { return Open(); }
  virtual void CutFragile() {}
};

class LocalTransport : public Transport {
 public:
  explicit LocalTransport(const Clock& clock, const Limits& limits = {})
      : server_(clock, TakeTestTicket, limits) {}
  std::unique_ptr<ClientLink> Open() override { return server_.Open(); }
  void Run() override { server_.Run(); }

 private:
  LocalRoomServer server_;
};

class EnetTransport : public Transport {
 public:
  // Port 0 lets the system choose a free one, so tests that run at the same time don't collide.
  // Port() tells which it is.
  explicit EnetTransport(const Clock& clock, const Limits& limits = {})
      : clock_(clock), limits_(limits), server_(0, clock, TakeTestTicket, limits) {}
  std::unique_ptr<ClientLink> Open() override { return OpenEnetLink("127.0.0.1", Port(), clock_, limits_); }
  void Run() override { server_.Run(0.001); }
  int Port() const { return server_.Port(); }

 private:
  const Clock& clock_;
  // A copy, because Open needs the limits long after the constructor, whose default argument is
  // gone by then. The clock is only referred to, and has to outlive the transport.
  const Limits limits_;
  EnetRoomServer server_;
};

// Text for comparisons, not for reading back: a missing value is "none", an empty player pointer
// "nobody", and what is neither text, player nor number is just "pose".
inline std::string TextOf(const Value& value) {
  return std::visit(
      []<class T>(const T& held) -> std::string {
        if constexpr (std::same_as<T, std::monostate>) {
          return "none";
        } else if constexpr (std::same_as<T, std::string>) {
          return held;
        } else if constexpr (std::same_as<T, PlayerPtr>) {
          return held ? "player " + held->nickname : "nobody";
        } else if constexpr (std::is_arithmetic_v<T>) {
          return ToText(held);
        } else {
          return "pose";
        }
      },
      value);
}

// A player that writes each notification to `seen`, one line each.
class BareClient : public RoomSession::Listener {
 public:
  BareClient(const Clock& clock, std::string name, const Limits& limits = {})
      : session(clock, *this, limits) {
    session.LocalPlayer()->nickname = std::move(name);
  }
  // The session takes over the link. The other arguments let a test connect with a wrong token, or
  // as a game of another version or region.
  bool Connect(std::unique_ptr<ClientLink> link, std::string_view token = kGoodTicket,
               const std::string& version = "1.0", Region region = Region::eu) {
    wire::Hello hello;
    hello.application = kTestApplication;
    hello.version = version;
    hello.region = region;
    hello.username = session.LocalPlayer()->nickname;
    hello.token = token;
    return session.Connect(std::move(link), hello);
  }
  void Turn() {
    session.Receive();
    // Changes of properties that came without a notification are noted here. Those that precede
    // one are already noted by Note.
    NoteWrites();
    session.KeepAlive();
  }
  // Compares whole lines, and searches everything since `seen` was last cleared, so a line from an
  // earlier phase of a test also counts.
  bool Saw(std::string_view line) const { return std::find(seen.begin(), seen.end(), line) != seen.end(); }
  int Number() const { return session.LocalPlayer()->actorNumber; }
  // Objects of the room have owner 0, others belong to this player. The number is returned even if
  // making the object fails, which the test then reports.
  int Make(const std::string& path, bool forRoom = false, const Values& data = {}) {
    const int view = session.NewViewId();
    EXPECT_TRUE(session.MakeObject({view, forRoom ? 0 : Number(), path, Vec3(0), kNoTurn, data}));
    return view;
  }

  void LobbyJoined() override { Note("lobby joined"); }
  void RoomCreated() override { Note("room created"); }
  void RoomJoined() override { Note("room joined"); }
  void RoomLeft() override { Note("room left"); }
  void PlayerJoined(const PlayerPtr& player) override { Note("joined: " + player->nickname); }
  void PlayerLeft(const PlayerPtr& player) override { Note("left: " + player->nickname); }
  void MasterSwitched(const PlayerPtr& master) override { Note("master: " + master->nickname); }
  void ConnectFailed(Cause cause) override { Note("connect failed: " + std::string(EnumName(cause))); }
  void ConnectionFailed(Cause cause) override { Note("connection failed: " + std::string(EnumName(cause))); }
  void Disconnected() override { Note("disconnected"); }
  void LevelLoaded(const std::string& scene) override { Note("level: " + scene); }
  void ObjectMade(const RoomObject& object) override {
    objects.insert(object.view);
    Note("made: " + object.path);
  }
  void ObjectDestroyed(int view) override {
    objects.erase(view);
    Note("destroyed: " + ToText(view));
  }
  void Called(int view, const std::string& name, const Values& arguments, const PlayerPtr&,
              bool byController) override {
    // The exclamation mark stands for a call by the controller: Say with "hello" becomes "called:
    // Say! hello", or "called: Say hello" from someone else.
    std::string line = "called: " + name + (byController ? "!" : "");
    for (const Value& argument : arguments) line += " " + TextOf(argument);
    Note(line);
    // Runs after the line is noted, so the callback finds it in `seen`.
    if (onCall) onCall(view, name);
  }
  void EventRaised(std::uint8_t code, const EventData& data, bool) override {
    std::string line = "event: " + ToText(code);
    // Writes the values without their keys: code 1 with 5 under key 0 becomes "event: 1 5".
    for (const auto& [key, value] : data) line += " " + TextOf(value);
    Note(line);
  }
  // Kept apart from `seen`, because streams may be lost and would make its lines unpredictable.
  void Streamed(int view, const Values& values) override { streams[view].push_back(values); }

  RoomSession session;
  std::vector<std::string> seen;
  // A test enters the keys that it wants to follow. Others are not looked at.
  Properties watched;  // room properties as last seen: changes are also written to `seen`
  std::set<int> objects;
  std::map<int, std::vector<Values>> streams;
  std::function<void(int view, const std::string& name)> onCall;

 private:
  void Note(std::string line) {
    // Changes that are already in effect when a notification arrives get their line before it, so
    // `seen` shows which came first.
    NoteWrites();
    seen.push_back(std::move(line));
  }
  void NoteWrites() {
    // Without a room there are no properties to read. The old values stay, and are compared with
    // those of the next room.
    if (!session.InRoom()) return;
    std::string line;
    for (auto& [key, value] : watched) {
      const Value now = session.Room()->properties.Get(key);
      // The exchange stores the new value and returns the old one, so a change is reported once.
      // Changes found together share one line, such as "written: Turns 3 Level 2".
      if (std::exchange(value, now) != now) line += " " + key + " " + TextOf(now);
    }
    if (!line.empty()) seen.push_back("written:" + line);
  }
};

// Runs the service and its players in turn until the condition is true.
template <class Condition>
bool RunUntil(Transport& transport, const std::vector<BareClient*>& clients, const Condition& condition) {
  constexpr auto kPatience = std::chrono::seconds(30);
  // Measured with the steady clock rather than the clock of the test, which may jump ahead by
  // minutes.
  const auto end = std::chrono::steady_clock::now() + kPatience;
  // The condition is checked before the first turn and then once per turn, so a test can also let
  // it send something each time.
  while (!condition()) {
    if (std::chrono::steady_clock::now() > end) return false;
    transport.Run();
    for (BareClient* client : clients) client->Turn();
  }
  return true;
}

// The table as text, sorted by key, to compare tables regardless of their order.
inline std::map<std::string, std::string> Sorted(const Properties& table) {
  std::map<std::string, std::string> sorted;
  for (const auto& [key, value] : table) sorted[key] = TextOf(value);
  return sorted;
}
