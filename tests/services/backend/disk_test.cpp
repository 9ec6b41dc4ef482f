// Checks what must survive a power cut. The disk is simulated.
#include <sys/syscall.h>
#include <unistd.h>

#include <deque>
#include <thread>

#include "engine/storage/files.h"
#include "services/room_stays.h"
#include "tests/support/shop.h"

namespace {

// Counts calls of fdatasync from whichever thread makes them, hence atomic. It is never set back
// to zero, so tests take the difference that FlushesOf returns.
std::atomic<int> flushes = 0;
// Both steer fdatasync below. They are globals and outlive a test, so a test that sets one has to
// clear it before it ends, or the next test starts with a broken disk.
std::atomic<bool> diskFails = false, diskHangs = false;

}

// Replaces the system's function.
extern "C" int fdatasync(int file) {
  // Counted before the wait and the failure, so a flush that hangs or fails counts too.
  ++flushes;
  // Returns at once unless diskHangs is true. Otherwise the calling thread sleeps here until the
  // value is false and notify_all has been called.
  diskHangs.wait(true);
  // Goes straight to the kernel, because a call of fdatasync by name would end up in this function
  // again.
  if (!diskFails) return static_cast<int>(syscall(SYS_fdatasync, file));
  errno = EIO;
  return -1;
}

namespace {

// Sends requests to a server that has waitsForDisk set and keeps its data in a file, so that its
// flushes pass through the function above and can be counted, failed or held up.
class DiskTest : public BackendTest {
 protected:
  BackendAnswer Answer(const BackendRequest& request) override { return careful_.Handle(request); }
  int FlushesOf(const std::function<void()>& work) {
    const int before = flushes;
    work();
    return flushes - before;
  }
  BackendOptions Careful() {
    BackendOptions options = Options();
    options.waitsForDisk = true;
    options.stays = &stays_;
    return options;
  }

  // The order of these members matters. Careful() hands out the address of stays_, and careful_ is
  // built with file_, so both must exist before the server and outlive it.
  RoomStays stays_{300};
  Database file_{Files::PlayerFolder() / "careful.db"};

