// Requests to the tournament service for a player who is signed in there.
#include "game/account/tournament/game_on_api.h"

namespace {

// These fill the {1} in the error message of the second MayAsk, as in "The match id cannot be
// empty."
constexpr const char *kTournament = "tournament", *kMatch = "match", *kPrize = "prize";

// An entry without the flag counts as somebody else's.
bool IsCurrentPlayer(const GameOn::LeaderboardItem& item) {
  return item.isCurrentPlayer.value_or(false);
}

// With `mid` "m1" and the attribute limit=10, this gives "/matches/m1/leaderboard?limit=10". The
// attributes don't pass through Query(), so `usePlayerAttributes` has no effect on leaderboards.
std::string BoardOf(const std::string& mid, const GameOnAPI::Attributes& attributes) {
  return "/matches/" + mid + "/leaderboard" + GameOnAPI::GetAttributeListString(attributes);
}

// Looks in the answer's own field first, then on the page, then among the neighbours. The result
// is a copy, and empty if none of the three has the player.
std::optional<GameOn::LeaderboardItem> CurrentPlayerOf(const GameOn::GetMatchLeaderboardResponse& board) {
  if (board.currentPlayer) return board.currentPlayer;
  for (const auto* list : {&board.leaderboard, &board.neighbors}) {
    const auto own = std::find_if(list->begin(), list->end(), IsCurrentPlayer);
    if (own != list->end()) return *own;
  }
  return {};
}

}

// --- shared by all requests ---

bool GameOnAPI::MayAsk(const std::string& operation, const OnError& onError) const {
  // onError runs before this returns, so a caller that gets false has to stop without reporting
  // anything itself.
  if (IsAuthenticatedPlayer()) return true;
  if (onError) onError({0, operation + "() Must be logged in to call this method."});
  return false;
}

// The ID is checked before the session, so an empty ID is reported as such even if the player
// isn't signed in. Either way onError is called only once.
bool GameOnAPI::MayAsk(const std::string& operation, const std::string& kind, const std::string& id,
                       const OnError& onError) const {
  if (!id.empty()) return MayAsk(operation, onError);
  if (onError) onError({0, Format("{0}() The {1} id cannot be empty.", operation, kind)});
  return false;
}

// No attributes give "", so the result can be appended to a path in any case. Keys and values must
// already be fit for a URL.
std::string GameOnAPI::GetAttributeListString(const Attributes& attributes) {
  std::string query;
  // `query` is empty only before the first pair, which therefore gets the "?", and each later one
  // an "&".
  for (const auto& [key, value] : attributes) query += (query.empty() ? "?" : "&") + key + "=" + value;
  return query;
}

// Takes its own copy of the attributes, because Set() would otherwise change the caller's.
std::string GameOnAPI::Query(Attributes attributes) const {
  if (usePlayerAttributes) attributes.Set("playerAttributes", "{}");
  return GetAttributeListString(attributes);
}

// An empty result means a request without a body, which isn't the same as a body with an empty
// object.
std::optional<std::string> GameOnAPI::EnterBody() const {
  if (!usePlayerAttributes) return {};
  return JsonText(Json{{"playerAttributes", Json::object()}});
}

// --- tournaments ---

void GameOnAPI::GetTournaments(const OnSuccess<GameOn::GetDeveloperTournamentListResponse>& onSuccess,
                               const OnError& onError, const Attributes& attributes) {
  // Nothing is left to do if MayAsk returns false, because it has already called onError. Ask
  // finds the type of the answer from the type of onSuccess.
  if (MayAsk("GetTournaments", onError))
    Ask({.address = "/tournaments" + Query(attributes)}, onSuccess, onError);
}

// The ID becomes part of the path. An empty one would lead to "/tournaments/", which names no
// tournament, hence the check.
void GameOnAPI::GetTournamentDetails(
    const std::string& tid, const OnSuccess<GameOn::GetDeveloperTournamentDetailsResponse>& onSuccess,
    const OnError& onError, const Attributes& attributes) {
  if (MayAsk("GetTournamentDetails", kTournament, tid, onError))
    Ask({.address = "/tournaments/" + tid + Query(attributes)}, onSuccess, onError);
}

// This doesn't touch `currentMatchId`, nor does EnterMatch. The match is only known from the
// answer that onSuccess gets.
void GameOnAPI::EnterTournament(const std::string& tid, const OnSuccess<GameOn::EnterResponse>& onSuccess,
                                const OnError& onError) {
  if (MayAsk("EnterTournament", kTournament, tid, onError))
    Ask({.method = "POST", .address = "/tournaments/" + tid + "/enter", .body = EnterBody()}, onSuccess,
        onError);
}

// --- matches ---

void GameOnAPI::GetMatches(const OnSuccess<GameOn::GetMatchListResponse>& onSuccess, const OnError& onError,
                           const Attributes& attributes) {
  if (MayAsk("GetMatches", onError)) Ask({.address = "/matches" + Query(attributes)}, onSuccess, onError);
}

void GameOnAPI::GetMatchDetails(const std::string& mid,
                                const OnSuccess<GameOn::GetMatchDetailsResponse>& onSuccess,
                                const OnError& onError, const Attributes& attributes) {
  if (MayAsk("GetMatchDetails", kMatch, mid, onError))
    Ask({.address = "/matches/" + mid + Query(attributes)}, onSuccess, onError);
}

