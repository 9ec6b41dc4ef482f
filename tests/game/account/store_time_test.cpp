#include "engine/scene/application.h"
#include "tests/game/account/store_test.h"
#include "tests/support/computers_clock.h"

namespace {

class StoreTimeTest : public StoreTest {};

TEST_F(StoreTimeTest, TheServersTimeIsEstimatedFromBothClocks) {
  EXPECT_FALSE(Store().GetPlayFabTime());  // nobody is signed in
  SignIn();
  int answers = 0;
  EXPECT_TRUE(Store().GetPlayFabTime([&answers] { ++answers; }));
  EXPECT_FALSE(Store().GetPlayFabTime());
  const DateTime answered = clock.Utc();  // the player changes the device's clock before the answer arrives
  clock.SetUtc(answered - TimeSpan::FromSeconds(30));
  PlayFrame();
  EXPECT_EQ(answers, 1);
  EXPECT_NEAR((Store().UtcNow() - answered).TotalSeconds(), 0, 0.1);
  // The device's time zone is 3 hours ahead.
  EXPECT_NEAR(Store().LocalDateTimeDiff().TotalSeconds(), 30 - 3 * 3600, 0.1);
}

TEST_F(StoreTimeTest, ALateAnswerDoesntTurnCountdownsBack) {
  SignIn();
  Store().GetPlayFabTime();
  PlayFrame();
  Store().GetPlayFabTime();
  clock.Advance(2);  // a slow frame
  PlayFrame();
  EXPECT_NEAR((Store().UtcNow() - clock.Utc()).TotalSeconds(), 0, 0.1);
}

TEST_F(StoreTimeTest, ALateAnswerHardlyTurnsCountdownsBackIfTheComputersClockIsFast) {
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

TEST_F(StoreTimeTest, SettingTheComputersClockDoesntChangeTheServersTime) {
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
TEST_F(StoreTimeTest, TheTimeIsRequestedAgainAfterTheClockWasSetOrTheComputerSlept) {
  SignIn();
  for (const float answerAfter : {0.1f, 0.0f}) {  // 0: the answer only arrives when the computer wakes up
    Store().GetPlayFabTime();
    Play(answerAfter);
    clock.SetUtc(clock.Utc() + TimeSpan::FromHours(3));
    Play(8);  // the game asks at most every seven seconds
    EXPECT_NEAR((Store().UtcNow() - clock.Utc()).TotalSeconds(), 0, 0.1);
  }
}

TEST_F(StoreTimeTest, ResumingTheGameRequestsTheTime) {
  SignIn();
  Store();
  Application::SetPaused(true);
  EXPECT_FALSE(Store().TimeIsUpdating());
  Application::SetPaused(false);
  EXPECT_TRUE(Store().TimeIsUpdating());
}

}
