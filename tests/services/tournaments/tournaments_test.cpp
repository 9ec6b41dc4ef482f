// Tests a tournament from start to end, as seen by the game's client.
#include "services/tournaments/server.h"

#include <ctime>

#include "engine/base/text.h"
#include "tests/support/log_lines.h"
#include "tests/support/world_test.h"

namespace {

#ifdef __SANITIZE_ADDRESS__
constexpr double kMostMilliseconds = 100;  // the sanitizer makes everything slower
#else
constexpr double kMostMilliseconds = 10;
#endif

// Two weekly cups that take turns, without a pause. The first starts on 13 May 2024 and ends on 20
// May at midnight, so it is running when the tests begin on 17 May.
TournamentTable Table() {
  TournamentTable table;
  table.firstStart = DateTime(2024, 5, 13, 0, 0, 0, DateTime::Kind::Utc);
  table.pauseHours = 0;
  // The numbers after a prize are the first and last rank that win it: gold for rank 1, silver for
  // ranks 2 and 3.
  table.plans = {{"Weekly Cup", "", "", "FFA", {2}, {{"prize_gold", 1, 1}, {"prize_silver", 2, 3}}},
                 {"Team Cup", "", "", "TDM", {2}, {{"prize_gold", 1, 1}}}};
  return table;
}

class TournamentTest : public WorldTest {
 protected:
  explicit TournamentTest(RoomStays* stays = nullptr) : options{"game-key", stays} { Restart(); }
  // Replaces the server but keeps the database, so whatever still works afterwards must have been
  // stored there.
  void Restart() { server.emplace(data, table, clock, options); }

  // The id and key come from the session. A report marks a score so that it can be recognized when
  // repeated; if it is empty, no such header is sent.
  struct Player {
    std::string id, key, report = {};
  };
  HttpAnswer Ask(const Player& player, const std::string& method, const std::string& path,
                 const Json& body = nullptr) {
    HttpRequest request{.method = method};
    request.headers = {{"X-Api-Key", player.key}, {"Session-Id", player.id}};
    if (!player.report.empty()) request.headers.Set("Idempotency-Key", player.report);
    // A null body means that the request has none, also when a test passes null on purpose.
    if (!body.is_null()) request.body = JsonText(body);
    const auto mark = path.find('?');
    // Requests go straight to the server, so the path is taken apart here:
    // "/matches/m-0/leaderboard?limit=1" becomes the path before the mark and the query limit = 1.
    // Each part of the query needs a "=", or there is no second piece to read.
    request.path = path.substr(0, mark);
    if (mark != path.npos) {
      for (const std::string& pair : Split(path.substr(mark + 1), "&")) {
        request.query.Set(Split(pair, "=")[0], Split(pair, "=")[1]);
      }
    }
    return server->Handle(request);
  }
  Player SignIn(const std::string& token) {
    // Signing in needs only the key of the game, because there is no session yet.
    const HttpAnswer answer = Ask({"", "game-key"}, "POST", "/players/auth",
                                  {{"playerToken", token}, {"playerName", token + ",sign,00FF00"}});
    // Links the player to an account. The tests with rooms use this name to say who is in a room.
    server->Enroll(token, token + "'s account");
    const Json session = Json::parse(answer.body);
    return {session["sessionId"], session["sessionApiKey"]};
  }
  // Reports a score after a match of one minute.
  std::int64_t Score(const Player& player, const std::string& match, std::int64_t points) {
    // Points are limited by the time played, so without this minute the score wouldn't count. The
    // result is the player's total after the report, or -1 if the answer contains no score.
    clock.Advance(60);
    const HttpAnswer answer = Ask(player, "PUT", "/matches/" + match + "/score", {{"score", points}});
    return Json::parse(answer.body).value("score", std::int64_t{-1});
  }
  template <class T>
  T Get(const Player& player, const std::string& path) {
    const HttpAnswer answer = Ask(player, "GET", path);
    EXPECT_EQ(answer.status, 200) << path << " " << answer.body;
    // An answer that can't be read gives an empty value, so the expectations of the test fail
    // instead of the access.
    return ReadJson<T>(answer.body, path).value_or(T{});
  }

