/*
 * Answers the game's tournament requests over HTTP and hands won prizes to the backend. Handle
 * opens a database transaction; Answer parses the path and body, looks up the session's player and
 * runs the handler whose route fits. Handlers work on the schedule, players, entries and awards
 * held in State, and throw a Refusal to leave before the commit. A player registers,
 * authenticates, enters a tournament and submits scores to its match; after the time for late
 * scores, a query ranks the match. State also keeps data of the current request, so requests must
 * not overlap.
 */
#include "services/tournaments/server.h"

#include "engine/base/text.h"
#include "engine/storage/crypto.h"
#include "services/request_log.h"
#include "services/shown_texts.h"
#include "services/tournaments/awards.h"
#include "services/tournaments/players.h"

namespace {

constexpr int kBoardEntries = 25, kMostBoardEntries = 100;  // the game's percentages need the 25th
// Caps what AddAttempts can leave on an entry, however often it is called.
constexpr int kMostAttempts = 1'000'000;
constexpr std::size_t kLongestText = 512;

// It doesn't derive from std::exception, so Handle needs a catch clause of its own for it. The
// text is sent to the client.
struct Refusal {  // throw it to end a request
  int status;
  std::string text;
};

template <class T>
HttpAnswer Success(const T& answer) {
  return {.status = 200,
          .body = JsonText(WithoutNulls(answer)),
          .headers = {{"Content-Type", "application/json"}}};
}
const HttpAnswer kNothing{.status = 204};  // not an empty list: the game would stop processing the results

}

struct TournamentServer::State {
  State(Database& data, const TournamentTable& table, const Clock& clock, TournamentOptions options)
      : data(data),
        clock(clock),
        schedule(data, table, clock),
        attempts(table.attempts),
        options(std::move(options)),
        players(data, clock),
        entries(data, clock),
        awards(data, schedule, entries),
        log("Tournaments", clock) {}

  Database& data;
  const Clock& clock;
  TournamentSchedule schedule;
  // Copied when the server is built, while the schedule keeps a reference to the table. A later
  // change to the table's attempts doesn't reach this copy.
  int attempts;
  TournamentOptions options;
  TournamentPlayers players;
  TournamentEntries entries;
  // Must stay declared after schedule and entries: members are built in the order of their
  // declaration, and the constructor passes both of them to awards.
  TournamentAwards awards;
  RequestLog log;
  std::function<void()> afterCommit;  // of the current request

  // What the handlers get. It refers to the request, so it must not outlive it. The path is split
  // and has no empty parts: "/matches/m-3/score" gives "matches", "m-3" and "score", so the id is
  // path[1]. A request without a body has an empty object here.
  struct Asked {
    const HttpRequest& request;
    std::string player;
    std::vector<std::string> path;
    Json body;
  };

  // --- players ---

  bool HasGameKey(const HttpRequest& request) const {
    // Without a configured key nobody passes. If this test were dropped, an empty header would
    // match an empty key.
    return !options.gameKey.empty() &&
           Crypto::Sha256(request.Header("X-Api-Key")) == Crypto::Sha256(options.gameKey);
  }

  HttpAnswer Register() {
    const std::string token = Crypto::RandomToken();
    return Success(Json{{"playerToken", token}, {"externalPlayerId", players.Create(token)}});
  }

  // Returns a text from the body, or refuses the request with 400 if the body is no object, the
  // member is missing or no string, or it has more than 512 bytes. An empty text passes, which is
  // why Authenticate tests the token itself.
  static std::string TextMember(const Json& body, const char* name) {
    const auto member = body.is_object() ? body.find(name) : body.end();
    if (member == body.end() || !member->is_string() ||
        member->get_ref<const std::string&>().size() > kLongestText) {
      throw Refusal{400, std::string("A text is missing: ") + name};
    }
    return member->get<std::string>();
  }

