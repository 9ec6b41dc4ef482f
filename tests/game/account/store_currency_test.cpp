// Balances, purchases and the server's time.
#include "engine/scene/application.h"
#include "tests/game/account/store_test.h"
#include "tests/support/computers_clock.h"

namespace {

class StoreCurrencyTest : public StoreTest {
 protected:
  StoreCurrencyTest() {
    Store().OnVirtualCurrencyChanged.Add([this](const std::string& code) { heard += code + " "; });
    Store().OnVirtualCurrencyChangingFailed.Add([this](const std::string&) { heard += "failed "; });
    Store().OnInventoryChanged.Add([this] { heard += "inventory "; });
  }
  Callback Hear(const char* what) {
    return [this, what] { heard += std::string(what) + " "; };
  }
  std::string Heard() {  // the events since the last call
    PlayFrame();
    return std::exchange(heard, "");
  }
  std::string heard;
};

TEST_F(StoreCurrencyTest, BalancesAreUpdatedByAnswers) {
  Store().CommitAndPushCurrency("GD", -50, Hear("done"));
  EXPECT_EQ(Heard(), "");  // there is no profile yet
  SignIn();
  Load();
  EXPECT_EQ(Heard(), "GD CS ");
  Store().CommitAndPushCurrency("GD", 0, Hear("done"));
  Store().CommitAndPushCurrency("XX", 10, Hear("done"));
  EXPECT_EQ(Heard(), "");
  Store().CommitAndPushCurrency("GD", -50, Hear("done"));
  EXPECT_EQ(Heard(), "done GD ");
  EXPECT_EQ(Profile()->Currency->Get("GD"), 950);
  Store().CommitAndPushCurrency("GD", -5000, Hear("done"));
  EXPECT_EQ(Heard(), "failed ");
  EXPECT_EQ(Profile()->Currency->Get("GD"), 950);
}

TEST_F(StoreCurrencyTest, APurchaseLowersTheBalanceAndFillsTheInventory) {
  SignIn();
  Load();
  Heard();
  const Else refused = [refuse = Hear("refused")](const BackendError&) { refuse(); };
  Store().PurchasePlayFabItem("unknown", "GD", 1, Hear("done"), refused);
  EXPECT_EQ(Heard(), "");
  Store().PurchasePlayFabItem("skin_a", "GD", 40, Hear("done"), refused);
  EXPECT_EQ(Heard(), "GD done inventory ");
  EXPECT_EQ(Profile()->Currency->Get("GD"), 960);
  EXPECT_TRUE(Store().HasItemInInventoty("skin_a"));
  // The player has pressed the button twice.
  Store().PurchasePlayFabItem("skin_a", "GD", 40, Hear("done"), refused);
  EXPECT_EQ(Heard(), "done ");
  EXPECT_EQ(Profile()->Currency->Get("GD"), 960);
  Store().PurchasePlayFabItem("skin_b", "GD", 1, Hear("done"), refused);  // the price is wrong
  EXPECT_EQ(Heard(), "refused failed ");
  EXPECT_FALSE(Store().HasItemInInventoty("skin_b"));
}

TEST_F(StoreCurrencyTest, APurchaseMayBeAnsweredBeforeTheFirstLoad) {
  SignIn();
  Load();
  Store().Reset();  // doesn't remove the catalogue
  Store().PurchasePlayFabItem("skin_a", "GD", 40);
  PlayFrame();
  EXPECT_TRUE(Store().HasItemInInventoty("skin_a"));
  EXPECT_EQ(Store().UserVirtualCurrency()->Get("GD", -1), 0);  // not loaded yet
}

TEST_F(StoreCurrencyTest, TheServersTimeIsEstimatedFromBothClocks) {
  EXPECT_FALSE(Store().GetPlayFabTime());  // nobody is signed in
  SignIn();
  EXPECT_TRUE(Store().GetPlayFabTime(Hear("time")));
  EXPECT_FALSE(Store().GetPlayFabTime());
  const DateTime answered = clock.Utc();  // the player changes the device's clock before the answer arrives
  clock.SetUtc(answered - TimeSpan::FromSeconds(30));
  EXPECT_EQ(Heard(), "time ");
  EXPECT_NEAR((Store().UtcNow() - answered).TotalSeconds(), 0, 0.1);
  // The device's time zone is 3 hours ahead.
  EXPECT_NEAR(Store().LocalDateTimeDiff().TotalSeconds(), 30 - 3 * 3600, 0.1);
}

TEST_F(StoreCurrencyTest, ALateAnswerDoesntTurnCountdownsBack) {
  SignIn();
  Store().GetPlayFabTime();
  PlayFrame();
  Store().GetPlayFabTime();
  clock.Advance(2);  // a slow frame
  PlayFrame();
  EXPECT_NEAR((Store().UtcNow() - clock.Utc()).TotalSeconds(), 0, 0.1);
}

TEST_F(StoreCurrencyTest, ALateAnswerHardlyTurnsCountdownsBackIfTheComputersClockIsFast) {
  SignIn();
  Store().GetPlayFabTime();
  PlayFrame();
  ComputersClock computer(clock);
  computer.Advance(0.3);
  const DateTime before = Store().UtcNow();
  Store().GetPlayFabTime();
  computer.Advance(2);  // a slow frame
  PlayFrame();
  EXPECT_NEAR((Store().UtcNow() - before).TotalSeconds(), 2, 0.4);
}

TEST_F(StoreCurrencyTest, SettingTheComputersClockDoesntChangeTheServersTime) {
  SignIn();
  Store().GetPlayFabTime();
  PlayFrame();
  ComputersClock computer(clock);
  const auto error = [this] { return std::abs((Store().UtcNow() - clock.Utc()).TotalSeconds()); };
  for (const double hours : {5.0, -9.0}) {
    computer.SetForward(hours);
    EXPECT_LT(error(), 0.1);
    Store().GetPlayFabTime();
    computer.SetForward(hours);  // before the answer
    PlayFrame();
    EXPECT_LT(error(), 0.1);
  }
}

// Services on this computer use its clock, which may be corrected while the game runs.
TEST_F(StoreCurrencyTest, TheTimeIsRequestedAgainAfterTheClockWasSetOrTheComputerSlept) {
  SignIn();
  for (const float answerAfter : {0.1f, 0.0f}) {  // 0: the answer only arrives when the computer wakes up
    Store().GetPlayFabTime();
    Play(answerAfter);
    clock.SetUtc(clock.Utc() + TimeSpan::FromHours(3));
    Play(8);  // the game asks at most every seven seconds
    EXPECT_NEAR((Store().UtcNow() - clock.Utc()).TotalSeconds(), 0, 0.1);
  }
}

TEST_F(StoreCurrencyTest, ResumingTheGameRequestsTheTime) {
  SignIn();
  Store();
  Application::SetPaused(true);
  EXPECT_FALSE(Store().TimeIsUpdating());
  Application::SetPaused(false);
  EXPECT_TRUE(Store().TimeIsUpdating());
}

}
