// Loses the requests and answers of writes, and adds silences, refusals, restarts of the service, grants and
// loads. Each change by the player, and each grant, must count exactly once.
#include "engine/net/http.h"
#include "services/backend/client.h"
#include "tests/support/shop.h"

namespace {

// Connects a real client to the service through a mounted handler that draws a fate for each
// request. The parameter seeds the draws, so a failing seed can be repeated.
class LostWritesTest : public BackendTest, public testing::WithParamInterface<int> {
 protected:
  // The handler has to be mounted before SignIn, which already sends requests.
  LostWritesTest() {
    Http::Mount("http://service",
                [this](const HttpRequest& request) { return Serve(Read(request), Next()); });
    SignIn("Ann");
  }
  void SignIn(const std::string& player) {
    // The first login is sent even if somebody is signed in, since SignIn also switches players.
    // After that it is repeated until one succeeds.
    for (int tries = 0; tries == 0 || !client.SignedIn(); ++tries) {
      client.Login({IdentityKind::Custom, player, {}}, true, {}, {});
      Play(2);
    }
  }
  // Silence goes before calm. A roll up to Busy is used directly as the Fate of that number, so
  // the fates that mean trouble must stand at the start of the enum, with Busy as the last. Higher
  // rolls give a normal answer.
  Fate Next() {
    if (isSilent) return Fate::RequestLost;
    const int roll = isCalm ? 9 : chance.Between(0, 9);
    return roll <= static_cast<int>(Fate::Busy) ? static_cast<Fate>(roll) : Fate::Answered;
  }
  void Write(const std::string& slots = "{}") {
    client.WriteUserData({{"Own", JsonText(Json{{"n", has}})}, {"Slots", slots}}, {}, {}, {});
  }
  // Slots has to be an object. The array gets the whole write refused, including Own, whose change
  // must then arrive with a later write.
  void WriteWhatIsRefused() { Write("[]"); }
  // Changes the database behind the client's back. has stays as it is, so the player sees the
  // grant only after the next Load.
  void Grant(int amount) {
    data.Run("UPDATE user_data SET text = ? WHERE key = 'Own'", JsonText(Json{{"n", Stored() + amount}}));
  }
  // Gives -1 if there is no record or no number in it, which no test expects as an amount.
  int Stored() {
    auto rows = data.Read("SELECT text FROM user_data WHERE key = 'Own'");
    return rows.Next() ? Json::parse(rows.Text(0)).value("n", -1) : -1;
  }
  void Load() {
    bool isLoaded = false;
    // Refers to the local isLoaded, so the answer has to arrive during the Play below. Load is
    // therefore called in calm only.
    const auto take = [&](const PlayerDataAnswer& answer) {
      has = Json::parse(answer.userData.Get("Own")).value("n", 0);
      isLoaded = true;
    };
    client.PlayerData(PlayerDataParts::All, take, {});
    Play(2);
    EXPECT_TRUE(isLoaded);
  }
  // Changes that were given up or refused are written in the end, even if the player has to sign in again.
  void CalmDown() {
    isCalm = true;
    Play(5);
    // If the ticket was deleted, the client learns that only from the answer to a write. It is
    // then signed out, and the loop signs in and writes again.
    do {
      if (!client.SignedIn()) SignIn("Ann");
      Write();
      Play(2);
    } while (!client.SignedIn());
  }
  bool OnceIn(int times) { return chance.Below(0, times) == 0; }

  Random chance{static_cast<unsigned>(GetParam())};
  bool isSilent = false, isCalm = true;
  int has = 1000;  // as the player's game shows it
  BackendClient client{"http://service"};
};

TEST_P(LostWritesTest, AreCountedOnce) {
  Write();
  Play(1);
  ASSERT_EQ(Stored(), 1000);
  // Adds up changes and grants. After a change of -3 and a grant of 7 it is 1004, while has is 997
  // until a load brings the 7.
  int expected = 1000;
  for (int i = 0; i < 60; ++i) {
    isCalm = false;
    const int change = chance.Between(-5, 5);
    // Counted whether or not the write below is refused or lost, because the change must arrive in
    // the end.
    has += change, expected += change;
    OnceIn(5) ? WriteWhatIsRefused() : Write();
    Play(static_cast<float>(chance.Between(0, 3)) / 2);
    if (OnceIn(10)) {
      isSilent = true;
      Play(static_cast<float>(chance.Between(5, 80)));
      isSilent = false;
    }
    if (OnceIn(4)) Grant(7), expected += 7;
    if (OnceIn(20)) data.Run("DELETE FROM tickets");
    if (OnceIn(6)) {
      CalmDown();
      Load();
      ASSERT_EQ(has, expected) << "change " << i;
    }
  }
  CalmDown();
  EXPECT_EQ(Stored(), expected);
}

// Whether the changes were sent before the load, during it, or not yet.
TEST_P(LostWritesTest, ArentUndoneByLoading) {
  Write();
  Play(1);
  isCalm = false;
  int asked = 0, loaded = 0, answered = 0;
  const auto take = [&](const PlayerDataAnswer& answer) {
    // Compared with has at the moment the answer arrives. Changes made after the load was
    // requested must therefore be in it too, though the service may not know them yet.
    EXPECT_EQ(answer.userData.Get("Own"), JsonText(Json{{"n", has}}));
    ++loaded, ++answered;
  };
  for (int i = 0; i < 100; ++i) {
    has += chance.Between(1, 5);
    OnceIn(2) ? Write() : client.ChangeUserData("Own", JsonText(Json{{"n", has}}));
    // Both callbacks raise answered, so at the end each load must have led to one of them, and to
    // no second one.
    if (OnceIn(3)) ++asked, client.PlayerData(PlayerDataParts::All, take, [&](const auto&) { ++answered; });
    Play(static_cast<float>(chance.Between(0, 5)) / 5);
    if (!client.SignedIn()) SignIn("Ann");
  }
  isCalm = true;
  Play(60);
  EXPECT_EQ(answered, asked);
  // Only successful loads run the comparison in take. If most of them failed, the test would show
  // little.
  EXPECT_GT(loaded, asked / 2);
}

TEST_P(LostWritesTest, DontReachTheNextPlayer) {
  has = 5;
  Write();
  isSilent = true;
  // The seeds give silences from 0 to 76, so Bob's login meets Ann's unanswered write at different
  // stages of its repetition.
  Play(GetParam() * 4);
  isSilent = false;
  if (GetParam() % 2) data.Run("DELETE FROM tickets");
  client.Login({IdentityKind::Custom, "Bob", {}}, true, {}, {});
  // Made while Bob's login is still under way, so it must not end up in his account either.
  Write();
  Play(3);
  // Bob must really have an account here. Without one the count below would be zero in any case.
  SignIn("Bob");
  Play(3);
  auto rows = data.Read(
      "SELECT COUNT(*) FROM user_data WHERE key = 'Own' AND account = "
      "(SELECT account FROM identities WHERE value = 'Bob')");
  ASSERT_TRUE(rows.Next());
  EXPECT_EQ(rows.Int(0), 0);
}

INSTANTIATE_TEST_SUITE_P(Seeds, LostWritesTest, testing::Range(0, 20));

}
