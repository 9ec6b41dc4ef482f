// Whatever happens to a request or its answer, the player pays once, receives the goods once, and gets a
// result.
#include "engine/net/http.h"
#include "services/backend/client.h"
#include "services/backend/records/player_settings_data.h"
#include "tests/support/shop.h"

namespace {

// Connects a real client to the test's service and decides for each request what goes wrong on the
// way. The tests compare what the service has stored before and after, not what the client
// believes.
class AskedAgainTest : public BackendTest {
 protected:
  using Sums = std::map<std::string, int>;  // leaves out zeros

  AskedAgainTest() {
    // Each request takes the next fate from the queue. When the queue is empty, requests are
    // answered normally.
    Http::Mount("http://service", [this](const HttpRequest& request) {
      const Fate fate = fates.empty() ? Fate::Answered : fates.front();
      if (!fates.empty()) fates.pop_front();
      return Serve(Read(request), fate);
    });
  }

  // Signs the client in as the new player. The returned game is a second access to the same
  // account, used to look at it without the client.
  Game Buyer(const std::string& name) {
    Game buyer = Player(name);
    client.Login({IdentityKind::Custom, "identity of " + name, {}}, false, {}, {});
    client.PlayerData(PlayerDataParts::All, {}, {});
    Play(0.5f);
    EXPECT_TRUE(client.SignedIn());
    return buyer;
  }

  Sums Possessions(Game& buyer) {
    using Items = OrderedMap<std::string, ItemState>;
    Sums sums{{"Golds", buyer.Balance("GD")},
              {"Credits", buyer.Balance("CS")},
              {"medikits", buyer.Stored<Items>("Items").Get("MedKit").Amount},
              {"boosts", buyer.Owns("boost_damage")},
              {"battles", buyer.Statistic("NumOfBattles")},
              {"kills", buyer.Statistic("NumOfKills")},
              {"parts", buyer.Stored<PlayerSettingsData::PlayerProgress>("Progress").Parts}};
    // A trial counts while its end lies ahead, so a trial that is over isn't a possession. Levels
    // are added up over all weapons.
    for (const WeaponState& gun : buyer.Stored<std::vector<WeaponState>>("Weapons"))
      sums["trials"] += gun.TrialTimestamp > clock.Utc().UnixSeconds(), sums["levels"] += gun.UpgradeLevel;
    return sums;
  }
  // A name that wasn't there before counts as 0, and unchanged sums are left out. The result can
  // thus be compared with a short list of expected changes.
  static Sums Difference(const Sums& before, const Sums& after) {
    Sums difference;
    for (const auto& [name, sum] : after) {
      const auto old = before.find(name);
      if (const int change = sum - (old == before.end() ? 0 : old->second)) difference[name] = change;
    }
    return difference;
  }

  void WriteParts(int parts) {
    PlayerSettingsData::PlayerProgress progress;
    progress.CurrentLevel = 1;
    progress.Parts = parts;
    client.WriteUserData({{"Progress", JsonText(progress)}}, {}, Told<int>(), Told<BackendError>());
  }
  void PayCredits(int amount) {
    client.SubtractCurrency("CS", amount, Told<BalanceAnswer>(), Told<BackendError>());
  }
  void ReportMatch(int kills) {
    const Json match{{"score", 100}, {"kills", kills}, {"deaths", 1}, {"victory", false}, {"rating", 0}};
    client.Report("matchEnded", match, Told<ScriptResult>(), Told<BackendError>());
  }
  // Serves for success and failure alike, so told counts how many calls got a result, whichever it
  // was.
  template <class T>
  Then<T> Told() {
    return [this](const T&) { ++told; };
  }
  // The lost requests are put behind the fates already planned. Those that remain are removed
  // afterwards, and the service can be reached again.
  void BeSilent(float seconds) {
    fates.insert(fates.end(), 1000, Fate::RequestLost);
    Play(seconds);
    fates.clear();
  }

