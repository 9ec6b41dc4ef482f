// Players change the same properties at the same time, with connections of different speeds.
#include "engine/base/random.h"
#include "tests/services/rooms/bare_clients.h"

namespace {

// Delays messages by a random number of frames, but keeps their order.
class SlowLink : public ClientLink {
 public:
  // Both references are shared with the test, which switches all links between slow and fast with
  // one variable. They must outlive the link.
  SlowLink(std::unique_ptr<ClientLink> inner, Random& random, const bool& slow)
      : inner_(std::move(inner)), random_(random), slow_(slow) {}
  State GetState() const override { return inner_->GetState(); }
  Cause ClosedFor() const override { return inner_->ClosedFor(); }
  // Only queues the message; it leaves when Next is called. The kind of delivery is dropped, and
  // everything goes out as reliable.
  void Send(Delivery, std::span<const std::byte> message) override {
    sent_.emplace_back(message.begin(), message.end());
  }
  void Flush(double) override {}
  int RoundTrip() const override { return 1; }
  // First sends from the front of the queue until one is held up, which keeps the order. Then one
  // arrived message may pass. If it is held up, it stays in the inner link and the caller sees
  // nothing for now.
  std::optional<Arrived> Next() override {
    while (!sent_.empty() && Passes()) {
      inner_->Send(Delivery::Reliable, sent_.front());
      sent_.pop_front();
    }
    return Passes() ? inner_->Next() : std::nullopt;
  }

 private:
  // A slow link lets one in three pass.
  bool Passes() { return !slow_ || random_.Below(0, 3) == 0; }
  std::unique_ptr<ClientLink> inner_;
  Random& random_;
  const bool& slow_;
  std::deque<wire::Bytes> sent_;
};

// Records every change that the service forwards.
class Witness {
 public:
  // The witness has a direct link without delay, so it sees the changes in the order in which the
  // service forwards them.
  explicit Witness(std::unique_ptr<ClientLink> link) : link_(std::move(link)) {
    wire::Hello hello;
    hello.application = kTestApplication, hello.version = "1.0", hello.region = Region::eu,
    hello.token = kGoodTicket;
    link_->Send(Delivery::Reliable, wire::Write(hello));
    link_->Send(Delivery::Reliable, wire::Write(wire::JoinRoom{"room", "witness", {}}));
  }
  void Turn() {
    while (const auto arrived = link_->Next()) {
      const auto message = wire::ReadFromService(arrived->message);
      const auto* written = message ? std::get_if<wire::PropertiesWritten>(&*message) : nullptr;
      if (!written) continue;
      // Numbers the changes as they arrive. The test gives each write of "x" and "y" a new value,
      // so target, key and value identify one write. Values must be ints, or std::get throws.
      for (const auto& [key, value] : written->changes)
        places_[{written->target, key, std::get<int>(value)}] = next_++;
    }
  }
  // Gives -1 for a write that the service hasn't forwarded yet.
  int PlaceOf(int target, const std::string& key, int value) const {
    const auto found = places_.find({target, key, value});
    return found == places_.end() ? -1 : found->second;
  }

