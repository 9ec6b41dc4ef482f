// Scores that the tournament service hasn't answered yet.
#include "engine/base/random.h"
#include "engine/storage/secrets.h"
#include "game/account/tournament/game_on_api.h"

namespace {

constexpr const char* kOwedScores = "GameOn::OwedScores";  // kept secret, because it contains players' tokens
constexpr float kBeforeNextTry = 5;                        // seconds

}

void GameOnAPI::ReportScore(const std::string& mid, std::int64_t score,
                            std::function<void(bool hasCounted)> onAnswer) {
  // The report ID is made once and stored with the score, so every later try repeats it and the
  // score can't count twice.
  owedScores.push_back({playerToken, mid, Random::Shared().Guid(), score, std::move(onAnswer)});
  // Stored before sending, so that the score isn't lost if the game ends before the answer.
  KeepScores();
  TellScores();
}

// Does nothing without a session, because each new session calls it again.
void GameOnAPI::TellScores() {
  // Takes the oldest score of this player. Those of other players stay in the list until their
  // token is in use again.
  const auto next = std::ranges::find(owedScores, playerToken, &OwedScore::player);
  if (tellsScore || next == owedScores.end() || !IsAuthenticatedPlayer()) return;
  tellsScore = true;
  // Both lambdas hold the report ID instead of `next`, because the list can change before the
  // answer and make the iterator invalid.
  const auto counted = [this, report = next->report](const auto&) { EndScore(report, true); };
  const auto failed = [this, report = next->report](const GameOnAPIError& error) {
    if (error.IsFinal()) return EndScore(report, false);
    // The score stays in the list and is sent again after 5 seconds.
    tellsScore = false;
    StartTimer("TellScores", kBeforeNextTry, 0, &GameOnAPI::TellScores);
  };
  SubmitScore(next->mid, next->score, counted, failed, next->report);
}

void GameOnAPI::EndScore(const std::string& report, bool hasCounted) {
  const auto ended = std::ranges::find(owedScores, report, &OwedScore::report);
  // Moved out first, because erasing the entry destroys its callback.
  const auto onAnswer = std::move(ended->onAnswer);
  owedScores.erase(ended);
  KeepScores();
  tellsScore = false;
  TellScores();
  // Called last, when the list and the flag are up to date, so the callback may report another
  // score.
  if (onAnswer) onAnswer(hasCounted);
}

void GameOnAPI::KeepScores() const {
  // `onAnswer` isn't among the stored fields, so scores from an earlier run have no callback.
  Secrets::Set(kOwedScores, JsonText(owedScores));
}

void GameOnAPI::FindKeptScores() {
  const std::string kept = Secrets::Get(kOwedScores);
  // If the text can't be read, the list stays as it is.
  if (!kept.empty()) owedScores = ReadJson<std::vector<OwedScore>>(kept, kOwedScores).value_or(owedScores);
}