  HttpAnswer Authenticate(const Json& body) {
    const std::string token = TextMember(body, "playerToken");
    const std::string name = ReadableText(TextMember(body, "playerName"), kLongestText);
    if (token.empty()) throw Refusal{400, "The player's token is empty"};
    const auto session = players.OpenSession(token, name);
    return Success(Json{{"sessionApiKey", session.key},
                        {"sessionId", session.id},
                        {"sessionExpirationDate", session.expiration.UnixMilliseconds()}});
  }

  // --- tournaments ---

  int Cup(const std::string& tournamentId) const {
    const auto cup = schedule.FromId(tournamentId);
    if (!cup) throw Refusal{404, "Unknown tournament"};
    return *cup;
  }

  HttpAnswer Tournaments(const Asked& asked) {
    const std::string filter = asked.request.query.Get("filterBy");
    // Any filter other than "upcoming", or none, asks for the running tournament. The list
    // therefore has one element, or the answer is kNothing.
    const auto cup = filter == "upcoming" ? schedule.Upcoming() : schedule.Running();
    if (!cup) return kNothing;
    return Success(GameOn::GetDeveloperTournamentListResponse{{schedule.Describe(*cup)}});
  }

  HttpAnswer TournamentDetails(const Asked& asked) {
    const int cup = Cup(asked.path[1]);
    GameOn::GetDeveloperTournamentDetailsResponse details;
    // Assigns only the part that the response inherits from Tournament. The state isn't in it and
    // is set next.
    static_cast<GameOn::Tournament&>(details) = schedule.Describe(cup);
    // Running() is empty during the pause between two tournaments, and an empty optional equals no
    // number. A tournament that is neither over nor running is then "UPCOMING".
    details.tournamentState = schedule.IsOver(cup)        ? "CLOSED"
                              : cup == schedule.Running() ? "OPEN"
                                                          : "UPCOMING";
    return Success(details);
  }

  HttpAnswer Entered(int cup, int attemptsLeft) {
    return Success(GameOn::EnterResponse{attemptsLeft, TournamentSchedule::MatchIdOf(cup),
                                         schedule.Describe(cup).metadata, TournamentSchedule::IdOf(cup)});
  }

  HttpAnswer EnterTournament(const Asked& asked) {
    const int cup = Cup(asked.path[1]);
    if (cup != schedule.Running()) {
      throw Refusal{409, schedule.IsOver(cup) ? "The tournament has ended" : "Not open yet"};
    }
    // Comes before the entry is stored, so that a tournament with a player in it has fixed dates
    // even if the table changes later.
    schedule.KeepDates(cup);
    entries.Enter(cup, asked.player, attempts);
    // Reads the entry back, so that the answer has the stored number of attempts and not the
    // table's.
    return Entered(cup, entries.Find(cup, asked.player)->attempts);
  }

  // --- matches: the tournaments that a player has entered ---

  TournamentEntry EntryOf(const Asked& asked) {
    // An id that can't be read and a match that this player hasn't entered get the same answer.
    // The entry returned is a copy: storing a change doesn't update it, so callers work out the
    // new values themselves.
    const auto cup = TournamentSchedule::FromMatchId(asked.path[1]);
    const auto entry = cup ? entries.Find(*cup, asked.player) : std::nullopt;
    if (!entry) throw Refusal{404, "Unknown match"};
    return *entry;
  }

  // Ranks a match on demand, when a player asks for it. It must wait until late scores are refused
  // too, because they could still change the places. Rank is called on each query, so it has to
  // cope with a match that is ranked already.
  bool IsRanked(int cup) {
    if (!schedule.IsOver(cup) || schedule.TakesScores(cup)) return false;
    awards.Rank(cup);
    return true;
  }

  // The filters select matches that are running, have prizes to claim, or had none. Between the end of a
  // tournament and its ranking, its match passes none of them.
  bool Passes(const TournamentEntry& entry, const std::string& filter) {
    if (filter.empty()) return true;
    if (filter == "live") return entry.cup == schedule.Running();
    if (!IsRanked(entry.cup)) return false;
    if (filter == "unclaimed-prizes") return !awards.Open(entry.cup, entry.player).empty();
    // An unknown filter ends here as well and selects nothing. A match that was won but has no
    // open awards passes neither of the last two filters.
    return filter == "no-prizes-won" && !awards.Won(entry.cup, entry.player);
  }