 private:
  std::unique_ptr<ClientLink> link_;
  std::map<std::tuple<int, std::string, int>, int> places_;
  int next_ = 0;
};

TEST(RoomProperties, SumsAreClamped) {
  constexpr int kMost = std::numeric_limits<int>::max();
  Properties table{{"low", 3}, {"high", kMost - 1}};
  // 3 - 20 stops at 0, the sum that would overflow stops at the largest int, and a missing entry
  // counts as 0.
  Add(table, {{"low", -20}, {"high", 20}, {"new", 4}});
  EXPECT_EQ(Sorted(table), Sorted({{"low", 0}, {"high", kMost}, {"new", 4}}));
}

TEST(RoomProperties, WritersNeverSeeOlderValuesAndAllEndWithTheSame) {
  constexpr int kSeeds = 100, kSteps = 200;
  for (int seed = 0; seed < kSeeds; ++seed) {
    SCOPED_TRACE(seed);
    Random random(static_cast<std::uint64_t>(seed));
    bool slow = false;
    SetClock clock{DateTime(2024, 5, 17)};
    LocalTransport transport(clock);
    BareClient a(clock, "A"), b(clock, "B"), c(clock, "C");
    const std::vector<BareClient*> all{&a, &b, &c};
    for (BareClient* client : all)
      client->Connect(std::make_unique<SlowLink>(transport.Open(), random, slow));
    ASSERT_TRUE(RunUntil(transport, all, [&] {
      return a.Saw("lobby joined") && b.Saw("lobby joined") && c.Saw("lobby joined");
    }));
    a.session.Create("room", {8, {{"x", 0}, {"y", 0}, {"sum", 0}}, {}});
    ASSERT_TRUE(RunUntil(transport, all, [&] { return a.Saw("room joined"); }));
    // Joins before the first write, as it would otherwise miss changes that are looked up later.
    Witness witness(transport.Open());
    b.session.Join("room"), c.session.Join("room");
    // Four players: the three clients and the witness.
    ASSERT_TRUE(RunUntil(transport, all, [&] {
      return a.session.Players().size() == 4 && b.Saw("room joined") && c.Saw("room joined");
    }));

    const auto tableOf = [](BareClient& client, int target) -> const Properties& {
      return target == 0 ? client.session.Room()->properties : client.session.FindPlayer(target)->Table();
    };
    std::map<std::tuple<BareClient*, int, std::string>, int> ownWrites;
    std::map<BareClient*, int> added;
    int value = 0, sum = 0;
    // Only now, so that connecting and joining don't take many frames.
    slow = true;
    for (int step = 0; step < kSteps; ++step) {
      clock.Advance(0.01);
      BareClient& writer = *all[random.Below(0, 3)];
      // Changes the properties of the room, of the player, or as master of any player.
      const int target = random.Below(0, 2) == 0     ? 0
                         : writer.session.IsMaster() ? all[random.Below(0, 3)]->Number()
                                                     : writer.Number();
      const std::string key = random.Below(0, 2) == 0 ? "x" : "y";
      // The number rises across all writers, so no two writes have the same value.
      const Properties change{{key, ++value}};
      if (target == 0) {
        writer.session.SetRoomProperties(change);
      } else {
        writer.session.FindPlayer(target)->SetProperties(change);
      }
      ownWrites[{&writer, target, key}] = value;
      const int amount = random.Below(1, 10);
      writer.session.AddToRoomProperty("sum", amount);
      added[&writer] += amount, sum += amount;

      transport.Run();
      for (BareClient* client : all) client->Turn();
      witness.Turn();
      // A client must show its own last write until a later one replaces it. If A writes 7 and the
      // service forwards 5, 7, 9, then A may go from 7 to 9 but not back to 5.
      for (const auto& [write, written] : ownWrites) {
        const auto& [client, owner, name] = write;
        const int seen = Property(tableOf(*client, owner), name, 0);
        if (seen == written) continue;
        const int own = witness.PlaceOf(owner, name, written);
        ASSERT_GE(own, 0) << "the own write gave way before the service had taken it";
        ASSERT_GT(witness.PlaceOf(owner, name, seen), own);
      }
      // Amounts are positive, so the sum that a client sees can't be below what it has added
      // itself, even before the service confirms it.
      for (const auto& [client, own] : added) ASSERT_GE(Property(tableOf(*client, 0), "sum", 0), own);
    }
    slow = false;
    // Empties the queues: a turn sends what is waiting, the transport delivers it, and the turn
    // after the loop takes in the last answers.
    for (int turn = 0; turn < 3; ++turn) {
      for (BareClient* client : all) client->Turn();
      transport.Run();
    }
    for (BareClient* client : all) client->Turn();
    // No addition may be lost or counted twice, although three clients added at the same time.
    EXPECT_EQ(Property(tableOf(a, 0), "sum", 0), sum);
    for (const int target : {0, a.Number(), b.Number(), c.Number()}) {
      EXPECT_EQ(Sorted(tableOf(a, target)), Sorted(tableOf(b, target)));
      EXPECT_EQ(Sorted(tableOf(a, target)), Sorted(tableOf(c, target)));
    }
  }
}

}