void GameOnAPI::EnterMatch(const std::string& mid, const OnSuccess<GameOn::EnterResponse>& onSuccess,
                           const OnError& onError) {
  if (MayAsk("EnterMatch", kMatch, mid, onError))
    Ask({.method = "POST", .address = "/matches/" + mid + "/enter", .body = EnterBody()}, onSuccess, onError);
}

// The body contains only the score, such as 1200 under "score". The report ID travels in a header.
// ReportScore relies on this: it passes the same ID in every try.
void GameOnAPI::SubmitScore(const std::string& mid, std::int64_t score,
                            const OnSuccess<GameOn::SubmitScoreResponse>& onSuccess, const OnError& onError,
                            const std::string& report) {
  if (!MayAsk("SubmitScore", kMatch, mid, onError)) return;
  HttpRequest request{.method = "PUT", .address = "/matches/" + mid + "/score"};
  request.body = JsonText(Json{{"score", score}});
  // Without an ID the header is left out altogether, rather than sent empty.
  if (!report.empty()) request.headers.Set(GameOn::kReportHeader, report);
  Ask(std::move(request), onSuccess, onError);
}

// `attempts` is sent as it is. Its range isn't checked here.
void GameOnAPI::AddAttempts(const std::string& mid, int attempts,
                            const OnSuccess<GameOn::AddAttemptsResponse>& onSuccess, const OnError& onError) {
  if (!MayAsk("AddAttempts", kMatch, mid, onError)) return;
  const std::string body = JsonText(Json{{"addAttempts", attempts}});
  Ask({.method = "POST", .address = "/matches/" + mid + "/attempts", .body = body}, onSuccess, onError);
}

void GameOnAPI::GetLeaderboard(const std::string& mid,
                               const OnSuccess<GameOn::GetMatchLeaderboardResponse>& onSuccess,
                               const OnError& onError, const Attributes& attributes,
                               const std::string& next) {
  if (!MayAsk("GetLeaderboard", kMatch, next.empty() ? mid : next, onError)) return;
  // The answer arrives after GetLeaderboard has returned, so the lambda holds copies of the
  // parameters. It takes the board by value because it fills in a field.
  const auto loaded = [=, this](GameOn::GetMatchLeaderboardResponse board) {
    // Afterwards the field is set even if the player was only found in one of the lists, so
    // onSuccess needs to look in just one place.
    board.currentPlayer = CurrentPlayerOf(board);
    // The second request takes over both callbacks. Going on here would call onSuccess twice.
    if (!board.currentPlayer) return FindCurrentPlayer(mid, attributes, board, onSuccess, onError);
    if (onSuccess) onSuccess(board);
  };
  const std::string path = next.empty() ? BoardOf(mid, attributes) : next;
  // The type must be named, because it can't be deduced from a lambda.
  Ask<GameOn::GetMatchLeaderboardResponse>({.address = path}, loaded, onError);
}

// Joins two answers: the page comes from `board`, the player and the neighbours from a second
// request. If the page shows places 1 to 10 and the player is 57th, onSuccess gets those ten
// entries and the ones around place 57. If the second request fails, onError is called and the
// first page isn't delivered.
void GameOnAPI::FindCurrentPlayer(const std::string& mid, Attributes attributes,
                                  const GameOn::GetMatchLeaderboardResponse& board,
                                  const OnSuccess<GameOn::GetMatchLeaderboardResponse>& onSuccess,
                                  const OnError& onError) {
  // A number of neighbours chosen by the caller is kept. "1" is only the default.
  if (!attributes.Contains("currentPlayerNeighbors")) attributes.Set("currentPlayerNeighbors", "1");
  // `board` is copied, because the caller's object is gone by the time the answer arrives.
  const auto loaded = [board, onSuccess](const GameOn::GetMatchLeaderboardResponse& around) {
    GameOn::GetMatchLeaderboardResponse whole = board;
    whole.neighbors = around.neighbors;
    // This can still be empty, and no third request follows, so onSuccess must be able to handle a
    // board without the player.
    whole.currentPlayer = around.currentPlayer;
    if (onSuccess) onSuccess(whole);
  };
  Ask<GameOn::GetMatchLeaderboardResponse>({.address = BoardOf(mid, attributes)}, loaded, onError);
}

// --- prizes ---

void GameOnAPI::GetPrizeDetails(const std::string& pid,
                                const OnSuccess<GameOn::GetPrizeDetailsResponse>& onSuccess,
                                const OnError& onError) {
  if (MayAsk("GetPrizeDetails", kPrize, pid, onError)) Ask({.address = "/prizes/" + pid}, onSuccess, onError);
}

// Only the session is checked. The contents of `request`, even an empty list, go to the service
// unchanged.
void GameOnAPI::ClaimPrizes(const GameOn::ClaimPrizeListRequest& request,
                            const OnSuccess<GameOn::ClaimPrizeListResponse>& onSuccess,
                            const OnError& onError) {
  if (MayAsk("ClaimPrizes", onError))
    Ask({.method = "POST", .address = "/prizes/claim", .body = JsonText(request)}, onSuccess, onError);
}

// Sends and receives the same types as ClaimPrizes. Only the path tells the service which of the
// two is meant.
void GameOnAPI::FulfillPrizes(const GameOn::ClaimPrizeListRequest& request,
                              const OnSuccess<GameOn::ClaimPrizeListResponse>& onSuccess,
                              const OnError& onError) {
  if (MayAsk("FulfillPrizes", onError))
    Ask({.method = "POST", .address = "/prizes/fulfill", .body = JsonText(request)}, onSuccess, onError);
}