  HttpAnswer Matches(const Asked& asked) {
    GameOn::GetMatchListResponse answer;
    for (const TournamentEntry& entry : entries.Of(asked.player)) {
      if (!Passes(entry, asked.request.query.Get("filterBy"))) continue;
      GameOn::Match match;
      static_cast<GameOn::Tournament&>(match) = schedule.Describe(entry.cup);
      match.attemptsRemaining = entry.attempts;
      match.matchId = TournamentSchedule::MatchIdOf(entry.cup);
      answer.matches.push_back(std::move(match));
    }
    return answer.matches.empty() ? kNothing : Success(answer);
  }

  HttpAnswer MatchDetails(const Asked& asked) {
    const TournamentEntry entry = EntryOf(asked);
    GameOn::GetMatchDetailsResponse details;
    // Until the match is ranked, the prizes stay unset, even if the tournament is over.
    if (IsRanked(entry.cup)) details.awardedPrizes = awards.Open(entry.cup, asked.player);
    details.matchId = asked.path[1];
    details.attemptsRemaining = entry.attempts;
    details.canEnter = entry.cup == schedule.Running() && entry.attempts > 0;
    details.score = entry.score;
    if (entry.score) details.scoreDate = details.lastScoreDate = entry.scoreDate;
    details.highScore = entry.high;
    details.highScoreDate = entry.highDate;
    details.lastScore = entry.last;
    details.playerName = players.NameOf(asked.player);
    details.tournamentDetails = schedule.Describe(entry.cup);
    return Success(details);
  }

  HttpAnswer EnterMatch(const Asked& asked) {
    const TournamentEntry entry = EntryOf(asked);
    // Stricter than SubmitScore, which takes scores for a while after the end: a match that began
    // in time can still report, but no new one can begin.
    if (schedule.IsOver(entry.cup)) throw Refusal{409, "The match has ended"};
    if (entry.attempts <= 0) throw Refusal{409, "No attempts are left"};
    entries.SetAttempts(entry, entry.attempts - 1);
    return Entered(entry.cup, entry.attempts - 1);
  }

  // Each second in a room counts only once, and is used up when its score is stored. A score uses up only as
  // much time as it needs, because the game may still have to report other matches. A report without a name
  // uses up all of it, because the next one may be its copy.
  std::int64_t AddScore(const TournamentEntry& entry, std::int64_t points, const std::string& report) {
    awards.ForgetRanks(entry.cup);
    if (!options.stays) return entries.AddScore(entry, points, entries.SecondsSinceScore(entry), report);
    const std::string account = players.AccountOf(entry.player);
    // The time is read once, so that the seconds measured here and those taken after the commit
    // refer to the same moment.
    const double now = clock.RealSeconds(), inRooms = options.stays->Seconds(account, now);
    // Before the first score, time spent in rooms before the player entered must not count. With
    // 300 seconds in rooms and 120 since the entry, 120 count. Once there is a score, INFINITY
    // lifts this limit and all 300 count.
    const double sinceEntry = entry.score ? INFINITY : entries.SecondsSinceScore(entry);
    const double played = std::min(inRooms, sinceEntry);
    const std::int64_t total = entries.AddScore(entry, points, played, report);
    // The points that were really added, which can differ from those reported. If there are none,
    // no time is used up.
    const std::int64_t counted = total - entry.score.value_or(0);
    if (counted == 0) return total;
    const double used = report.empty() ? inRooms : TournamentEntries::SecondsFor(counted);
    // Runs in Handle after the commit. If the commit fails, the score isn't stored and its time
    // must remain available. The values are captured by copy because this function has returned by
    // then.
    afterCommit = [=, this] { options.stays->Take(account, used, now); };
    return total;
  }

