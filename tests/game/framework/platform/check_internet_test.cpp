/*
 * Runs the connection checker against mounted pages that share one answer, which a test changes in
 * mid-run. The fixture records the requested addresses and writes a plus or minus for each report.
 */
#include "game/framework/platform/check_internet.h"

#include "game/framework/console/console.h"
#include "services/addresses.h"
#include "services/device/device.h"
#include "tests/support/world_test.h"

namespace {

class CheckInternetTest : public WorldTest {
 protected:
  CheckInternetTest() {
    for (const std::string& page : Addresses::Probes()) {
      Http::Mount(page, [this](const HttpRequest& request) {
        asked.push_back(request.address);
        return answer;
      });
    }
    CheckInternetService::Instance()->onInternetConnectionAppear.Add([this] { heard += "+"; });
    CheckInternetService::Instance()->onInternetConnectionLost.Add([this](bool) { heard += "-"; });
  }
  // The text stays empty if neither callback runs before CheckInternet returns, so comparing it
  // also proves that the reply comes at once, from what is already known.
  static std::string Ask() {
    std::string answer;
    CheckInternetService::Instance()->CheckInternet([&] { answer = "yes"; }, [&] { answer = "no"; }, false);
    return answer;
  }
  HttpAnswer answer{.status = 200};
  std::vector<std::string> asked;
  std::string heard;
};

TEST_F(CheckInternetTest, WorkingPagesAreReusedAndFailingOnesSkipped) {
  EXPECT_EQ(Ask(), "no");
  Play(5);
  EXPECT_EQ(Ask(), "yes");
  // Each successful check is reported, not just the first one after a failure.
  EXPECT_EQ(heard, "+++");
  answer.status = 503;
  Play(4);
  EXPECT_EQ(heard, "+++--");
  EXPECT_EQ(Ask(), "no");
  answer = {.status = 200, .delay = 10};  // slower than the time limit
  Play(8);
  EXPECT_EQ(heard, "+++---");
  ASSERT_GE(asked.size(), 6u);
  // The first three requests succeed. The fourth still goes to the page that worked and is the
  // first to fail, so the fourth, fifth and sixth have to go to three different pages.
  EXPECT_EQ(asked[0], asked[3]);
  EXPECT_EQ(std::set(asked.begin() + 3, asked.begin() + 6).size(), 3u);
}

TEST_F(CheckInternetTest, ADeviceWithoutANetworkIsDetectedImmediately) {
  Play(1);
  EXPECT_EQ(Ask(), "yes");
  DeviceFacts facts;
  facts.networkReachable = false;
  Device::SetFacts(facts);
  // No time has passed since the last reply, so the "no" comes from the device facts and not from
  // a failed request.
  EXPECT_EQ(Ask(), "no");
}

TEST_F(CheckInternetTest, ACommandSwitchesTheConnectionReport) {
  const std::pair<const char*, const char*> cases[] = {{"showInternetStatus", "= For enable"},
                                                       {"showInternetStatus 2", "= ERROR!!!\n= Usage: For"},
                                                       {"showInternetStatus 1", "set to true"},
                                                       {"showInternetStatus 0", "set to false"}};
  for (const auto& [line, reply] : cases) {
    Console::Instance()->ExecCMDInputString(line);
    EXPECT_THAT(Console::FindCustomQueue({}).back().ToString(), testing::HasSubstr(reply));
  }
}

}
