// The client of the tournament service: the player's account there, and requests for the player.
#pragma once

#include "engine/net/http_message.h"
#include "game/framework/core/singletons.h"
#include "services/tournaments/records.h"

struct GameOnAPIError {
  std::int64_t code = 0;  // the HTTP status; 0 without one
  std::string message;

  std::string ToString() const;
  bool IsFinal() const;  // the service has refused the request, so repeating it won't help
};

// Each request calls exactly one of its callbacks. Either may be empty. Without the necessary ID, or if the
// player isn't signed in, nothing is sent, and onError is called immediately with code 0.
class GameOnAPI : public DontDestroyMonoSingleton<GameOnAPI> {
 public:
  template <class Answer>
  using OnSuccess = std::function<void(const Answer&)>;
  using OnError = std::function<void(const GameOnAPIError&)>;
  using Attributes = OrderedMap<std::string, std::string>;  // query parameters, sent unescaped
  using MaybeLeaderboard = std::shared_ptr<const GameOn::GetMatchLeaderboardResponse>;  // may be null

  // The player's part in the current tournament. Both keep their values during a match.
  inline static std::string currentMatchId;        // the match that the player has entered
  inline static MaybeLeaderboard LeaderboardInfo;  // a failed request keeps the last one

  // Settings of this installation.
  std::string gamePubKey;  // used as the API key until the player has a session
  std::string host;
  bool advancedSecurity = false;     // encrypts the player's token; gamePubKey must then be an RSA key
  bool usePlayerAttributes = false;  // adds player attributes to some requests; always empty so far

  GameOnAPI();

  // The player's account.
  bool PlayerRegistred();  // searches for a token in the profile first, then on this device
  void RegisterPlayer(std::function<void(const std::string& token)> onSuccess, const OnError& onError);
  struct AuthenticatePlayerRequest {
    std::string playerName;
    std::optional<std::string> devicePushNotificationToken;
  };
  void AuthenticatePlayer(const AuthenticatePlayerRequest& request, std::function<void()> onSuccess,
                          const OnError& onError);
  bool IsAuthenticatedPlayer() const { return !sessionApiKey.empty() && !sessionId.empty(); }
  static std::string NickName();  // the player's name there, with their kill sign
  const std::string& PlayerToken() const { return playerToken; }
  const std::string& SessionId() const { return sessionId; }  // both are empty before the authentication
  const std::string& SessionApiKey() const { return sessionApiKey; }

  // Tournaments, and the matches through which a player takes part.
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
  // However often the same report ID is sent, the score counts once. Without an ID, it counts every time.
  void SubmitScore(const std::string& mid, std::int64_t score,
                   const OnSuccess<GameOn::SubmitScoreResponse>& onSuccess = {}, const OnError& onError = {},
                   const std::string& report = {});
  // Reports the score of a match until the service accepts or refuses it, even in later runs of the game.
  // `onAnswer` is only called in this run.
  void ReportScore(const std::string& mid, std::int64_t score, std::function<void(bool hasCounted)> onAnswer);
  void AddAttempts(const std::string& mid, int attempts,
                   const OnSuccess<GameOn::AddAttemptsResponse>& onSuccess, const OnError& onError);
  // If the page doesn't contain the player's own entry, this sends a second request for it. `next` is the
  // path of the next page from an earlier answer, and replaces `mid` and `attributes`.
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

 private:
  using Read = std::function<bool(const std::string& body)>;  // false if the body can't be read
  Routine Send(HttpRequest request, Read read, OnError onError);
  template <class Answer>
  void Ask(HttpRequest request, const OnSuccess<Answer>& onSuccess, const OnError& onError);
  // If false, onError has been called.
  bool MayAsk(const std::string& operation, const OnError& onError) const;
  bool MayAsk(const std::string& operation, const std::string& kind, const std::string& id,
              const OnError& onError) const;
  std::string Query(Attributes attributes) const;
  std::optional<std::string> EnterBody() const;
  void FindCurrentPlayer(const std::string& mid, Attributes attributes,
                         const GameOn::GetMatchLeaderboardResponse& board,
                         const OnSuccess<GameOn::GetMatchLeaderboardResponse>& onSuccess,
                         const OnError& onError);
  void TellScores();  // reports owedScores, one at a time
  void EndScore(const std::string& report, bool hasCounted);
  void KeepScores() const;
  void FindKeptScores();
  void EndSession();
  void KeepToken(const std::string& token);
  void TakeRegistration(const std::string& token);

  // Credentials: never log them.
  std::string playerToken, sessionApiKey, sessionId;

  struct OwedScore {
    std::string player;  // the player's token, because others may use this device, too
    std::string mid, report;
    std::int64_t score = 0;
    std::function<void(bool hasCounted)> onAnswer;
    FIELDS(OwedScore, player, mid, report, score)
  };
  std::vector<OwedScore> owedScores;  // scores that the service hasn't answered yet
  bool tellsScore = false;            // waiting for an answer
};

template <class Answer>
void GameOnAPI::Ask(HttpRequest request, const OnSuccess<Answer>& onSuccess, const OnError& onError) {
  Read read = [onSuccess](const std::string& body) {
    const auto parsed = ParseJson(body, {});  // without a warning, because that would contain the credentials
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