  HttpAnswer SubmitScore(const Asked& asked) {
    const TournamentEntry entry = EntryOf(asked);
    const auto score = asked.body.is_object() ? asked.body.find("score") : asked.body.end();
    // Fractions such as 1.5 are refused, and so are numbers too large for 64 bits, which the
    // parser reads as floating point.
    if (score == asked.body.end() || !score->is_number_integer() || *score < 0) {
      throw Refusal{400, "A score from 0 up is needed"};
    }
    if (!schedule.TakesScores(entry.cup)) throw Refusal{409, "The match has ended"};
    constexpr std::uint64_t kMost = std::numeric_limits<std::int64_t>::max();
    // Read as unsigned first, because the parser accepts numbers above the signed range.
    // 18446744073709551615 becomes 9223372036854775807 here instead of a negative score.
    const auto points = static_cast<std::int64_t>(std::min(score->get<std::uint64_t>(), kMost));
    const std::string report = asked.request.Header(GameOn::kReportHeader);
    if (report.size() > kLongestText) throw Refusal{400, "The report's name is too long"};
    return Success(GameOn::SubmitScoreResponse{AddScore(entry, points, report)});
  }

  HttpAnswer AddAttempts(const Asked& asked) {
    const TournamentEntry entry = EntryOf(asked);
    // A missing member counts as 0. A body that is no object, or a member that is no number, makes
    // value() throw, and Handle answers with 400.
    const int added = asked.body.value("addAttempts", 0);
    if (added < 0 || added > attempts) throw Refusal{400, "The number of attempts is out of range"};
    // With 999,900 attempts left, adding 1000 stores 1,000,000.
    const int left = std::min(entry.attempts + added, kMostAttempts);
    entries.SetAttempts(entry, left);
    return Success(GameOn::AddAttemptsResponse{left});
  }

  // A missing or unreadable number becomes the default; any other is moved into the range from 0
  // to highest. For the leaderboard's limit, 500 becomes 100, and -3 becomes 0, which the caller
  // raises to 1.
  static int Number(const HttpRequest& request, const char* name, int otherwise, int highest) {
    return std::clamp(ToInt(request.query.Get(name)).value_or(otherwise), 0, highest);
  }

  HttpAnswer Leaderboard(const Asked& asked) {
    const TournamentEntry entry = EntryOf(asked);
    const int count = std::max(1, Number(asked.request, "limit", kBoardEntries, kMostBoardEntries));
    // Half of INT_MAX leaves room to add the count to it without an overflow.
    const int from = Number(asked.request, "from", 0, INT_MAX / 2);
    const auto board = [&](int first, int places) {
      auto items = entries.Board(entry.cup, first, places);
      for (auto& item : items) {
        if (item.externalPlayerId == asked.player) item.isCurrentPlayer = true;
      }
      return items;
    };

    GameOn::GetMatchLeaderboardResponse answer;
    // Asks for one place more than the page holds, only to learn whether another page follows.
    // With a limit of 25 from 0, a 26th item is removed again and the next page starts at 25. An
    // empty page further down is answered as an empty list, not as kNothing.
    answer.leaderboard = board(from, count + 1);
    if (answer.leaderboard.empty() && from == 0) return kNothing;
    if (std::ssize(answer.leaderboard) > count) {
      answer.leaderboard.pop_back();
      answer.next = Format("/matches/{0}/leaderboard?limit={1}&from={2}", asked.path[1], count, from + count);
    }
    if (entry.score && !players.AccountOf(asked.player).empty()) {
      const int place = entries.PlaceOf(entry);
      const int around = Number(asked.request, "currentPlayerNeighbors", 0, kMostBoardEntries);
      // Places count from 0. At place 2 with 5 neighbours, first is 0 and 8 places are read, with
      // the player at index 2. At place 10 with 3 neighbours, 7 places are read from 7 on, with
      // the player at index 3.
      const int first = std::max(0, place - around);
      auto neighbors = board(first, place - first + around + 1);
      // Copied before the list is moved away below.
      answer.currentPlayer = neighbors.at(place - first);
      if (around > 0) answer.neighbors = std::move(neighbors);
    }
    return Success(answer);
  }

  // --- prizes ---

