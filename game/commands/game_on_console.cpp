/*
 * Adds console commands for trying out Amazon GameOn by hand. The constructor registers one
 * function for each entry of a table; it checks that the needed id is known, reads the arguments
 * as pairs and starts the request. The results come through callbacks, which write to the log and
 * keep the latest ids in the GameOnConsole. The commands therefore build on each other: gotmlist
 * finds a tournament, gotme enters it and keeps the match, and goss submits a score for that
 * match. The GameOnConsole must outlive its commands and open requests, as both refer to it.
 */
#include "game/commands/game_on_console.h"

#include "game/account/tournament/game_on_api.h"
#include "game/framework/console/console.h"
#include "game/framework/platform/orvanta_sdk_binding.h"
#include "services/rooms/client.h"

namespace {

// Fixed values, because goss and goaa take no number from the line.
constexpr int kTestScore = 25, kTestAttempts = 2;

using Pairs = GameOnAPI::Attributes;

// Reads the words after the command as pairs, as in "gomlist filterBy live".
Pairs PairsOf(const std::vector<std::string>& words) {
  Pairs pairs;
  // Starts at 1 to skip the command's name. A last word without a partner is dropped: "gomlist
  // filterBy live limit" gives only the pair filterBy and live.
  for (std::size_t i = 1; i + 1 < words.size(); i += 2) pairs.Set(words[i], words[i + 1]);
  return pairs;
}

// The shared answer to a failed request. It only logs, so the ids from earlier requests remain
// usable.
void Warn(const GameOnAPIError& error) {
  Log::Warning(Format("GameOnAPIError({0}): {1}", error.code, error.message));
}

// Makes a callback for requests whose answer only needs a line in the log. It accepts any type of
// answer and holds its own copy of the name, because it is called after Tell has returned.
auto Tell(std::string operation) {
  return [operation = std::move(operation)](const auto&) {
    Log::Write(operation + "() is successfully completed.");
  };
}

// Keeps the last prize of the last bundle. If that bundle is empty, the prize known before stays,
// even if earlier bundles contain some.
void KeepPrize(GameOnConsole& known, const GameOn::Tournament& tournament) {
  const auto& bundles = tournament.prizeBundles;
  if (!bundles.empty() && !bundles.back().prizeIds.empty())
    known.lastPrizeId = bundles.back().prizeIds.back();
}

void AuthenticatePlayer() {
  auto& sdk = OrvantaSdkBinding::Instance();
  GameOnAPI::AuthenticatePlayerRequest request;
  request.playerName = Rooms::LocalPlayer()->nickname;
  if (const std::string token = sdk.OVPushServiceToken(); !token.empty()) {
    request.devicePushNotificationToken = token;
  } else {
    // The request goes out without a token this time. Asking for one now means that a later goauth
    // can include it.
    sdk.OVPushServiceUpdateToken();
  }
  const auto tell = [] { Log::Write("AuthenticatePlayer() player is authenticated!"); };
  GameOnAPI::Instance()->AuthenticatePlayer(request, tell, Warn);
}

void GetTournaments(GameOnConsole& known, const Pairs& pairs) {
  const auto keep = [&known](const GameOn::GetDeveloperTournamentListResponse& answer) {
    Log::Write(Format("GetTournaments() tournaments {0}", answer.tournaments.size()));
    // An empty list keeps the ids from before, and there would be no front() to read.
    if (answer.tournaments.empty()) return;
    // Takes the first tournament, whereas GetMatches takes the last match of its list.
    known.lastTournamentId = answer.tournaments.front().tournamentId;
    KeepPrize(known, answer.tournaments.front());
  };
  GameOnAPI::Instance()->GetTournaments(keep, Warn, pairs);
}

void EnterTournament(GameOnConsole& known) {
  const auto keep = [&known](const GameOn::EnterResponse& answer) {
    // From here on, the match commands work on the match just entered, with no need for gomlist.
    known.lastMatchId = answer.matchId;
    Log::Write("EnterTournament() is successfully completed. lastMatchId = " + answer.matchId);
  };
  GameOnAPI::Instance()->EnterTournament(known.lastTournamentId, keep, Warn);
}

void GetMatches(GameOnConsole& known, const Pairs& pairs) {
  const auto keep = [&known](const GameOn::GetMatchListResponse& answer) {
    Log::Write(Format("GetMatches() matches {0}", answer.matches.size()));
    // As with tournaments, an empty list changes nothing.
    if (answer.matches.empty()) return;
    KeepPrize(known, answer.matches.back());
    known.lastMatchId = answer.matches.back().matchId;
  };
  GameOnAPI::Instance()->GetMatches(keep, Warn, pairs);
}

void GetMatch(GameOnConsole& known, const Pairs& pairs) {
  const auto keep = [&known](const GameOn::GetMatchDetailsResponse& answer) {
    Tell("GetMatchDetails")(answer);
    // Replaces a prize that was merely on offer with one that has been awarded, so that gocp and
    // goffp refer to something the player has won.
    if (!answer.awardedPrizes.empty()) known.lastPrizeId = answer.awardedPrizes.back().awardedPrizeId;
  };
  GameOnAPI::Instance()->GetMatchDetails(known.lastMatchId, keep, Warn, pairs);
}

void GetLeaderboard(GameOnConsole& known, const Pairs& pairs) {
  const auto keep = [&known](const GameOn::GetMatchLeaderboardResponse& answer) {
    Tell("GetLeaderboard")(answer);
    // Kept for the next gogl, which passes it on below and so continues where this answer ended.
    // If the answer names no next page, the old one is cleared.
    known.nextLeaderboardPage = answer.next.value_or("");
  };
  GameOnAPI::Instance()->GetLeaderboard(known.lastMatchId, keep, Warn, pairs, known.nextLeaderboardPage);
}

// --- the table ---

struct Needed {
  // Points to the member of GameOnConsole that must be filled before the command can run. Null
  // means that nothing is needed.
  std::string GameOnConsole::* id;
  const char* hint;
};
constexpr Needed kNothing{nullptr, ""},
    kTournament{&GameOnConsole::lastTournamentId,
                "lastTournamentId is null. You need to call 'gotmlist' first."},
    kPrize{&GameOnConsole::lastPrizeId, "lastPrizeId is null. You need to call 'gotmlist' first."},
    kMatch{&GameOnConsole::lastMatchId, "lastMatchId is null. You need to call 'gomlist' first."};

// One row of the table. `run` is a plain function pointer, so the lambdas in the table can't
// capture anything and get all they use as arguments.
struct Command {
  const char *name, *help;
  Needed needed;
  // Returned as soon as the request has been started; success or failure appears later in the log.
  const char* reply;
  void (*run)(GameOnAPI& service, GameOnConsole& known, const Pairs& pairs);
};

// The registered functions keep references to these entries, so the table must exist as long as
// the program runs.
const Command kCommands[]{
    {"goreg", "The registration of the player in Amazon GameOn.", kNothing, "RegisterPlayer()",
     [](auto& service, auto&, auto&) { service.RegisterPlayer(Tell("RegisterPlayer"), Warn); }},
    {"goauth", "The authentication of the player in Amazon GameOn.", kNothing, "AuthenticatePlayer()",
     [](auto&, auto&, auto&) { AuthenticatePlayer(); }},
    {"gotmlist", "Call this to get Amazon GameOn tournament list.", kNothing, "CMDGetTournaments()",
     [](auto&, auto& known, auto& pairs) { GetTournaments(known, pairs); }},
    {"gotm", "Call this to get Amazon GameOn tournament details.", kTournament, "CMDGetTournament()",
     [](auto& service, auto& known, auto& pairs) {
       service.GetTournamentDetails(known.lastTournamentId, Tell("GetTournamentDetails"), Warn, pairs);
     }},
    {"gopz", "Call this to get Amazon GameOn prize details.", kPrize, "CMDGetPrize()",
     [](auto& service, auto& known, auto&) {
       service.GetPrizeDetails(known.lastPrizeId, Tell("GetPrizeDetails"), Warn);
     }},
    {"gotme", "Enter to the Amazon GameOn tournament.", kTournament, "CMDEnterTournament()",
     [](auto&, auto& known, auto&) { EnterTournament(known); }},
    {"gomlist", "Call this to get Amazon GameOn match list.", kNothing, "CMDGetMatches()",
     [](auto&, auto& known, auto& pairs) { GetMatches(known, pairs); }},
    {"gom", "Call this to get Amazon GameOn match details.", kMatch, "CMDGetMatch()",
     [](auto&, auto& known, auto& pairs) { GetMatch(known, pairs); }},
    {"gome", "Enter to the Amazon GameOn match.", kMatch, "CMDEnterMatch()",
     [](auto& service, auto& known, auto&) {
       service.EnterMatch(known.lastMatchId, Tell("EnterMatch"), Warn);
     }},
    {"goss", "Submit the Amazon GameOn match score.", kMatch, "CMDSubmitScore()",
     [](auto& service, auto& known, auto&) {
       const auto tell = [](const GameOn::SubmitScoreResponse& answer) {
         Log::Write(Format("SubmitScore() is successfully completed. score = {0}", answer.score));
       };
       service.SubmitScore(known.lastMatchId, kTestScore, tell, Warn);
     }},
    {"goaa", "Add the Amazon GameOn match attempts.", kMatch, "CMDAddAttempts()",
     [](auto& service, auto& known, auto&) {
       const auto tell = [](const GameOn::AddAttemptsResponse& answer) {
         Log::Write(Format("AddAttempts() is successfully completed. attemptsRemaining = {0}",
                           answer.attemptsRemaining));
       };
       service.AddAttempts(known.lastMatchId, kTestAttempts, tell, Warn);
     }},
    {"gogl", "Get the Amazon GameOn match leaderboard.", kMatch, "CMDGetLeaderboard()",
     [](auto&, auto& known, auto& pairs) { GetLeaderboard(known, pairs); }},
    {"gocp", "Claim the Amazon GameOn match prizes.", kPrize, "CMDClaimPrizes()",
     [](auto& service, auto& known, auto&) {
       // A request for a single prize, the one remembered last.
       service.ClaimPrizes({{{known.lastPrizeId}}}, Tell("ClaimPrizes"), Warn);
     }},
    {"goffp", "Fulfill the Amazon GameOn match prizes.", kPrize, "CMDFulfillPrizes()",
     [](auto& service, auto& known, auto&) {
       // Uses the same remembered id as gocp, so a gotmlist or gomlist in between can change which
       // prize is meant.
       service.FulfillPrizes({{{known.lastPrizeId}}}, Tell("FulfillPrizes"), Warn);
     }}};

}

GameOnConsole::GameOnConsole() {
  for (const Command& command : kCommands) {
    // Refers to the entry in the table and to this object; neither is copied.
    const auto run = [this, &command](const std::vector<std::string>& words) -> std::string {
      // Checked on every call and not at registration, because the ids only arrive with later
      // answers. If the id is missing, the developer reads which command to call first, and no
      // request is sent.
      if (command.needed.id && (this->*command.needed.id).empty()) return command.needed.hint;
      command.run(*GameOnAPI::Instance(), *this, PairsOf(words));
      return command.reply;
    };
    Console::RegisterCommand(command.name, run, command.help);
  }
}