  // Goes past the client straight to the service, so a test can choose the process and the
  // request's number itself and send copies or old numbers.
  BackendAnswer PayOne(const Game& game, const std::string& process, int number) {
    return Running().Handle(
        {"SubtractCurrency", game.ticket, {{"code", "GD"}, {"amount", 1}}, process, number});
  }
  int KeptAnswers() {
    auto rows = data.Read("SELECT COUNT(*) FROM answers");
    return rows.Next() ? rows.Int(0) : -1;
  }

  std::deque<Fate> fates;  // for the next requests
  int told = 0;
  BackendClient client{"http://service"};
};

// A kind of payment, and what it changes if it is carried out exactly once. pay has to call either
// done or failed.
struct Way {
  const char* name;
  std::function<void(BackendClient&, std::function<void()> done, Else failed)> pay;
  std::map<std::string, int> changes;
};

// The lambda keeps copies, because it runs long after this function's arguments are gone.
Way Script(const char* name, const Json& arguments, std::map<std::string, int> changes) {
  const auto pay = [=](BackendClient& client, const std::function<void()>& done, Else failed) {
    client.RunScript(name, arguments, PlayStream::Yes, [done](const auto&) { done(); }, std::move(failed));
  };
  return {name, pay, std::move(changes)};
}

// Some changes are products of the arguments: two packs at 50 cost 100 golds and bring 20
// medikits, and a crate for 90 with 25 golds in it leaves a loss of 65.
std::vector<Way> Ways() {
  return {
      {"Credits",
       [](auto& client, auto done, auto failed) {
         client.SubtractCurrency("CS", 15, [done](const auto&) { done(); }, failed);
       },
       {{"Credits", -15}}},
      {"a boost",
       [](auto& client, auto done, auto failed) {
         client.Purchase("boost_damage", "GD", 20, "", [done](const auto&) { done(); }, failed);
       },
       {{"Golds", -20}, {"boosts", 1}}},
      {"dollars",
       [](auto& client, auto done, auto failed) {
         // The id is drawn once for each purchase, before the client sends anything. Repeated
         // requests therefore carry the same one.
         client.GrantStorePurchase(
             "store.gold_pile", "receipt", Random::Shared().Guid(), [done](const auto&) { done(); }, failed);
       },
       {{"Golds", 500}}},
      {"a write",
       [](auto& client, auto done, auto failed) {
         PlayerSettingsData::PlayerProgress progress;
         progress.CurrentLevel = 1;
         progress.Parts = 7;
         client.WriteUserData({{"Progress", JsonText(progress)}}, {}, [done](int) { done(); }, failed);
       },
       {{"parts", 7}}},
      Script("addItem", {{"type", ""}, {"itemID", "medkit_pack_big"}, {"count", 2}, {"price", 50}},
             {{"Golds", -100}, {"medikits", 20}}),
      Script("getTrial", {{"itemId", "rifle"}}, {{"Golds", -15}, {"trials", 1}}),
      Script("upgradeItem", {{"itemId", "rifle"}}, {{"Golds", -30}, {"levels", 1}}),
      Script("addCrateItems",
             {{"crateId", "Crate_gold"},
              {"itemIDs", {"item_gold"}},
              {"types", {"Golds"}},
              {"counts", {25}},
              {"price", 90}},
             {{"Golds", 25 - 90}}),
  };
}

TEST_F(AskedAgainTest, RepeatedPaymentsAreCarriedOutOnce) {
  using enum Fate;
  int players = 0;
  for (const Way& way : Ways()) {
    // After these fates the service answers again. With {Killed, RequestLost, Killed}, the fourth
    // attempt is the first to succeed. Where the answer was lost, the payment has been carried out
    // already, and the repetition must only fetch the result.
    for (const std::deque<Fate>& lost :
         std::initializer_list<std::deque<Fate>>{{Answered},
                                                 {RequestLost},
                                                 {AnswerLost},
                                                 {Killed},
                                                 {Unreadable},
                                                 {RequestLost, RequestLost},
                                                 {AnswerLost, AnswerLost},
                                                 {AnswerLost, Busy},
                                                 {Killed, RequestLost, Killed}}) {
      SCOPED_TRACE(std::string(way.name) + " after " + Json(lost).dump());
      // Every round has a new player, so earlier rounds can't affect the sums or what the player
      // may buy.
      Game buyer = Buyer("Ann " + std::to_string(++players));
      const Sums before = Possessions(buyer);
      // Set only now, as signing in uses the same connection and would use up the fates.
      fates = lost;
      int told = 0, refused = 0;
      way.pay(client, [&] { ++told; }, [&](const BackendError&) { ++refused; });
      Play(5);
      EXPECT_EQ(told, 1);
      EXPECT_EQ(refused, 0);
      EXPECT_EQ(Difference(before, Possessions(buyer)), way.changes);
    }
  }
}

// The service stops answering at each of three requests in turn. It doesn't accept an older request after a
// newer one, so changes sent in the wrong order would be lost.
TEST_F(AskedAgainTest, MatchResultsSurviveALongOutage) {
  using enum Fate;
  int players = 0;
  for (const Fate last : {RequestLost, AnswerLost, Killed, Unreadable, Busy}) {
    for (std::size_t answered = 0; answered < 3; ++answered) {
      SCOPED_TRACE(Json(last).dump() + " after " + std::to_string(answered));
      Game buyer = Buyer("Ann " + std::to_string(++players));
      const Sums before = Possessions(buyer);
      told = 0;
      fates.assign(answered, Answered);
      // With answered at 1, the first report arrives, the next request meets this fate, and all
      // later ones are lost until the silence ends.
      fates.push_back(last);
      ReportMatch(3);
      WriteParts(7);
      ReportMatch(5);
      BeSilent(40);
      // Even during the outage each of the three calls gets a result, so no page waits without
      // end.
      EXPECT_EQ(told, 3);
      // Sent when the service is back. The held changes must arrive along with it, each of them
      // once: 3 and 5 kills make 8 in two battles.
      PayCredits(100);
      Play(5);
      EXPECT_EQ(told, 4);
      EXPECT_EQ(Difference(before, Possessions(buyer)),
                Sums({{"battles", 2}, {"kills", 8}, {"parts", 7}, {"Credits", -100}}));
    }
  }
}

TEST_F(AskedAgainTest, ReportsWaitUntilThePlayerSignsInAgain) {
  const std::string kAnn = "identity of Ann", kBob = "identity of Bob";
  Game bob = Player("Bob"), ann = Buyer("Ann");
  Sums anns = Possessions(ann);
  const Sums bobs = Possessions(bob);
  // Lets the player's ticket become invalid around a report, sends another one while signed out,
  // and signs in as next. Returns what Ann has gained. The ticket goes either before the first
  // report or after a long silence, so both ways of holding a report are covered.
  const auto playOn = [&](bool isSilent, const std::string& next) {
    if (!isSilent) data.Run("DELETE FROM tickets");
    ReportMatch(3);
    if (isSilent) BeSilent(40), data.Run("DELETE FROM tickets");
    Play(3);
    EXPECT_FALSE(client.SignedIn());
    ReportMatch(5);
    client.Login({IdentityKind::Custom, next, {}}, false, {}, {});
    Play(5);
    // Ann's old ticket is gone, so she signs in again to be looked at. anns keeps the new sums as
    // the start for the next round.
    const Sums before = std::exchange(anns, Possessions(ann.SignIn(kAnn)));
    return Difference(before, anns);
  };
  for (const bool isSilent : {false, true}) {
    EXPECT_EQ(playOn(isSilent, kAnn), Sums({{"battles", 2}, {"kills", 8}}));
    // If somebody else signs in, Ann's reports are dropped. They must not count for Bob, which the
    // next check shows.
    EXPECT_EQ(playOn(isSilent, kBob), Sums());
    EXPECT_EQ(Difference(bobs, Possessions(bob.SignIn(kBob))), Sums());
    // Ann returns for the next round. If her dropped reports were still sent now, that round would
    // find too many battles.
    client.Login({IdentityKind::Custom, kAnn, {}}, false, {}, {});
    Play(1);
  }
}

TEST_F(AskedAgainTest, RepeatingAnInvitationKeepsItsAcceptance) {
  Game host = Buyer("Ann"), guest = Player("Bob");
  const Json invitation{{"playFabId", guest.id}, {"room", "room"}, {"region", "eu"}};
  // The service has stored the invitation, but the client doesn't know and will send it again.
  fates = {Fate::AnswerLost};
  client.RunScript("invitePlayer", invitation, PlayStream::Yes, {}, {});
  Play(0.2f);
  // Bob accepts between the two copies. The second one must not replace the accepted invitation
  // with a new one.
  guest.Script("acceptInvitation");
  Play(2);
  EXPECT_THAT(JsonText(guest.Result("checkInvitation")), testing::HasSubstr("accepted"));
}

TEST_F(AskedAgainTest, LateCopiesAreRefusedAndFewAnswersAreKept) {
  Game game = Player("Ann");
  EXPECT_FALSE(PayOne(game, "phone", 5).error);
  // Number 4 is older than the last one seen from this process and is refused. The second 5 is a
  // repetition: it gets an answer without an error, but only one gold has been paid.
  EXPECT_TRUE(PayOne(game, "phone", 4).error);
  EXPECT_FALSE(PayOne(game, "phone", 5).error);
  EXPECT_EQ(game.Balance("GD"), 999);
  // Each process name counts separately, so a hundred of them pay a hundred golds. The repetition
  // of the last one below pays nothing, which leaves 899.
  for (int i = 0; i < 100; ++i) PayOne(game, "hostile " + std::to_string(i), 1);
  PayOne(game, "hostile 99", 1);
  EXPECT_EQ(game.Balance("GD"), 899);
  PayOne(game, std::string(5000, 'x'), 1);
  // However many processes there are, and however long their names, only ten answers remain for
  // the player.
  EXPECT_EQ(KeptAnswers(), 10);
  clock.Advance(8 * 86400);
  // After eight days the answers are too old to be asked for again. The restart removes them.
  Restart();
  EXPECT_EQ(KeptAnswers(), 0);
}

TEST_F(AskedAgainTest, KeepsTheNewestAnswersAfterTheClockWasSetBack) {
  Player("Ann");
  // Fills the store with answers from ten processes, ten minutes apart.
  for (int start = 0; start < 10; ++start) {
    clock.Advance(600);
    const std::string process = std::to_string(start);
    PayOne(NewGame(process).SignIn("identity of Ann"), process, 1);
  }
  // New answers now carry earlier times than the ten old ones. If the oldest were chosen by time,
  // the phone's answer would be dropped at once and its repetition paid again. Three requests must
  // cost two golds.
  clock.Advance(-86400);
  Game game = NewGame("phone");
  game.SignIn("identity of Ann");
  const int before = game.Balance("GD");
  for (const char* process : {"phone", "tablet", "phone"}) EXPECT_FALSE(PayOne(game, process, 1).error);
  EXPECT_EQ(game.Balance("GD"), before - 2);
}

TEST_F(AskedAgainTest, AnswersToReadOnlyRequestsAreNotKept) {
  const std::string bob = Player("Bob").id;
  Player("Ann");
  const int before = KeptAnswers();
  // A new process, whose answers would add a row if signing in or looking at a player were kept.
  // Such requests can simply be carried out again.
  Game game = NewGame("looks");
  game.SignIn("identity of Ann").Result("getPlayerInfo", {{"playFabId", bob}});
  EXPECT_EQ(KeptAnswers(), before);
}

}
