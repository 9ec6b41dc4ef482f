// Plays tournaments with the real service, one after another: enters each one, scores in it, and collects the
// prizes when it has ended.
#pragma once

#include "engine/base/clock.h"
#include "game/account/own.h"
#include "game/account/tournament/game_on_api.h"

// Takes a player through a tournament with calls that block: a request goes out with callbacks,
// and the wait function passed in has to keep things running until one of them has answered. The
// first score signs the player in and enters the first tournament on offer. Its match and end time
// are kept, and prizes can be collected once that time has passed. Collecting clears the match, so
// the next score enters again. Refusals by the tournament service and a refused claim surface as
// exceptions.
class CupPlayer {
 public:
  using Wait = std::function<void(const std::function<bool()>& until)>;
  explicit CupPlayer(Wait wait) : wait_(std::move(wait)) {}

  void Submit(int score) {
    if (match_.empty()) Enter();
    // Without a tournament on offer, the score is dropped, and the next call tries to enter again.
    if (match_.empty()) return;
    Ask<GameOn::SubmitScoreResponse>(
        [&](auto then, auto otherwise) { Cups().SubmitScore(match_, score, then, otherwise); });
  }

  // Returns the number of prizes; 0 while the tournament is running.
  int TakePrizes() {
    if (match_.empty() || Clock::Shared().Utc().UnixSeconds() < end_) return 0;
    SignIn();
    const auto details = Ask<GameOn::GetMatchDetailsResponse>([&](auto then, auto otherwise) {
      // Forgets the match before the answer is in, so a failure here isn't followed by another
      // attempt for the same match.
      Cups().GetMatchDetails(std::exchange(match_, {}), then, otherwise);
    });
    std::vector<std::string> ids;
    for (const auto& prize : details.awardedPrizes) ids.push_back(prize.awardedPrizeId);
    if (ids.empty()) return 0;
    std::optional<bool> isClaimed;
    Own::Store().ClaimPrizes(ids, [&] { isClaimed = true; }, [&](const BackendError&) { isClaimed = false; });
    wait_([&] { return isClaimed.has_value(); });
    if (!*isClaimed) throw std::runtime_error("The prizes of a cup were refused");
    return static_cast<int>(ids.size());
  }

 private:
  static GameOnAPI& Cups() { return *GameOnAPI::Instance(); }

  template <class Answer, class Send>
  Answer Ask(Send send) {
    std::optional<Answer> answer;
    std::string refusal;
    send([&](const Answer& given) { answer = given; },
         [&](const GameOnAPIError& error) { refusal = "The cups' service: " + error.ToString(); });
    // The callbacks write to locals of this method, so it must not return before one of them has
    // come. The prefix keeps a refusal from being empty, so an error without text ends the wait
    // too.
    wait_([&] { return answer || !refusal.empty(); });
    if (!answer) throw std::runtime_error(refusal);
    return *answer;
  }

  void SignIn() {
    if (!Cups().PlayerRegistred())
      Ask<std::string>([](auto then, auto otherwise) { Cups().RegisterPlayer(then, otherwise); });
    Ask<bool>([](auto then, auto otherwise) {
      Cups().AuthenticatePlayer({GameOnAPI::NickName(), {}}, [then] { then(true); }, otherwise);
    });
  }

  // Enters the running tournament. The backend then tells the tournament service which account the player
  // belongs to.
  void Enter() {
    SignIn();
    const auto offered = Ask<GameOn::GetDeveloperTournamentListResponse>(
        [&](auto then, auto otherwise) { Cups().GetTournaments(then, otherwise); });
    if (offered.tournaments.empty()) return;
    const GameOn::Tournament& cup = offered.tournaments.front();
    GoOver(cup.tournamentId);
    match_ = Ask<GameOn::EnterResponse>([&](auto then, auto otherwise) {
               Cups().EnterTournament(cup.tournamentId, then, otherwise);
             }).matchId;
    // From milliseconds to seconds, to compare with UnixSeconds(): 1,500,000 becomes 1,500.
    end_ = static_cast<double>(cup.dateEnd) / 1000;
    GoOver({});
  }
  void GoOver(const std::string& cup) {
    auto& backend = *PlayFabManager::Instance();
    const auto profile = Own::Profile();
    profile->Tournament.currentTournament = cup;
    backend.SetUserData("Progress", JsonText(profile->Progress), false);
    backend.SetUserData("Tournament", JsonText(profile->Tournament), false);
    bool isDone = false;
    backend.SendUserData([&] { isDone = true; });
    wait_([&] { return isDone; });
  }

  Wait wait_;
  std::string match_;
  double end_ = 0;  // of the tournament, in Unix seconds
};
