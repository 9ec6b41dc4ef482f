// What the game stores about other players, and for how long.
#include "tests/game/account/store_test.h"
#include "tests/support/computers_clock.h"

namespace {

class StorePlayersTest : public StoreTest {
 protected:
  StorePlayersTest() : bob(Player("Bob")) {
    // One listener serves both kinds of request and notes the last name, with "nobody" for an
    // answer without a record. The id is compared with the current bob.id, so a test may change it
    // before asking.
    Store().OnAnotherUserDataLoaded.Add(
        [this](const std::string& id, const std::optional<AnotherPlayerInfo>& info) {
          EXPECT_EQ(id, bob.id);
          ++answers;
          name = info ? info->Name : "nobody";
        });
    SignIn();
  }
  Game bob;
  int answers = 0;
  std::string name;
};

TEST_F(StorePlayersTest, TheShortRecordIsCachedForAMinute) {
  // The result tells whether a request was sent. If the cache is used, it's false and the event is
  // raised during the call.
  EXPECT_TRUE(Store().GetAnotherPlayerInfo(bob.id, false));
  PlayFrame();
  EXPECT_EQ(name, "Bob");
  clock.Advance(30);
  EXPECT_FALSE(Store().GetAnotherPlayerInfo(bob.id, false));
  EXPECT_EQ(answers, 2);  // immediately
  // The record is now 61 seconds old, just past the limit.
  clock.Advance(31);
  EXPECT_FALSE(Store().GetAnotherPlayerInfo(bob.id, true));  // accepts data of any age
  EXPECT_TRUE(Store().GetAnotherPlayerInfo(bob.id, false));
}

TEST_F(StorePlayersTest, RecordsAreLoadedAgainEvenIfTheComputersClockWasSetBack) {
  Store().GetPlayFabTime();
  Store().GetAnotherPlayerInfo(bob.id, false);
  PlayFrame();
  ComputersClock computer(clock);
  // By this clock the record would come from the future and never expire. Its age has to follow
  // the time that really passed, 61 seconds.
  computer.SetForward(-5);
  computer.Advance(61);
  EXPECT_TRUE(Store().GetAnotherPlayerInfo(bob.id, false));
  PlayFrame();
  // Now the server's date moves back as well, so the stored time is later than the present, and
  // the record must be loaded again.
  clock.SetUtc(clock.Utc() - TimeSpan::FromHours(5));  // the server's date, too
  Store().GetPlayFabTime();
  PlayFrame();
  EXPECT_TRUE(Store().GetAnotherPlayerInfo(bob.id, false));
}

TEST_F(StorePlayersTest, TheFullRecordIsCachedForTenSecondsAndUpdatesTheShortOne) {
  std::shared_ptr<PlayFabStore::PlayerInfo> info;
  const auto take = [&](const auto& answer) { info = answer; };
  Store().GetPlayerInfo(bob.id, take, false);
  PlayFrame();
  ASSERT_TRUE(info && info->progress);
  EXPECT_EQ(info->progress->CurrentLevel, 1);
  EXPECT_EQ(name, "Bob");
  // The full record has refreshed the short one, so no request is needed.
  EXPECT_FALSE(Store().GetAnotherPlayerInfo(bob.id, false));

  // Clearing the variable shows that the next call fills it at once, with the same object.
  const auto first = std::exchange(info, nullptr);
  clock.Advance(5);
  Store().GetPlayerInfo(bob.id, take, false);
  EXPECT_EQ(info, first);
  clock.Advance(6);
  info = nullptr;
  Store().GetPlayerInfo(bob.id, take, false);
  // After 11 seconds the old record isn't handed out, and the answer takes until the next frame.
  EXPECT_EQ(info, nullptr);
  PlayFrame();
  EXPECT_TRUE(info);
}

TEST_F(StorePlayersTest, AnUnknownPlayerReturnsNoRecord) {
  bob.id = "stranger";
  EXPECT_TRUE(Store().GetAnotherPlayerInfo(bob.id, false));
  bool isAnswered = false;
  Store().GetPlayerInfo(bob.id, [&](const auto& info) { isAnswered = !info; }, false);
  PlayFrame();
  EXPECT_EQ(name, "nobody");
  EXPECT_TRUE(isAnswered);
}

TEST_F(StorePlayersTest, TheAvatarIsWrittenOnlyWhenItChanges) {
  int completed = 0;
  // The first address is always written, because the stored one isn't known yet.
  EXPECT_TRUE(Store().UpdateAvatarUrl("", [&] { ++completed; }));
  PlayFrame();
  EXPECT_FALSE(Store().UpdateAvatarUrl("", [&] { ++completed; }));
  EXPECT_TRUE(
      // The backend rejects this address.
      Store().UpdateAvatarUrl("http://elsewhere/me.png", [&] { ++completed; }));
  PlayFrame();
  // The unchanged address didn't call its callback, while the rejected one did, so the caller
  // isn't left waiting.
  EXPECT_EQ(completed, 2);
  EXPECT_EQ(Store().AvatarURL(), "");
}

}
