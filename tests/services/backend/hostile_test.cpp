// Every request gets an answer, no matter what it contains, and can't change the data of other players.
#include "tests/support/shop.h"

namespace {

// Sends scripts with random arguments as one player and compares the data of another before and
// after. A second test floods a server from one address and checks that a different address is
// still served.
class HostileTest : public BackendTest {};

TEST_F(HostileTest, OtherPlayersDataDoesntChange) {
  Game ann = Player("Ann"), eve = Player("Eve");
  const Json before = ann.Everything();
  const std::vector<std::string> scripts{"addItem",       "getReward",      "addCrateItems",   "dailyBonus",
                                         "requestFriend", "invitePlayer",   "applyInvitation", "getTrial",
                                         "matchEnded",    "resetInvitation"};
  // Wrong types, numbers too large for an int, SQL, broken UTF-8 and an overlong text. Ann's id is
  // among them, so that some requests really aim at her.
  const std::vector<Json> values{nullptr,
                                 -1,
                                 1e300,
                                 INT64_MAX,
                                 "",
                                 "'; DROP TABLE accounts; --",
                                 ann.id,
                                 Json::array({1}),
                                 Json::object(),
                                 true,
                                 "\xFF\xFE",
                                 std::string(5000, 'x')};
  const std::vector<std::string> names{
      "type",       "itemID",  "gunID", "count",   "tag",    "id",     "itemId",
      "crateId",    "itemIDs", "types", "counts",  "day",    "inv",    "playFabId",
      "room",       "score",   "kills", "victory", "deaths", "rating", "friendPlayFabId",
      "allSockets", "box"};
  for (int i = 0; i < 4000; ++i) {
    Json arguments = Json::object();
    for (const std::string& name : names) {
      // About one argument in five is left out, so the scripts also meet missing members.
      if (dice.Share() < 0.8f) arguments[name] = dice.Pick(values);
    }
    eve.Script(dice.Pick(scripts), arguments);
  }
  // Eve may win or spend something with her requests, but no count or amount may push her below
  // zero.
  EXPECT_GE(eve.Balance("GD"), 0);
  EXPECT_GE(eve.Balance("CS"), 0);
  EXPECT_EQ(ann.Everything(), before);
}

// Each time it is read, the clock advances by 10 ms.
class SlowClock : public Clock {
 public:
  // Adds first and returns then, so the first reading is 0.01. The interface is const, which is
  // why seconds_ is mutable.
  double RealSeconds() const override { return seconds_ += 0.01; }

 private:
  mutable double seconds_ = 0;
};

TEST_F(HostileTest, OneAddressCantBlockAllOthers) {
  const SlowClock slow;
  BackendOptions options = Options();
  // Puts this limit out of reach, so that the refusals counted below must come from another one.
  options.requestsInTenSeconds = INT_MAX;
  BackendServer limited(data, economy, slow, dice, options);
  // Has no ticket, so the server can tell the senders apart only by the address passed to Handle.
  const BackendRequest request{"ServerTime", "", nullptr, "", 0};
  const auto served = [&](const char* address, int requests) {
    int count = 0;
    for (int i = 0; i < requests; ++i) count += !limited.Handle(request, address).error;
    return count;
  };
  // Less than half of the 300 requests may get through. The five from the other address follow
  // directly and must all be served, so one sender's flood isn't charged to the other.
  EXPECT_LT(served("192.0.2.1", 300), 150);
  EXPECT_EQ(served("192.0.2.2", 5), 5);
}

}