  // The server reads this table while it runs, so tests can change the schedule without a restart.
  // The server is declared last and thus destroyed first, before the table and the database that
  // it uses.
  TournamentTable table = Table();
  Database data = Database::InMemory();
  TournamentOptions options;
  std::optional<TournamentServer> server;
};

TEST_F(TournamentTest, PlayersEnterPlayAndGetPrizes) {
  const Player ann = SignIn("ann"), bob = SignIn("bob");
  const auto running = Get<GameOn::GetDeveloperTournamentListResponse>(ann, "/tournaments").tournaments;
  ASSERT_EQ(running.size(), 1u);
  EXPECT_EQ(running[0].title, "[RELEASE]Weekly Cup");
  EXPECT_EQ(running[0].metadata, R"({"unlockedUniverses":[2],"gameMode":"FFA"})");
  EXPECT_EQ(Ask(ann, "GET", "/matches?filterBy=live").status, 204);

  const std::string enter = "/tournaments/" + running[0].tournamentId + "/enter";
  const std::string match = Json::parse(Ask(ann, "POST", enter).body)["matchId"];
  // Entering again leads to the same match.
  EXPECT_EQ(Json::parse(Ask(ann, "POST", enter).body)["matchId"], match);
  Ask(bob, "POST", enter);
  // Both players have entered, but a board without scores is answered like an empty list.
  EXPECT_EQ(Ask(ann, "GET", "/matches/" + match + "/leaderboard").status, 204);

  EXPECT_EQ(Score(ann, match, 40), 40);
  // Scores add up: 40, then 40 + 0, then 40 + 25 = 65.
  EXPECT_EQ(Score(ann, match, 0), 40);
  EXPECT_EQ(Score(ann, match, 25), 65);
  EXPECT_EQ(Ask(ann, "PUT", "/matches/" + match + "/score", {{"score", -1}}).status, 400);
  Ask(bob, "PUT", "/matches/" + match + "/score", {{"score", 50}});
  const auto board =
      Get<GameOn::GetMatchLeaderboardResponse>(bob, "/matches/" + match + "/leaderboard?limit=1");
  EXPECT_EQ(board.leaderboard.at(0).playerName, "ann,sign,00FF00");
  EXPECT_EQ(board.currentPlayer->rank, 2);
  EXPECT_EQ(Get<GameOn::GetMatchLeaderboardResponse>(bob, *board.next).leaderboard.at(0).score, 50);

  // The tournament has ended, but late scores still count.
  clock.SetUtc(DateTime(2024, 5, 20, 0, 1, 0, DateTime::Kind::Utc));
  EXPECT_NE(Ask(ann, "POST", "/matches/" + match + "/enter").body.find("ended"), std::string::npos);
  EXPECT_EQ(Ask(ann, "POST", enter).status, 409);
  // For the first minutes after the end the match is in no list: it isn't live any more, but late
  // scores could still change who wins.
  for (const char* filter : {"live", "unclaimed-prizes", "no-prizes-won"}) {
    EXPECT_EQ(Ask(bob, "GET", std::string("/matches?filterBy=") + filter).status, 204) << filter;
  }
  // Bob now has 50 + 30 = 80 points and passes Ann's 65.
  Ask(bob, "PUT", "/matches/" + match + "/score", {{"score", 30}});

  clock.Advance(300);
  // Six minutes after the end it is too late for scores, and the prizes are settled.
  EXPECT_EQ(Ask(bob, "PUT", "/matches/" + match + "/score", {{"score", 1}}).status, 409);
  const auto won = Get<GameOn::GetMatchListResponse>(bob, "/matches?filterBy=unclaimed-prizes").matches;
  ASSERT_EQ(won.size(), 1u);
  const auto prizes = Get<GameOn::GetMatchDetailsResponse>(bob, "/matches/" + won[0].matchId).awardedPrizes;
  ASSERT_EQ(prizes.size(), 1u);
  EXPECT_EQ(prizes[0].prizeTitle, "prize_gold");

  // The second id isn't one of Bob's prizes. It is left out of the result without spoiling the
  // claim for the first.
  const std::vector<std::string> ids{prizes[0].awardedPrizeId, "a-0-1-stranger"};
  EXPECT_EQ(server->Claim(bob.id, bob.key, ids)->size(), 1u);
  // Claims can be repeated until the prize is fulfilled.
  EXPECT_EQ(server->Claim(bob.id, bob.key, ids)->size(), 1u);
  EXPECT_EQ(server->Claim(ann.id, ann.key, ids)->size(), 0u);
  // A key that doesn't belong to the session gives no list at all, unlike Ann's valid claim above,
  // which gives an empty one.
  EXPECT_FALSE(server->Claim(bob.id, ann.key, ids));
  server->Fulfill(bob.id, bob.key, ids);
  EXPECT_EQ(server->Claim(bob.id, bob.key, ids)->size(), 0u);
  EXPECT_EQ(Ask(bob, "GET", "/matches?filterBy=unclaimed-prizes").status, 204);
}

TEST_F(TournamentTest, ScoresAreLimitedToWhatIsPossibleInAMatch) {
  const Player eve = SignIn("eve");
  const std::string cup =
      Get<GameOn::GetDeveloperTournamentListResponse>(eve, "/tournaments").tournaments[0].tournamentId;
  const std::string match = Json::parse(Ask(eve, "POST", "/tournaments/" + cup + "/enter").body)["matchId"];
  const auto report = [&](std::int64_t points) {
    return Json::parse(Ask(eve, "PUT", "/matches/" + match + "/score", {{"score", points}}).body)["score"];
  };
  EXPECT_EQ(report(100), 0);  // there was no time to play yet
  clock.Advance(60);
  // Ten points for each second since entering: 60 * 10 = 600. Higher reports are cut down to that.
  EXPECT_EQ(report(INT64_MAX), 600);
  clock.Advance(9);
  // Nine more seconds are too short for a match, so nothing is added, not even 9 * 10 points.
  EXPECT_EQ(report(100), 600);
  clock.Advance(300);
  EXPECT_EQ(report(100), 700);
  clock.Advance(86400);
  // 10000 points is the most that one report can add: 700 + 10000.
  EXPECT_EQ(report(INT64_MAX), 10700);  // the limit is the same, however long the player was idle
  // The previous report now lies in the future. That mustn't block the player until the clock has
  // caught up.
  clock.SetUtc(clock.Utc() - TimeSpan::FromDays(1));
  EXPECT_EQ(report(50), 10750);  // the clock had run ahead
}

// A game that got no answer repeats its report, perhaps after the player's next match.
TEST_F(TournamentTest, RepeatedReportsCountOnce) {
  const Player ann = SignIn("ann"), bob = SignIn("bob");
  for (const Player& player : {ann, bob}) Ask(player, "POST", "/tournaments/t-0/enter");
  // The player is passed by value, because the report is set on this copy only. The eleven minutes
  // before each score allow far more than 50 points, so only the report decides whether they
  // count.
  const auto tell = [this](Player player, const std::string& report) {
    clock.Advance(600);
    player.report = report;
    return Score(player, "m-0", 50);
  };
  EXPECT_EQ(tell(ann, "first"), 50);
  EXPECT_EQ(tell(ann, "second"), 100);
  // The reports have to be known after a restart too, so they can't be kept only in memory.
  Restart();
  // The repeated report adds nothing and is answered with the present total, not with the 50 of
  // its first answer.
  EXPECT_EQ(tell(ann, "first"), 100);
  // Reports are told apart by player: Ann's "first" doesn't use up Bob's.
  EXPECT_EQ(tell(bob, "first"), 50);
}

TEST_F(TournamentTest, TheRealLeaderWinsAfterTheClockHadRunAhead) {
  const Player ann = SignIn("ann"), bob = SignIn("bob");
  const auto enter = [this](const Player& player) -> std::string {
    const auto cup =
        Get<GameOn::GetDeveloperTournamentListResponse>(player, "/tournaments").tournaments.at(0);
    return Json::parse(Ask(player, "POST", "/tournaments/" + cup.tournamentId + "/enter").body)["matchId"];
  };
  const auto hasPrizes = [this](const Player& player) {
    return Ask(player, "GET", "/matches?filterBy=unclaimed-prizes").status == 200;
  };
  const auto prizeOf = [this](const Player& player, const std::string& match) {
    const auto prizes = Get<GameOn::GetMatchDetailsResponse>(player, "/matches/" + match).awardedPrizes;
    // If there isn't exactly one prize, the number of prizes is returned, so that a failed
    // comparison shows it.
    return prizes.size() == 1 ? prizes[0].prizeTitle : ToText(prizes.size());
  };
  const auto endOfFirst = [&] { return Get<GameOn::Tournament>(ann, "/tournaments/t-0").dateEnd; };
  const std::string match = enter(ann);
  const auto end = endOfFirst();
  // The cup has started and a player has entered it, so a change to the schedule mustn't move its
  // end.
  table.pauseHours = 24;
  enter(bob);
  EXPECT_EQ(endOfFirst(), end);
  table.pauseHours = 0;
  Score(ann, match, 50);
  Score(bob, match, 20);

  const TournamentTable weekly = table;
  // Switching to short cups mustn't end the weekly one early, so Ann has no prize yet. Below, the
  // short cup in turn has to finish properly after the weekly schedule is back.
  table.StartEvery(5);
  EXPECT_FALSE(hasPrizes(ann));
  const std::string shortMatch = enter(ann);
  Score(ann, shortMatch, 10);
  table = weekly;
  clock.Advance(900);
  EXPECT_EQ(prizeOf(ann, shortMatch), "prize_gold");

  const DateTime now = clock.Utc();
  // Runs a week ahead, which makes Ann the winner with 50 to 20 points. Asking for her prize makes
  // the server settle the match at this wrong time.
  clock.Advance(7 * 86400);
  EXPECT_EQ(prizeOf(ann, match), "prize_gold");
  clock.SetUtc(now);
  // With the clock set back, the cup is running again and Bob gets 20 + 40 = 60 points. The
  // earlier result must give way: at the real end he wins and Ann is second.
  EXPECT_EQ(Score(bob, match, 40), 60);
  clock.Advance(7 * 86400);
  EXPECT_EQ(prizeOf(bob, match), "prize_gold");
  EXPECT_EQ(prizeOf(ann, match), "prize_silver");
}

class WatchedRoomsTest : public TournamentTest {
 protected:
  // The member stays is constructed only after the base class, which already starts the server.
  // Until then the server may keep the pointer but mustn't use it.
  WatchedRoomsTest() : TournamentTest(&stays) {}
  RoomStays stays{kLongestCupMatch};
};

TEST_F(WatchedRoomsTest, ScoresAreLimitedByTheTimeInRooms) {
  const Player ann = SignIn("ann"), eve = SignIn("eve");
  for (const Player& player : {ann, eve}) Ask(player, "POST", "/tournaments/t-0/enter");
  // Entering and leaving are recorded by account, not by session, and with the same clock that the
  // server uses.
  stays.Entered("ann's account", clock.RealSeconds());
  EXPECT_EQ(Score(ann, "m-0", INT64_MAX), 600);
  // Eve never entered a room, so her minute doesn't count. It does pass for Ann, though, who is
  // still inside.
  EXPECT_EQ(Score(eve, "m-0", 10), 0);
  clock.Advance(60);
  stays.Left("ann's account", clock.RealSeconds());
  EXPECT_EQ(Score(ann, "m-0", INT64_MAX), 1800);  // limited by the two minutes in the room
  EXPECT_EQ(Score(ann, "m-0", 80), 1800);
}

TEST_F(WatchedRoomsTest, TimePlayedBeforeEnteringDoesntCount) {
  const Player eve = SignIn("eve");
  stays.Entered("eve's account", clock.RealSeconds());
  clock.Advance(900);
  Ask(eve, "POST", "/tournaments/t-0/enter");
  // The 15 minutes in the room before entering would have allowed 9000 points more.
  EXPECT_EQ(Score(eve, "m-0", INT64_MAX), 600);  // limited by the minute since entering
}

// As if the service had been unreachable after the first match: both scores arrive together.
TEST_F(WatchedRoomsTest, TwoScoresReportedAtOnceBothCount) {
  Player ann = SignIn("ann");
  Ask(ann, "POST", "/tournaments/t-0/enter");
  stays.Entered("ann's account", clock.RealSeconds());
  clock.Advance(1200);
  stays.Left("ann's account", clock.RealSeconds());
  // Unlike Score, this doesn't advance the clock: the second report comes in the same moment as
  // the first.
  const auto tell = [&](const std::string& report) {
    ann.report = report;
    const HttpAnswer answer = Ask(ann, "PUT", "/matches/m-0/score", {{"score", 300}});
    return Json::parse(answer.body)["score"];
  };
  EXPECT_EQ(tell("first"), 300);
  // The twenty minutes in the room have to cover both matches, so the first report mustn't use up
  // all of that time.
  EXPECT_EQ(tell("second"), 600);
  EXPECT_EQ(tell("first"), 600);
}

TEST_F(WatchedRoomsTest, AScoreThatWasntStoredCountsWhenReportedAgain) {
  const Player ann = SignIn("ann");
  Ask(ann, "POST", "/tournaments/t-0/enter");
  stays.Entered("ann's account", clock.RealSeconds());
  // Makes storing fail at the last moment. The trigger adds a row that refers to an absent one,
  // and because that check is deferred, the update itself succeeds and only the commit fails.
  data.Script(R"(
    PRAGMA foreign_keys = ON;
    CREATE TABLE absent (id INTEGER PRIMARY KEY);
    CREATE TABLE faults (id INTEGER REFERENCES absent DEFERRABLE INITIALLY DEFERRED);
    CREATE TRIGGER fails_at_last AFTER UPDATE ON cup_entries BEGIN INSERT INTO faults VALUES (1); END;
  )");
  // The answer contains no score, so the game will report it again.
  EXPECT_EQ(Score(ann, "m-0", 50), -1);
  stays.Left("ann's account", clock.RealSeconds());
  data.Script("DROP TRIGGER fails_at_last");
  // Ann has left the room, so the minute that she played before the failure has to be still
  // available. If the failed attempt had used it up, nothing would count here.
  EXPECT_EQ(Score(ann, "m-0", 50), 50);
}

TEST_F(TournamentTest, TheBoardShowsOnlyReadableNames) {
  // U+202E reverses the direction of the text that follows it, which could disguise a name or
  // garble the board.
  const Player eve = SignIn("e\u202Eve");
  Ask(eve, "POST", "/tournaments/t-0/enter");
  Score(eve, "m-0", 10);
  const auto board = Get<GameOn::GetMatchLeaderboardResponse>(eve, "/matches/m-0/leaderboard");
  EXPECT_EQ(board.leaderboard.at(0).playerName, "eve,sign,00FF00");
}

// Measures processor time, so that other programs don't count.
TEST_F(TournamentTest, TenThousandPlayersAreRankedQuickly) {
  const Player ann = SignIn("ann");
  // Fills the tables directly, because 10000 sign-ins would take too long. 10007 is prime, so i *
  // 7919 % 10007 gives a different value from 1 to 10006 for each player. With 2 added, the lowest
  // score is 3, and Ann with her single point comes last, at rank 10001.
  data.Script(R"(
    CREATE TEMP TABLE numbers AS
      WITH RECURSIVE n(i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM n WHERE i < 10000) SELECT i FROM n;
    INSERT INTO cup_players SELECT 'e-' || i, i, 'Player ' || i FROM numbers;
    INSERT INTO cup_members SELECT 'e-' || i, i FROM numbers;
    INSERT INTO cup_entries SELECT 0, 'e-' || i, 1000, 2 + i * 7919 % 10007, 0, 9, 9, 9 FROM numbers;
  )");
  Ask(ann, "POST", "/tournaments/t-0/enter");
  Score(ann, "m-0", 1);
  const auto expectSoon = [&](const std::string& path, double most = kMostMilliseconds) {
    const std::clock_t start = std::clock();
    EXPECT_EQ(Ask(ann, "GET", path).status, 200) << path;
    EXPECT_LT(1000.0 * static_cast<double>(std::clock() - start) / CLOCKS_PER_SEC, most) << path;
  };
  expectSoon("/matches/m-0/leaderboard?limit=25&currentPlayerNeighbors=1");
  // The same request again may take only a tenth of the time.
  expectSoon("/matches/m-0/leaderboard?limit=25&currentPlayerNeighbors=1", kMostMilliseconds / 10);
  clock.Advance(7 * 86400);
  expectSoon("/matches?filterBy=no-prizes-won");  // creates the ranking
  const auto board = Get<GameOn::GetMatchLeaderboardResponse>(ann, "/matches/m-0/leaderboard");
  EXPECT_EQ(board.currentPlayer->rank, 10001);
}

TEST_F(TournamentTest, BetweenTwoCupsTheNextOneIsUpcoming) {
  // Set before anybody enters, because the end of a cup is fixed from then on.
  table.pauseHours = 1;
  const Player ann = SignIn("ann");
  const auto idOf = [&](const char* query) {
    const HttpAnswer answer = Ask(ann, "GET", std::string("/tournaments") + query);
    if (answer.status == 204) return std::string();
    return Json::parse(answer.body)["tournaments"][0]["tournamentId"].get<std::string>();
  };
  // With a pause of one hour the first cup ends on 19 May at 23:00. At 22:00 it still runs, at
  // 23:00 no cup does, and at 24:00 the second one starts, which makes the third one upcoming.
  for (const auto& [hour, running, upcoming] :
       {std::tuple{22, "t-0", "t-1"}, {23, "", "t-1"}, {24, "t-1", "t-2"}}) {
    clock.SetUtc(DateTime(2024, 5, 19, 0, 0, 0, DateTime::Kind::Utc) + TimeSpan::FromHours(hour));
    EXPECT_EQ(idOf(""), running);
    EXPECT_EQ(idOf("?filterBy=upcoming"), upcoming);
  }
}

TEST_F(TournamentTest, RequestsNeedASession) {
  const Player ann = SignIn("ann"), bob = SignIn("bob");
  EXPECT_EQ(Ask({"", "other-key"}, "POST", "/players/register", Json::object()).status, 401);
  EXPECT_EQ(Ask({"", "game-key"}, "POST", "/players/register", Json::object()).status, 200);
  // No session at all, Ann's session with Bob's key, and the key of the game, which is good for
  // registering but not for playing.
  for (const Player& stranger : {Player{}, Player{ann.id, bob.key}, Player{"", "game-key"}}) {
    EXPECT_EQ(Ask(stranger, "GET", "/tournaments").status, 401);
  }
  EXPECT_EQ(Ask(ann, "GET", "/tournaments/t-999").status, 404);
  // Ann hasn't entered the cup, so its match isn't found for her.
  EXPECT_EQ(Ask(ann, "GET", "/matches/m-0").status, 404);
  EXPECT_EQ(Ask(ann, "GET", "/prizes/p-0-1").status, 200);
  EXPECT_EQ(Ask(ann, "GET", "/prizes/p-0-9").status, 404);
  // A session doesn't last for 31 days.
  clock.Advance(31 * 86400);
  EXPECT_EQ(Ask(ann, "GET", "/tournaments").status, 401);
}

TEST_F(TournamentTest, InvalidRequestsAreRefusedAndDontAffectOthers) {
  const Player ann = SignIn("ann"), eve = SignIn("eve");
  const std::string cup =
      Get<GameOn::GetDeveloperTournamentListResponse>(ann, "/tournaments").tournaments[0].tournamentId;
  const std::string match =
      "/matches/" + Json::parse(Ask(ann, "POST", "/tournaments/" + cup + "/enter").body).value("matchId", "");
  Ask(eve, "POST", "/tournaments/" + cup + "/enter");
  // Here match is a whole path, while Score expects just the id, so "/matches/m-0" is cut down to
  // "m-0".
  Score(ann, match.substr(match.rfind('/') + 1), 40);
  const std::vector<Json> values{-1,
                                 0.5,
                                 1e300,
                                 INT64_MAX,
                                 UINT64_MAX,
                                 "",
                                 "'; DROP TABLE cup_entries; --",
                                 true,
                                 Json::array({1}),
                                 Json::object(),
                                 nullptr};
  const std::vector<std::pair<std::string, std::string>> routes{
      {"PUT", match + "/score"},         {"POST", match + "/attempts"},
      {"POST", match + "/enter"},        {"POST", "/prizes/claim"},
      {"POST", "/players/auth"},         {"GET", match + "/leaderboard?limit=-1"},
      {"GET", "/matches/m-99999999999"}, {"GET", "/prizes/p--1"}};
  for (const Json& value : values) {
    // Each value is sent twice to every route: first as the whole body, then under all the names
    // that the routes might read.
    Json body = value;
    for (const bool named : {false, true}) {
      if (named)
        body = {{"score", value},
                {"addAttempts", value},
                {"awardedPrizeIds", value},
                {"playerToken", value},
                {"playerName", value}};
      // A refusal is fine, and so is an answer that ignores the value. Only an error of the server
      // itself, 500 or above, fails the test.
      for (const auto& [method, path] : routes)
        EXPECT_LT(Ask(eve, method, path, body).status, 500) << path << body;
    }
  }
  // Eve's requests named Ann's match, but her score is unchanged.
  EXPECT_EQ(Get<GameOn::GetMatchDetailsResponse>(ann, match).score, 40);
}

TEST_F(TournamentTest, LogsWhoWasRefusedWhat) {
  const Player ann = SignIn("ann");
  const LogLines log;
  // A hundred equal refusals leave a single line, so one player can't flood the log.
  for (int i = 0; i < 100; ++i) Ask(ann, "POST", "/matches/my-own-words/enter");
  // The lone dot matches just one character where the id would be, so the player's own words don't
  // get into the log. The account mustn't contain a space either.
  EXPECT_THAT(
      log.With(""),
      testing::ElementsAre(testing::MatchesRegex(
          "Tournaments: operation POST matches . enter, account [^ ]+, code 404, 2024-05-17T09:30:00Z")));
}

}
