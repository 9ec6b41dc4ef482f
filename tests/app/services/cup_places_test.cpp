// A single account that invents many players in the tournament service.
#include "app/service_host.h"
#include "engine/storage/files.h"
#include "services/tournaments/game_key.h"
#include "tests/support/world_test.h"

namespace {

// Calls the service host directly, without a network. AskBackend reaches the accounts and Ask
// reaches the tournaments; GoOver connects the two by storing a tournament player's token in an
// account's data.
class CupPlacesTest : public WorldTest {
 protected:
  struct TournamentPlayer {
    std::string token, sessionId, sessionKey;
  };
  Json AskBackend(const std::string& ticket, const char* operation, const Json& arguments) {
    const Json request{{"operation", operation}, {"arguments", arguments}};
    const HttpRequest sent{.method = "POST", .headers = {{"X-Ticket", ticket}}, .body = JsonText(request)};
    // If the answer has no result, at() throws and the test fails here instead of continuing with
    // an empty value.
    return Json::parse(host.AnswerBackend(sent).body).at("result");
  }
  std::string SignIn(const std::string& name) {
    const Json identity{{"kind", IdentityKind::Custom}, {"value", name}};
    return AskBackend("", "Login", {{"identity", identity}, {"create", true}}).at("sessionTicket");
  }
  // Links a tournament player to an account, as the game does when entering a tournament.
  void GoOver(const std::string& ticket, const TournamentPlayer& player) {
    // The backend stores texts, so each value is turned into JSON text first and then becomes a
    // string within the request.
    const Json texts{{"Progress", JsonText(Json{{"tournamentToken", player.token}})},
                     {"Tournament", JsonText(Json{{"currentTournament", "t"}})}};
    AskBackend(ticket, "WriteUserData", {{"texts", texts}, {"keysToRemove", Json::array()}});
  }

  HttpAnswer Ask(const TournamentPlayer& player, const char* method, const std::string& path,
                 const Json& body = Json::object()) {
    // A player without a session uses the game's own key. Registering and signing in need this,
    // because the session key only comes with the answer to the latter.
    const std::string key = player.sessionKey.empty() ? TournamentGameKey() : player.sessionKey;
    return host.AnswerTournaments({.method = method,
                                   .headers = {{"X-Api-Key", key}, {"Session-Id", player.sessionId}},
                                   .body = JsonText(body),
                                   .path = path});
  }
  // Registering gives a token, and signing in with that token gives the session id and key that
  // later requests send.
  TournamentPlayer Invent(const std::string& name) {
    TournamentPlayer player;
    player.token = Json::parse(Ask({}, "POST", "/players/register").body).at("playerToken");
    const Json who{{"playerToken", player.token}, {"playerName", name}};
    const Json session = Json::parse(Ask({}, "POST", "/players/auth", who).body);
    player.sessionId = session.at("sessionId"), player.sessionKey = session.at("sessionApiKey");
    return player;
  }
  void Enter(const TournamentPlayer& player) {
    const Json offered = Json::parse(Ask(player, "GET", "/tournaments").body).at("tournaments").at(0);
    const std::string cup = offered.at("tournamentId");
    const Json entry = Json::parse(Ask(player, "POST", "/tournaments/" + cup + "/enter").body);
    // Each entry replaces the path, so scores and leaderboards are requested from the match that
    // was entered last.
    match = "/matches/" + entry.at("matchId").get<std::string>();
  }

  ServiceHost host{Files::PlayerFolder() / "services", LoadEconomy(), {}};
  std::string match;
};

TEST_F(CupPlacesTest, AnAccountHasOnlyOnePlace) {
  const TournamentPlayer ann = Invent("Ann");
  Enter(ann);
  clock.Advance(60);
  Ask(ann, "PUT", match + "/score", {{"score", 50}});
  // The tournament player doesn't belong to an account yet.
  EXPECT_EQ(Ask(ann, "GET", match + "/leaderboard").status, 204);
  GoOver(SignIn("ann"), ann);

  const std::string eve = SignIn("eve");
  std::vector<TournamentPlayer> invented;
  for (int i = 0; i < 30; ++i) {
    invented.push_back(Invent("Eve"));
    GoOver(eve, invented.back());
    Enter(invented.back());
    clock.Advance(60);
    // In round i, everyone invented so far sends 100 + i. In the last round all thirty therefore
    // send 129, and only the link to Eve's account can keep them from filling the board.
    for (const auto& player : invented) Ask(player, "PUT", match + "/score", {{"score", 100 + i}});
  }
  const Json board = Json::parse(Ask(ann, "GET", match + "/leaderboard").body);
  // One place for Ann and one for Eve's account, although 31 tournament players have entered.
  // Ann's 50 points put her second behind 129.
  EXPECT_EQ(board.at("leaderboard").size(), 2u);
  EXPECT_EQ(board.at("currentPlayer").at("rank"), 2);
  EXPECT_EQ(board.at("leaderboard").at(0).at("score"), 129);  // only the last made-up player counts
}

}