 private:
  BackendServer careful_{file_, economy, clock, dice, Careful()};
};

TEST_F(DiskTest, OnlyChangesWaitForTheDisk) {
  // Both players are made before anything is counted, so the flushes of their sign-ins don't
  // matter.
  Game game = Player("Ann"), other = Player("Bob");
  EXPECT_EQ(FlushesOf([&] { game.Result("checkInvitation"); }), 0);
  EXPECT_EQ(FlushesOf([&] { game.Result("getAnotherPlayerInfo", {{"playFabId", other.id}}); }), 0);
  EXPECT_EQ(FlushesOf([&] { game.Ask("SetDisplayName", {{"name", "Anna"}}); }), 1);
  EXPECT_EQ(FlushesOf([&] { game.Result("requestFriend", {{"friendPlayFabId", other.id}}); }), 1);
  EXPECT_EQ(FlushesOf([&] { game.Ask("SubtractCurrency", {{"code", "GD"}, {"amount", 1}}); }), 1);
  diskFails = true;
  // The same request is sent twice, number included, as a game does that got no answer to the
  // first copy.
  const BackendRequest payment{"SubtractCurrency", game.ticket, {{"code", "GD"}, {"amount", 1}}, "game", 1};
  for (const char* copy : {"first", "second"}) {
    const BackendAnswer answer = Answer(payment);
    ASSERT_TRUE(answer.error) << copy;
    EXPECT_EQ(answer.error->code, BackendError::kNoAnswer) << copy;  // the change may have been stored
  }
  // The disk still fails here, but a request that changes nothing doesn't need it.
  EXPECT_FALSE(game.Script("checkInvitation").error);
  diskFails = false;
  // One coin went while the disk worked and one for the payment. Its two copies were both answered
  // with an error, yet they count once: 1000 - 1 - 1 = 998.
  EXPECT_EQ(game.Balance("GD"), 1000 - 2);
}

TEST_F(DiskTest, RequestsRefusedByAFullDiskCanBeRepeated) {
  Game game = Player("Ann");
  const std::string note = JsonText(Json(std::string(20'000, 'x')));
  const BackendRequest write{"WriteUserData",
                             game.ticket,
                             {{"texts", {{"Note", note}}}, {"keysToRemove", Json::array()}},
                             "game",
                             1};
  // SQLite doesn't lower this limit below the present size of the file, so the database stays
  // readable, but a text of 20,000 characters finds no room.
  file_.Script("PRAGMA max_page_count = 1");  // the database can't grow any more
  const BackendAnswer refused = Answer(write);
  ASSERT_TRUE(refused.error);
  EXPECT_EQ(refused.error->code, BackendError::kNoAnswer);
  file_.Script("PRAGMA max_page_count = 100000");
  // This is the refused request once more with the same number. It must be carried out now and not
  // be answered with the earlier refusal.
  EXPECT_FALSE(Answer(write).error);
  EXPECT_EQ(game.Stored<std::string>("Note").size(), 20'000u);
}

TEST_F(DiskTest, AMatchThatWasntStoredCountsWhenReportedAgain) {
  Game game = Player("Ann");
  stays_.Entered(game.id, clock.RealSeconds());
  clock.Advance(50);
  // Makes the service fail in the middle of its work on matchEnded, when it inserts a statistic.
  file_.Script("CREATE TRIGGER fails BEFORE INSERT ON statistics BEGIN SELECT RAISE(ABORT, 'no place'); END");
  const Json match{{"score", 9}, {"kills", 1}, {"deaths", 0}, {"victory", true}, {"rating", 15}};
  EXPECT_TRUE(game.Script("matchEnded", match).error);
  file_.Script("DROP TRIGGER fails");
  // The failed attempt must not have used up the stay in the room, so the match counts now. The
  // third report is of the same match and yields false.
  EXPECT_EQ(game.Result("matchEnded", match), Json(true));
  EXPECT_EQ(game.Result("matchEnded", match), Json(false));
}

// A player's newest eight tickets are valid.
TEST_F(DiskTest, AFailedSignInEndsNoOtherSession) {
  // This ticket and the seven from the loop make eight, so one more successful sign-in pushes this
  // one out.
  Game oldest = Player("Ann");
  for (int i = 0; i < 7; ++i) {
    clock.Advance(1);
    NewGame("another").SignIn("identity of Ann");
  }
  clock.Advance(1);
  const auto signInOnceMore = [&] {
    const Identity ann{IdentityKind::Custom, "identity of Ann", {}};
    return NewGame("another").Ask("Login",
                                  {{"identity", ann}, {"create", false}, {"installation", "tablet"}});
  };
  // Signing in from the tablet changes the account's installation, and the trigger lets that step
  // fail. The oldest ticket must then still be valid, as no ninth one came into being.
  file_.Script(
      "CREATE TRIGGER fails BEFORE UPDATE OF installation ON accounts "
      "BEGIN SELECT RAISE(ABORT, 'no place'); END");
  EXPECT_TRUE(signInOnceMore().error);
  EXPECT_FALSE(oldest.Ask("GetAccountInfo", nullptr).error);
  file_.Script("DROP TRIGGER fails");
  EXPECT_FALSE(signInOnceMore().error);
  EXPECT_TRUE(oldest.Ask("GetAccountInfo", nullptr).error);
}

TEST_F(DiskTest, SimultaneousRequestsShareAFlush) {
  constexpr int kPlayers = 16;
  std::deque<Game> games;
  for (int i = 0; i < kPlayers; ++i) games.push_back(Player("Player " + std::to_string(i)));
  file_.Script("PRAGMA wal_autocheckpoint = 0");  // SQLite's own flushes
  const int used = FlushesOf([&] {
    std::vector<std::thread> requests;
    // Set before the threads start, so that the very first flush is held up and the other requests
    // can gather behind it.
    diskHangs = true;
    for (Game& game : games) {
      requests.emplace_back([&game] { game.Ask("SubtractCurrency", {{"code", "GD"}, {"amount", 1}}); });
    }
    // A balance below 1000 shows that the change is in the database although its flush hasn't
    // ended. Only when this holds for all 16 players is the disk released, so a single flush can
    // serve many of them.
    for (Game& game : games) {
      while (game.Balance("GD") == 1000) std::this_thread::yield();
    }
    diskHangs = false;
    diskHangs.notify_all();
    for (std::thread& request : requests) request.join();
  });
  // One flush for the first request, one for all that arrived in the meantime, and perhaps one for a late
  // one.
  EXPECT_LT(used, kPlayers / 2);
}

}
