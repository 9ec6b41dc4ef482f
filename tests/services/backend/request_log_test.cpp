// Tests how unsuccessful requests are logged.
#include "tests/support/log_lines.h"
#include "tests/support/shop.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using testing::StartsWith;

class RequestLogTest : public BackendTest {
 protected:
  Game ann = Player("Ann");
  LogLines log;
};

TEST_F(RequestLogTest, LogsAtMostOneRefusalPerSecond) {
  ann.Ask("AccountInfoOf", {{"player", "Zoe"}});  // a search without a result isn't logged
  EXPECT_THAT(log.With("Backend"), IsEmpty());
  for (int i = 0; i < 100; ++i) ann.Script("getFreePack", {{"itemId", "skin_a"}});
  clock.Advance(1);
  ann.ticket = "my-ticket";
  ann.Ask("GetAccountInfo", nullptr);
  clock.Advance(1);
  ann.Ask("my-own\noperation", nullptr);
  EXPECT_THAT(
      log.With(""),
      ElementsAre("Backend: operation getFreePack, account " + ann.id + ", code 1000, 2024-05-17T09:30:00Z",
                  "Backend: operation GetAccountInfo, account unknown, code 2, 2024-05-17T09:30:01Z",
                  "Backend: operation unknown, account unknown, code 1000, 2024-05-17T09:30:02Z"));
}

TEST_F(RequestLogTest, LogsFailuresEvenAmongRefusals) {
  data.Script("DROP TABLE balances");
  ann.Ask("nonsense", nullptr);
  for (int i = 0; i < 100; ++i) ann.Ask("SubtractCurrency", {{"code", "GD"}, {"amount", 1}});
  EXPECT_THAT(
      log.With("SubtractCurrency"),
      ElementsAre(StartsWith("Backend: operation SubtractCurrency, account " + ann.id + ", code 1, ")));
}

}
