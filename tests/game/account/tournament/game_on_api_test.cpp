// The client of the tournament service, with a service that the test controls.
#include "game/account/tournament/game_on_api.h"

#include "engine/net/http.h"
#include "engine/storage/crypto_rsa.h"
#include "engine/storage/secrets.h"
#include "game/commands/game_on_console.h"
#include "game/framework/console/console.h"
#include "services/addresses.h"
#include "tests/game/account/account_test.h"
#include "tests/support/log_lines.h"

namespace {

// Acts as the tournament service: it notes down the requests and answers from members that a test
// can change between two calls. A path listed in "answers" gets that text with status 200, and
// other paths get "status" and "body". Setting status to 500 therefore doesn't disturb registering
// and signing in.
class GameOnApiTest : public AccountTest {
 protected:
  GameOnApiTest() {
    answers = {{"/players/register", R"({"playerToken": "token-of-ann"})"},
               {"/players/auth", R"({"sessionApiKey": "session-key", "sessionId": "session"})"}};
    Http::Mount(Addresses::Tournaments(), [this](const HttpRequest& request) {
      requests.push_back(request);
      const HttpAnswer fallback{.status = status, .body = body};
      const std::string* special = answers.Find(request.path);
      return special ? HttpAnswer{.status = 200, .body = *special} : fallback;
    });
  }
  static GameOnAPI& Api() { return *GameOnAPI::Instance(); }
  // Registers first, because signing in needs the player token from that answer. For a player who
  // is already registered, the first call merely fails and the second still signs in. The requests
  // are cleared so that tests see just their own.
  void SignInThere() {
    Api().RegisterPlayer({}, {});
    Play(0.1f);
    Api().AuthenticatePlayer({"Ann", {}}, {}, {});
    Play(0.1f);
    ASSERT_TRUE(Api().IsAuthenticatedPlayer());
    requests.clear();
  }
  // Returns the requests, such as "PUT /matches/m/score {"score":25}".
  std::string Sent() const {
    std::string all;
    for (const HttpRequest& request : requests) {
      all += (all.empty() ? "" : ", ") + request.method + " " +
             request.address.substr(Addresses::Tournaments().size());
      if (request.body) all += " " + *request.body;
    }
    return all;
  }
  // Appends, so two errors for one request would show up as a longer text.
  GameOnAPI::OnError Note() {
    return [this](const GameOnAPIError& error) { told += error.ToString(); };
  }