  HttpAnswer PrizeDetails(const Asked& asked) {
    // "p-12-3" is the third prize of tournament "t-12", so prizes[2]. The last number is a
    // position in the plan's list, from 1 up, and not a rank on the leaderboard. If it can't be
    // read it becomes 0, which is refused.
    const auto parts = Split(asked.path[1], "-");  // "p-" cup "-" place
    const auto cup = parts.size() == 3 ? schedule.FromId("t-" + parts[1]) : std::nullopt;
    const int place = parts.size() == 3 ? ToInt(parts[2]).value_or(0) : 0;
    if (!cup || place < 1 || place > std::ssize(schedule.PlanOf(*cup).prizes))
      throw Refusal{404, "Unknown prize"};
    GameOn::GetPrizeDetailsResponse details;
    details.prizeId = asked.path[1];
    details.title = schedule.PlanOf(*cup).prizes[place - 1].container;
    details.prizeInfoType = "RAW";
    details.dateCreated = schedule.Describe(*cup).dateStart;
    return Success(details);
  }

  // Claiming and fulfilling differ only in the step. Each id stands alone: one that fails is
  // listed as failed and doesn't stop the others. A missing list counts as empty.
  HttpAnswer TakePrizes(const Asked& asked, TournamentAwards::Step step) {
    const auto request = asked.body.get<GameOn::ClaimPrizeListRequest>();
    GameOn::ClaimPrizeListResponse answer;
    answer.externalPlayerId = asked.player;
    for (const std::string& id : request.awardedPrizeIds.value_or(std::vector<std::string>())) {
      if (auto prize = awards.Take(asked.player, id, step)) {
        answer.prizes.push_back(std::move(*prize));
      } else {
        answer.failedAwardedPrizeIds.push_back(id);
      }
    }
    return Success(answer);
  }
  HttpAnswer ClaimPrizes(const Asked& asked) { return TakePrizes(asked, TournamentAwards::Step::Claim); }
  HttpAnswer FulfillPrizes(const Asked& asked) { return TakePrizes(asked, TournamentAwards::Step::Fulfill); }

  // --- one request ---

  // Method and path. A star stands for an id.
  using Route = HttpAnswer (State::*)(const Asked& asked);
  // The first route that fits is run. No two of these can fit the same request, so their order
  // doesn't matter yet; a new one with a star may change that. A handler may read path[1] only if
  // its route has a second part after the method.
  static const std::vector<std::pair<std::string_view, Route>>& Routes() {
    static const std::vector<std::pair<std::string_view, Route>> routes{
        {"GET tournaments", &State::Tournaments},
        {"GET tournaments *", &State::TournamentDetails},
        {"POST tournaments * enter", &State::EnterTournament},
        {"GET matches", &State::Matches},
        {"GET matches *", &State::MatchDetails},
        {"POST matches * enter", &State::EnterMatch},
        {"PUT matches * score", &State::SubmitScore},
        {"POST matches * attempts", &State::AddAttempts},
        {"GET matches * leaderboard", &State::Leaderboard},
        {"GET prizes *", &State::PrizeDetails},
        {"POST prizes claim", &State::ClaimPrizes},
        {"POST prizes fulfill", &State::FulfillPrizes}};
    return routes;
  }

  // Compares part by part. The sizes are compared first, because std::equal relies on parts being
  // long enough. A fit also names the operation in the log, by its pattern and not by the id.
  bool Fits(std::string_view route, const Asked& asked) {
    const auto parts = Split(route, " ");
    const bool fits = parts.size() == asked.path.size() + 1 && parts[0] == asked.request.method &&
                      std::equal(asked.path.begin(), asked.path.end(), parts.begin() + 1,
                                 [](const std::string& name, const std::string& part) {
                                   return part == "*" || part == name;
                                 });
    if (fits) log.operation = route;
    return fits;
  }

