// The game's client of the tournament service: the player's account there, and what is asked for him.
#pragma once

#include "engine/net/http_message.h"
#include "game/framework/core/singletons.h"
#include "services/tournaments/records.h"

struct GameOnConsole;

struct GameOnAPIError {
  std::int64_t code = 0;  // the HTTP status, or 0 when there was none
  std::string message;

  std::string ToString() const;
};

// Each call answers through exactly one of its callbacks, either of which may be absent. What can't be asked
// (an id is missing, nobody is signed in) is refused at once with code 0, and nothing is sent.
class GameOnAPI : public DontDestroyMonoSingleton<GameOnAPI> {
 public:
  template <class Answer>
  using OnSuccess = std::function<void(const Answer&)>;
  using OnError = std::function<void(const GameOnAPIError&)>;
  using Attributes = OrderedMap<std::string, std::string>;  // of a query, sent as they are

  // The deployment's settings.
  std::string gamePubKey;  // stands for the player's session until he has one
  std::string host;
  bool advancedSecurity = false;  // his token travels encrypted, for which the game's key must be an RSA key
  bool usePlayerAttributes = false;  // calls that take them send attributes of the player: none so far

  GameOnAPI();
  ~GameOnAPI() override;

  // The player's account.
  bool PlayerRegistred();  // looks for his token in the profile first, then on this device
  void RegisterPlayer(std::function<void(const std::string& token)> onSuccess, const OnError& onError);
  struct AuthenticatePlayerRequest {
    std::string playerName;
    std::optional<std::string> devicePushNotificationToken;
  };
  void AuthenticatePlayer(const AuthenticatePlayerRequest& request, std::function<void()> onSuccess,
                          const OnError& onError);
  bool IsAuthenticatedPlayer() const { return !sessionApiKey.empty() && !sessionId.empty(); }
  const std::string& PlayerToken() const { return playerToken; }
  const std::string& SessionId() const { return sessionId; }  // both are empty before the authentication
  const std::string& SessionApiKey() const { return sessionApiKey; }

  // Tournaments, and the matches by which a player takes part.
  void GetTournaments(const OnSuccess<GameOn::GetDeveloperTournamentListResponse>& onSuccess,
                      const OnError& onError, const Attributes& attributes = {});
  void GetTournamentDetails(const std::string& tid,
                            const OnSuccess<GameOn::GetDeveloperTournamentDetailsResponse>& onSuccess,
                            const OnError& onError, const Attributes& attributes = {});
  void EnterTournament(const std::string& tid, const OnSuccess<GameOn::EnterResponse>& onSuccess,
                       const OnError& onError);
  void GetMatches(const OnSuccess<GameOn::GetMatchListResponse>& onSuccess, const OnError& onError,
                  const Attributes& attributes = {});
  void GetMatchDetails(const std::string& mid, const OnSuccess<GameOn::GetMatchDetailsResponse>& onSuccess,
                       const OnError& onError, const Attributes& attributes = {});
  void EnterMatch(const std::string& mid, const OnSuccess<GameOn::EnterResponse>& onSuccess,
                  const OnError& onError);
  // However often the same report is sent, it counts once. An empty one is like no other.
  void SubmitScore(const std::string& mid, std::int64_t score,
                   const OnSuccess<GameOn::SubmitScoreResponse>& onSuccess = {}, const OnError& onError = {},
                   const std::string& report = {});
  // What a match has brought isn't lost: it is told until the service has it or doesn't want it, in this run
  // of the game or a later one. `onCounted` runs in this one alone.
  void ReportScore(const std::string& mid, std::int64_t score, std::function<void()> onCounted);
  void AddAttempts(const std::string& mid, int attempts,
                   const OnSuccess<GameOn::AddAttemptsResponse>& onSuccess, const OnError& onError);
  // The player's own entry is looked for with a second request when the board's page lacks it. `next` is an
  // earlier answer's path of the following page, and takes the place of match and attributes.
  void GetLeaderboard(const std::string& mid, const OnSuccess<GameOn::GetMatchLeaderboardResponse>& onSuccess,
                      const OnError& onError, const Attributes& attributes = {},
                      const std::string& next = {});

  void GetPrizeDetails(const std::string& pid, const OnSuccess<GameOn::GetPrizeDetailsResponse>& onSuccess,
                       const OnError& onError);
  void ClaimPrizes(const GameOn::ClaimPrizeListRequest& request,
                   const OnSuccess<GameOn::ClaimPrizeListResponse>& onSuccess, const OnError& onError);
  void FulfillPrizes(const GameOn::ClaimPrizeListRequest& request,
                     const OnSuccess<GameOn::ClaimPrizeListResponse>& onSuccess, const OnError& onError);

  static std::string GetAttributeListString(const Attributes& attributes);  // "?a=b&c=d", unescaped
  void RegisterCommands();  // the developers' commands in the console

 private:
  using Read = std::function<bool(const std::string& body)>;  // false: it makes no sense
  Routine Send(HttpRequest request, Read read, OnError onError);
  template <class Answer>
  void Ask(HttpRequest request, const OnSuccess<Answer>& onSuccess, const OnError& onError);
  // False: the caller has been refused.
  bool MayAsk(const std::string& operation, const OnError& onError) const;
  bool MayAsk(const std::string& operation, const std::string& kind, const std::string& id,
              const OnError& onError) const;
  std::string Query(Attributes attributes) const;
  std::optional<std::string> EnterBody() const;
  void FindCurrentPlayer(const std::string& mid, Attributes attributes,
                         const GameOn::GetMatchLeaderboardResponse& board,
                         const OnSuccess<GameOn::GetMatchLeaderboardResponse>& onSuccess,
                         const OnError& onError);
  void TellScores();  // one after another
  void EndScore(const std::string& report, bool hasCounted);
  void KeepScores() const;
  void FindKeptScores();
  void EndSession();
  void KeepToken(const std::string& token);
  void TakeRegistration(const std::string& token);

  // Credentials: never logged.
  std::string playerToken, sessionApiKey, sessionId;

  struct OwedScore {
    std::string player;  // his token: on this device others may play, too
    std::string mid, report;
    std::int64_t score = 0;
    std::function<void()> onCounted;
    FIELDS(OwedScore, player, mid, report, score)
  };
  std::vector<OwedScore> owedScores;  // to the service
  bool tellsScore = false;            // the answer is still to come
  std::unique_ptr<GameOnConsole> console;
};

template <class Answer>
void GameOnAPI::Ask(HttpRequest request, const OnSuccess<Answer>& onSuccess, const OnError& onError) {
  Read read = [onSuccess](const std::string& body) {
    const auto parsed = ParseJson(body, {});  // without a warning, which would quote the credentials
    Answer answer;
    try {
      if (!parsed) return false;
      parsed->get_to(answer);
    } catch (const Json::exception&) {
      return false;
    }
    if (onSuccess) onSuccess(answer);
    return true;
  };
  StartRoutine(Send(std::move(request), std::move(read), onError));
}