  OrderedMap<std::string, std::string> answers;  // by path
  int status = 200;                              // for all other paths
  std::string body = "{}", told;
  std::vector<HttpRequest> requests;
};

TEST_F(GameOnApiTest, EachCallSendsWhatTheServiceExpects) {
  // Order matters in these attributes, since the expected address lists them in the same order.
  const GameOnAPI::Attributes live{{"filterBy", "live"}, {"a", "b c&d"}};
  const std::pair<std::function<void(GameOnAPI&)>, std::string> cases[] = {
      {[&](auto& api) { api.GetTournaments({}, {}, live); }, "GET /tournaments?filterBy=live&a=b c&d"},
      {[](auto& api) { api.GetTournamentDetails("t", {}, {}); }, "GET /tournaments/t"},
      {[](auto& api) { api.EnterTournament("t", {}, {}); }, "POST /tournaments/t/enter"},
      {[](auto& api) { api.GetMatches({}, {}); }, "GET /matches"},
      {[](auto& api) { api.GetMatchDetails("m", {}, {}); }, "GET /matches/m"},
      {[](auto& api) { api.EnterMatch("m", {}, {}); }, "POST /matches/m/enter"},
      {[](auto& api) { api.SubmitScore("m", 25); }, R"(PUT /matches/m/score {"score":25})"},
      {[](auto& api) { api.AddAttempts("m", 2, {}, {}); }, R"(POST /matches/m/attempts {"addAttempts":2})"},
      {[](auto& api) { api.GetPrizeDetails("p", {}, {}); }, "GET /prizes/p"},
      {[](auto& api) { api.ClaimPrizes({}, {}, {}); }, R"(POST /prizes/claim {"awardedPrizeIds":null})"},
      {[](auto& api) { api.FulfillPrizes({{{"p"}}}, {}, {}); },
       R"(POST /prizes/fulfill {"awardedPrizeIds":["p"]})"},
      {[](auto& api) { api.SubmitScore("", 25); }, ""}};
  // First without a session: none of these calls may send anything. The same calls are repeated
  // after signing in, one at a time.
  for (const auto& [call, sent] : cases) call(Api());
  EXPECT_EQ(Sent(), "");  // nobody is signed in
  SignInThere();
  for (const auto& [call, sent] : cases) {
    requests.clear();
    call(Api());
    Play(0.1f);
    EXPECT_EQ(Sent(), sent);
  }
  // With this switch, the player's attributes are added to the request even if there are none: in
  // the body of a POST, and in the query of a GET.
  Api().usePlayerAttributes = true;
  requests.clear();
  Api().EnterMatch("m", {}, {});
  Api().GetTournaments({}, {}, {{"filterBy", "live"}});
  Play(0.1f);
  EXPECT_EQ(Sent(), R"(POST /matches/m/enter {"playerAttributes":{}}, )"
                    "GET /tournaments?filterBy=live&playerAttributes={}");
}

TEST_F(GameOnApiTest, EveryRequestCallsExactlyOneCallback) {
  // Success takes status 200 and a JSON object, in which "matches" may be missing. Code 0 marks an
  // answer with status 200 that couldn't be used. Any other status is passed on as the code,
  // including 204, which counts as an error here.
  const std::tuple<int, std::string, std::string> cases[] = {
      {200, R"({"matches": []})", "yes"},
      {200, "{}", "yes"},
      {200, "", "GameOnAPIError(0) [/matches] "},
      {200, "[1]", "GameOnAPIError(0) [/matches] [1]"},
      {200, R"({"matches": 7})", "GameOnAPIError(0) [/matches] The answer can't be read."},
      {200, R"({"matches": [)", "GameOnAPIError(0) [/matches] The answer can't be read."},
      {204, "", "GameOnAPIError(204) [/matches] "},
      {409, "ended", "GameOnAPIError(409) [/matches] ended"},
      {500, "oops", "GameOnAPIError(500) [/matches] oops"}};
  // Both mistakes in calling are reported during the call, so no time has to pass before the
  // checks. The second message is about the empty id although nobody is signed in either, so the
  // id is checked first.
  Api().GetMatches({}, Note());
  EXPECT_EQ(told, "GameOnAPIError(0) GetMatches() Must be logged in to call this method.");
  told.clear();
  Api().GetMatchDetails("", {}, Note());
  EXPECT_EQ(told, "GameOnAPIError(0) GetMatchDetails() The match id cannot be empty.");
  SignInThere();
  for (const auto& [code, text, outcome] : cases) {
    status = code, body = text;
    told.clear();
    Api().GetMatches([this](const auto&) { told += "yes"; }, Note());
    Play(0.1f);
    EXPECT_EQ(told, outcome);
  }
  // Replaces the service with one whose answer takes far longer than the test. The client has to
  // give up by itself within the 21 seconds played below, and still report an error.
  Http::Mount(Addresses::Tournaments(), [](const HttpRequest&) { return HttpAnswer{.delay = 1e9}; });
  told.clear();
  Api().GetMatches({}, Note());
  Play(21);
  EXPECT_THAT(told, testing::StartsWith("GameOnAPIError(0) [/matches] "));
}

// The service may have been restored from an older copy of its data.
TEST_F(GameOnApiTest, AnUnknownSessionIsReplaced) {
  SignInThere();
  // Applies to the matches but not to signing in, which keeps its own answer. So the 401 ends the
  // session while the player stays registered, and a new session can be opened right away.
  status = 401;
  Api().GetMatches({}, {});
  Play(0.1f);
  EXPECT_FALSE(Api().IsAuthenticatedPlayer());
  EXPECT_TRUE(Api().PlayerRegistred());
  SignInThere();
}

TEST_F(GameOnApiTest, ThePlayersOwnEntryIsRequestedOnce) {
  SignInThere();
  std::optional<GameOn::GetMatchLeaderboardResponse> board;
  // Loads a page and returns what was sent for it. A following page is requested by its own
  // address, without a match id.
  const auto load = [&](const std::string& first, const std::string& next = {}) {
    body = first;
    requests.clear();
    Api().GetLeaderboard(
        next.empty() ? "m" : "", [&](const auto& answer) { board = answer; }, {}, {{"limit", "25"}}, next);
    Play(0.1f);
    return Sent();
  };
  // The player's entry is marked in the list, so it is copied to currentPlayer without a second
  // request.
  EXPECT_EQ(load(R"({"leaderboard": [{"rank": 1}, {"rank": 2, "isCurrentPlayer": true}]})"),
            "GET /matches/m/leaderboard?limit=25");
  EXPECT_EQ(board->currentPlayer->rank, 2);
  // The entry isn't in the list, so the client asks once more for the player's neighbours. The
  // test gives the same answer again: the client then stops, leaves currentPlayer empty, and
  // doesn't add the second list to the first.
  EXPECT_EQ(load(R"({"leaderboard": [{"rank": 1}]})"),
            "GET /matches/m/leaderboard?limit=25, "
            "GET /matches/m/leaderboard?limit=25&currentPlayerNeighbors=1");
  EXPECT_EQ(board->leaderboard.size(), 1u);
  EXPECT_FALSE(board->currentPlayer);
  // This answer already names the player's rank, so no second request follows.
  EXPECT_EQ(load(R"({"currentPlayer": {"rank": 40}})", "/page/2"), "GET /page/2");
}

// --- which account a tournament player belongs to ---

TEST_F(GameOnApiTest, EachAccountOnTheDeviceIsASeparatePlayer) {
  Start();
  EXPECT_FALSE(Api().PlayerRegistred());
  SignInThere();
  EXPECT_EQ(Profile()->Progress.tournamentToken, "token-of-ann");
  Api().RegisterPlayer({}, Note());
  EXPECT_EQ(told, "GameOnAPIError(0) RegisterPlayer() The player has already registered!");
  EXPECT_TRUE(Api().IsAuthenticatedPlayer());

  // Switches to another account on the same device. Its profile has no token, so Ann's
  // registration and session must not count for it.
  const std::string ann = std::exchange(login.playFabId, "bob");
  Profile()->Progress.tournamentToken.clear();
  EXPECT_FALSE(Api().PlayerRegistred());
  EXPECT_FALSE(Api().IsAuthenticatedPlayer());
  login.playFabId = ann;
  // Ann's token is found again although the profile's copy is still empty, so the device keeps it
  // for her account.
  EXPECT_TRUE(Api().PlayerRegistred());
  EXPECT_EQ(Api().PlayerToken(), "token-of-ann");

  // A token in the profile takes precedence over the one kept on the device, and replaces it
  // there.
  Profile()->Progress.tournamentToken = "from her other phone";
  EXPECT_TRUE(Api().PlayerRegistred());
  EXPECT_EQ(Secrets::Get("GameOn::PlayerToken"), "from her other phone");
}

TEST_F(GameOnApiTest, SecretsAreOnlySentToTheService) {
  const LogLines log;
  Api().RegisterPlayer({}, {});
  Play(0.1f);
  Api().AuthenticatePlayer({"Ann", "push-token"}, {}, {});
  Play(0.1f);
  Api().GetMatches({}, {});
  Play(0.1f);
  ASSERT_EQ(requests.size(), 3u);
  EXPECT_EQ(requests[0].body, "{}");
  // The public key is sent for signing in. Requests after that carry the session's key and id
  // instead, as the last of the three shows.
  EXPECT_EQ(requests[1].Header("X-Api-Key"), Api().gamePubKey);
  EXPECT_EQ(requests[1].body,
            R"({"playerToken":"token-of-ann","playerName":"Ann","devicePushNotificationToken":"push-token",)"
            R"("deviceOSType":"android","appBuildType":"release"})");
  EXPECT_EQ(requests[2].Header("X-Api-Key") + requests[2].Header("Session-Id"), "session-keysession");

  // An array, JSON that is cut off, and a field of the wrong type. All three contain a secret,
  // which an error message would reveal if it quoted the answer.
  for (const char* broken :
       {R"(["token-of-ann"])", R"({"playerToken": "token-of-ann)", R"({"sessionId": ["session-key"]})"}) {
    answers.Set("/players/auth", broken);
    Api().AuthenticatePlayer({"Ann", {}}, {}, Note());
    Play(0.1f);
  }
  for (const char* secret : {"token-of-ann", "session-key", "push-token", Api().gamePubKey.c_str()}) {
    EXPECT_THAT(log.With(secret), testing::IsEmpty());
    EXPECT_THAT(told, testing::Not(testing::HasSubstr(secret)));
  }
  EXPECT_TRUE(Api().IsAuthenticatedPlayer());  // other errors don't end the session
}

TEST_F(GameOnApiTest, TheTokenCanBeSentEncrypted) {
  const Rsa::Keys service = Rsa::MakeKeys(4096);
  Api().advancedSecurity = true;
  Api().RegisterPlayer({}, Note());
  EXPECT_THAT(told, testing::HasSubstr("RegisterPlayer()"));  // the default key isn't suitable for encryption
  EXPECT_FALSE(Api().PlayerRegistred());

  // From here on, the client encrypts with a key whose private half the test holds, so the test
  // can read the payloads.
  Api().gamePubKey = service.publicKey;
  const auto secretOf = [&](const HttpRequest& request) {
    return Rsa::Decrypt(service.privateKey,
                        Json::parse(*request.body).at("encryptedPayload").get<std::string>());
  };
  Http::Mount(Addresses::Tournaments(), [&](const HttpRequest& request) {
    requests.push_back(request);
    if (request.path == "/players/auth") return HttpAnswer{.status = 200, .body = answers.Get(request.path)};
    // When registering, the client's encrypted payload is a public key of its own. The service
    // uses it to encrypt the token, so that just this client can read the answer. When signing in,
    // the payload is the token itself.
    const auto token = Rsa::Encrypt(secretOf(request).value(), "token-of-ann");
    return HttpAnswer{.status = 200, .body = JsonText(Json{{"encryptedPlayerToken", *token}})};
  });
  Api().RegisterPlayer({}, Note());
  Play(0.1f);
  EXPECT_EQ(Api().PlayerToken(), "token-of-ann");
  Api().AuthenticatePlayer({"Ann", {}}, {}, Note());
  Play(0.1f);
  EXPECT_EQ(secretOf(requests.back()), "token-of-ann");
  EXPECT_TRUE(Api().IsAuthenticatedPlayer());
}

// --- commands for developers ---

TEST_F(GameOnApiTest, CommandsRememberTheIdsOfEarlierAnswers) {
  GameOnConsole commands;
  SignInThere();
  const LogLines log;
  const auto run = [&](const std::string& line) {
    requests.clear();
    Console::Instance()->ExecCMDInputString(line);
    Play(0.1f);
    return Sent();
  };
  // No answer has contained a tournament yet, so there is no id to use and nothing is sent.
  EXPECT_EQ(run("gotm"), "");
  answers.Set("/tournaments",
              R"({"tournaments": [{"tournamentId": "t-7", "prizeBundles": [{"prizeIds": ["p-1"]}]}]})");
  // Attributes are read in pairs, so the last word, which has no value, is left out.
  EXPECT_EQ(run("gotmlist filterBy live odd"), "GET /tournaments?filterBy=live");
  EXPECT_EQ(run("gotm"), "GET /tournaments/t-7");
  EXPECT_EQ(run("gocp"), R"(POST /prizes/claim {"awardedPrizeIds":["p-1"]})");
  // The list contained a tournament and a prize but no match. The match id comes with the answer
  // to entering the tournament, after which the same command works.
  EXPECT_EQ(run("goss"), "");
  answers.Set("/tournaments/t-7/enter", R"({"matchId": "m-7"})");
  run("gotme");
  EXPECT_EQ(run("goss"), R"(PUT /matches/m-7/score {"score":25})");
  // Both pages name the player's rank, which avoids the additional request for it. The first page
  // also names a next one, so repeating the command goes there. That page has no successor, and
  // the third call starts from the beginning.
  answers.Set("/matches/m-7/leaderboard", R"({"currentPlayer": {"rank": 1}, "next": "/page/2"})");
  EXPECT_EQ(run("gogl"), "GET /matches/m-7/leaderboard");
  body = R"({"currentPlayer": {"rank": 1}})";
  EXPECT_EQ(run("gogl"), "GET /page/2");
  EXPECT_EQ(run("gogl"), "GET /matches/m-7/leaderboard");
  status = 500, body = "oops";
  run("gom");
  EXPECT_THAT(log.With("GameOnAPIError(500): [/matches/m-7] oops"), testing::SizeIs(1));
}

// The player closes the game and starts it again.
TEST_F(GameOnApiTest, AnUnansweredScoreIsReportedAtTheNextStart) {
  Start();
  SignInThere();
  // Closes the client and signs in with a new one. A score left over from before is sent again in
  // the process, and the other requests are removed from the list so that just the scores remain.
  const auto openAgain = [this] {
    DestroyNow(&Api().Owner());
    requests.clear();
    ASSERT_TRUE(Api().PlayerRegistred());
    Api().AuthenticatePlayer({"Ann", {}}, {}, {});
    Play(0.2f);
    std::erase_if(requests, [](const HttpRequest& request) { return request.method != "PUT"; });
  };
  std::set<std::string> reports;
  // These three answers settle a report, whether it was accepted or refused. The 500 used first
  // doesn't, and neither does the 0 further down, so the score stays stored after those.
  for (const int decision : {200, 404, 409}) {
    SCOPED_TRACE(decision);
    status = 500;
    Api().ReportScore("m", 25, {});
    Play(0.1f);
    const std::string report = requests.back().Header("Idempotency-Key");
    // insert() tells whether the key is new: each reported score needs a key of its own, even for
    // the same match and the same points.
    EXPECT_TRUE(reports.insert(report).second);

    // With another player's token in the profile, the score must stay where it is and not be sent
    // in that player's name.
    const std::string own = std::exchange(Profile()->Progress.tournamentToken, "another player's");
    openAgain();
    EXPECT_EQ(Sent(), "");
    Profile()->Progress.tournamentToken = own;
    for (const int answer : {0, decision}) {
      status = answer;
      openAgain();
      EXPECT_EQ(Sent(), R"(PUT /matches/m/score {"score":25})");
      // The repeated report carries the key of the first attempt, by which a service can recognise
      // a score it has already counted.
      EXPECT_EQ(requests.front().Header("Idempotency-Key"), report);
    }
    openAgain();
    EXPECT_EQ(Sent(), "") << "the service has already answered, so the score must not be sent again";
  }
}

}