  HttpAnswer Answer(const HttpRequest& request) {
    Asked asked{request, {}, Split(Trim(request.path), "/"), Json::object()};
    std::erase(asked.path, "");
    if (request.body && !request.body->empty()) {
      auto body = ParseJson(*request.body, {});
      if (!body) throw Refusal{400, "The body can't be read"};
      asked.body = std::move(*body);
    }
    // The same header carries the session's key here and the game's key in HasGameKey. The player
    // is empty if no session is found, which isn't an error yet: registering needs no session.
    asked.player = log.account = players.Find(request.Header("Session-Id"), request.Header("X-Api-Key"));
    if (Fits("POST players register", asked)) {
      if (!HasGameKey(request)) throw Refusal{401, "The game's key is needed"};
      return Register();
    }
    if (Fits("POST players auth", asked)) {
      if (!HasGameKey(request) && asked.player.empty())
        throw Refusal{401, "The game's key or a session is needed"};
      return Authenticate(asked.body);
    }
    // Registering and authenticating must stay above this line, because they work without a
    // session. Without one, even an unknown address gets 401 and not 404.
    if (asked.player.empty()) throw Refusal{401, "Unknown session"};
    for (const auto& [route, run] : Routes()) {
      if (Fits(route, asked)) return (this->*run)(asked);
    }
    throw Refusal{404, "Unknown address"};
  }
};

TournamentServer::TournamentServer(Database& data, const TournamentTable& table, const Clock& clock,
                                   TournamentOptions options)
    : state_(std::make_unique<State>(data, table, clock, std::move(options))) {}

// Defined here because State is incomplete in the header, and unique_ptr needs the complete type
// to delete it.
TournamentServer::~TournamentServer() = default;

HttpAnswer TournamentServer::Handle(const HttpRequest& request) {
  const auto failure = [](int status, const std::string& text) {
    return HttpAnswer{.status = status, .body = JsonText(Json{{"message", text}})};
  };
  const auto refusal = [&](int status, const std::string& text) {
    state_->log.Refused(status);
    return failure(status, text);
  };
  state_->log.Begin();
  // Otherwise the function left by an earlier score would run again after this request.
  state_->afterCommit = nullptr;
  try {
    // Declared inside the try block, so a throwing handler leaves the transaction without a commit
    // before the answer is built below.
    Database::Transaction change(state_->data);
    HttpAnswer answer = state_->Answer(request);
    change.Commit();
    if (state_->afterCommit) state_->afterCommit();
    return answer;
  } catch (const Refusal& refused) {
    return refusal(refused.status, refused.text);
  } catch (const Json::exception&) {
    // Must come before std::exception, its base class, or a malformed body would be answered with
    // 500.
    return refusal(400, "The body can't be read");
  } catch (const std::exception& problem) {
    state_->log.Failed(500, problem);
    return failure(500, "The request failed");
  }
}

void TournamentServer::Enroll(const std::string& token, const std::string& account) {
  state_->players.SetAccount(token, account);
}

// An unknown session gives an empty optional; a known one with nothing to claim gives an empty
// list. Ids that can't be claimed are left out, so the caller has to compare the lists to notice
// them.
std::optional<std::vector<TournamentServer::Award>> TournamentServer::Claim(
    const std::string& sessionId, const std::string& sessionKey,
    const std::vector<std::string>& awardedPrizeIds) {
  Database::Transaction change(state_->data);
  const std::string player = state_->players.Find(sessionId, sessionKey);
  if (player.empty()) return {};
  std::vector<Award> awards;
  for (const std::string& id : awardedPrizeIds) {
    if (const auto prize = state_->awards.Take(player, id, TournamentAwards::Step::Claim))
      awards.push_back({id, prize->prizeInfo, prize->matchId, player});
  }
  change.Commit();
  return awards;
}

void TournamentServer::Fulfill(const std::string& sessionId, const std::string& sessionKey,
                               const std::vector<std::string>& awardedPrizeIds) {
  Database::Transaction change(state_->data);
  const std::string player = state_->players.Find(sessionId, sessionKey);
  for (const std::string& id : awardedPrizeIds)
    state_->awards.Take(player, id, TournamentAwards::Step::Fulfill);
  change.Commit();
}
