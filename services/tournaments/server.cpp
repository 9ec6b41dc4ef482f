#include "services/tournaments/server.h"

#include "engine/base/text.h"
#include "engine/storage/crypto.h"

namespace {

constexpr double kSessionDays = 30;
constexpr int kBoardEntries = 25, kMostBoardEntries = 100;  // the game's percentages use the 25th
constexpr std::size_t kLongestText = 512;
constexpr const char* kClaimed = "CLAIMED";
constexpr const char* kUnclaimed = "UNCLAIMED";

constexpr Sql kSchema = R"(
  CREATE TABLE IF NOT EXISTS cup_players (
    id TEXT PRIMARY KEY, token_hash TEXT UNIQUE NOT NULL, name TEXT NOT NULL DEFAULT '') WITHOUT ROWID;
  CREATE TABLE IF NOT EXISTS cup_sessions (
    id TEXT PRIMARY KEY, key_hash TEXT NOT NULL, player TEXT NOT NULL, used REAL NOT NULL) WITHOUT ROWID;
  CREATE TABLE IF NOT EXISTS cup_entries (
    cup INTEGER, player TEXT, attempts INTEGER NOT NULL, score INTEGER, score_date INTEGER, high INTEGER,
    high_date INTEGER, last INTEGER, PRIMARY KEY (cup, player)) WITHOUT ROWID;
  CREATE INDEX IF NOT EXISTS cup_board ON cup_entries (cup, score DESC, score_date);
  CREATE TABLE IF NOT EXISTS cup_ranked (cup INTEGER PRIMARY KEY);
  CREATE TABLE IF NOT EXISTS cup_awards (
    id TEXT PRIMARY KEY, cup INTEGER NOT NULL, player TEXT NOT NULL, container TEXT NOT NULL,
    status TEXT NOT NULL, fulfilled INTEGER NOT NULL DEFAULT 0) WITHOUT ROWID;
  CREATE INDEX IF NOT EXISTS cup_awards_of_player ON cup_awards (player, cup);
)";

struct Refusal {
  int status;
  std::string text;
};

[[noreturn]] void Refuse(int status, std::string text) {
  throw Refusal{status, std::move(text)};
}

template <class T>
HttpAnswer Success(const T& answer) {
  return {.status = 200,
          .body = JsonText(WithoutNulls(answer)),
          .headers = {{"Content-Type", "application/json"}}};
}
const HttpAnswer kNothing{.status = 204};  // never an empty list: the game's chain of results would end there

}

struct TournamentServer::State {
  State(Database& data, const TournamentTable& table, const Clock& clock, TournamentOptions options)
      : data(data),
        clock(clock),
        schedule(table, clock),
        attempts(table.attempts),
        options(std::move(options)) {}

  Database& data;
  const Clock& clock;
  TournamentSchedule schedule;
  int attempts;
  TournamentOptions options;

  struct Entry {
    int cup = 0, attempts = 0;
    std::optional<std::int64_t> score, scoreDate, high, highDate, last;
  };
  struct Asked {
    const HttpRequest& request;
    std::string player;
    std::vector<std::string> path;
    Json body;
  };

  double Now() const { return clock.Utc().UnixSeconds(); }

  // --- players and sessions ---

  std::string PlayerOf(const std::string& sessionId, const std::string& key) {
    auto row = data.Read("SELECT player, used, key_hash FROM cup_sessions WHERE id = ?",
                         Crypto::Sha256Hex(sessionId));
    if (!row.Next() || row.Text(2) != Crypto::Sha256Hex(key)) return {};
    if (Now() - row.Number(1) > kSessionDays * 86400) return {};
    std::string player = row.Text(0);
    data.Run("UPDATE cup_sessions SET used = ? WHERE id = ?", Now(), Crypto::Sha256Hex(sessionId));
    return player;
  }

  bool HasGameKey(const HttpRequest& request) const {
    return !options.gameKey.empty() &&
           Crypto::Sha256(request.Header("X-Api-Key")) == Crypto::Sha256(options.gameKey);
  }

  std::string NewPlayer(const std::string& token) {
    std::string id = "e-" + Crypto::ToHex(Crypto::RandomBytes(8));
    data.Run("INSERT INTO cup_players (id, token_hash) VALUES (?, ?)", id, Crypto::Sha256Hex(token));
    return id;
  }

  HttpAnswer Register() {
    const std::string token = Crypto::RandomToken();
    return Success(Json{{"playerToken", token}, {"externalPlayerId", NewPlayer(token)}});
  }

  static std::string TextMember(const Json& body, const char* name) {
    const auto member = body.is_object() ? body.find(name) : body.end();
    if (member == body.end() || !member->is_string() ||
        member->get_ref<const std::string&>().size() > kLongestText) {
      Refuse(400, std::string("A text is missing: ") + name);
    }
    return member->get<std::string>();
  }

  // An unknown token becomes a new player, since the game registers only once in its life.
  HttpAnswer Authenticate(const Json& body) {
    const std::string token = TextMember(body, "playerToken"),
                      name = ValidUtf8(TextMember(body, "playerName"));
    if (token.empty()) Refuse(400, "The player's token is empty");
    auto row = data.Read("SELECT id FROM cup_players WHERE token_hash = ?", Crypto::Sha256Hex(token));
    const std::string player = row.Next() ? row.Text(0) : NewPlayer(token);
    data.Run("UPDATE cup_players SET name = ? WHERE id = ?", name, player);
    const std::string id = Crypto::RandomToken(), key = Crypto::RandomToken();
    data.Run("INSERT INTO cup_sessions VALUES (?, ?, ?, ?)", Crypto::Sha256Hex(id), Crypto::Sha256Hex(key),
             player, Now());
    const DateTime expiration = clock.Utc() + TimeSpan::FromDays(kSessionDays);
    return Success(Json{
        {"sessionApiKey", key}, {"sessionId", id}, {"sessionExpirationDate", expiration.UnixMilliseconds()}});
  }

  // --- tournaments and matches ---

  int Cup(const std::string& tournamentId) const {
    const auto cup = schedule.FromId(tournamentId);
    if (!cup) Refuse(404, "Unknown tournament");
    return *cup;
  }

  std::optional<Entry> FindEntry(int cup, const std::string& player) {
    auto row = data.Read(
        "SELECT attempts, score, score_date, high, high_date, last FROM cup_entries WHERE cup = ? AND player "
        "= ?",
        cup, player);
    if (!row.Next()) return {};
    const auto maybe = [&row](int column) {
      return row.IsNull(column) ? std::nullopt : std::optional<std::int64_t>(row.Int64(column));
    };
    return Entry{cup, row.Int(0), maybe(1), maybe(2), maybe(3), maybe(4), maybe(5)};
  }

  Entry EntryOf(const std::string& matchId, const std::string& player) {
    const auto cup = TournamentSchedule::FromMatchId(matchId);
    const auto entry = cup ? FindEntry(*cup, player) : std::nullopt;
    if (!entry) Refuse(404, "Unknown match");
    return *entry;
  }

  HttpAnswer Tournaments(const Asked& asked) {
    const std::string filter = asked.request.query.Get("filterBy");
    const auto cup = filter == "upcoming" ? schedule.Upcoming() : schedule.Running();
    if (!cup) return kNothing;
    return Success(GameOn::GetDeveloperTournamentListResponse{{schedule.Describe(*cup)}});
  }

  HttpAnswer TournamentDetails(const Asked& asked) {
    const int cup = Cup(asked.path[1]);
    GameOn::GetDeveloperTournamentDetailsResponse details;
    static_cast<GameOn::Tournament&>(details) = schedule.Describe(cup);
    details.tournamentState = schedule.IsOver(cup)        ? "CLOSED"
                              : cup == schedule.Running() ? "OPEN"
                                                          : "UPCOMING";
    return Success(details);
  }

  HttpAnswer Entered(const Entry& entry) {
    return Success(GameOn::EnterResponse{entry.attempts, TournamentSchedule::MatchIdOf(entry.cup),
                                         schedule.Describe(entry.cup).metadata,
                                         TournamentSchedule::IdOf(entry.cup)});
  }

  HttpAnswer EnterTournament(const Asked& asked) {
    const int cup = Cup(asked.path[1]);
    if (cup != schedule.Running())
      Refuse(409, schedule.IsOver(cup) ? "The tournament has ended" : "Not open yet");
    data.Run("INSERT OR IGNORE INTO cup_entries (cup, player, attempts) VALUES (?, ?, ?)", cup, asked.player,
             attempts);
    return Entered(*FindEntry(cup, asked.player));
  }

  HttpAnswer EnterMatch(const Asked& asked) {
    Entry entry = EntryOf(asked.path[1], asked.player);
    if (schedule.IsOver(entry.cup)) Refuse(409, "The match has ended");
    if (entry.attempts <= 0) Refuse(409, "No attempts are left");
    --entry.attempts;
    data.Run("UPDATE cup_entries SET attempts = ? WHERE cup = ? AND player = ?", entry.attempts, entry.cup,
             asked.player);
    return Entered(entry);
  }

  HttpAnswer SubmitScore(const Asked& asked) {
    const Entry entry = EntryOf(asked.path[1], asked.player);
    const auto score = asked.body.is_object() ? asked.body.find("score") : asked.body.end();
    if (score == asked.body.end() || !score->is_number_integer() || *score < 0)
      Refuse(400, "A score from 0 up is needed");
    if (!schedule.TakesScores(entry.cup)) Refuse(409, "The match has ended");
    const auto points = static_cast<std::int64_t>(
        std::min<std::uint64_t>(score->get<std::uint64_t>(), std::numeric_limits<std::int64_t>::max()));
    if (points == 0) return Success(Json{{"score", entry.score.value_or(0)}});
    const std::int64_t before = entry.score.value_or(0);
    const std::int64_t total = before > std::numeric_limits<std::int64_t>::max() - points
                                   ? std::numeric_limits<std::int64_t>::max()
                                   : before + points;
    const std::int64_t now = clock.Utc().UnixMilliseconds();
    const bool isHighest = points > entry.high.value_or(-1);
    data.Run(
        "UPDATE cup_entries SET score = ?, score_date = ?, last = ?, high = ?, high_date = ? WHERE cup = ? "
        "AND player = ?",
        total, now, points, isHighest ? points : *entry.high, isHighest ? now : *entry.highDate, entry.cup,
        asked.player);
    return Success(Json{{"score", total}});
  }

  HttpAnswer AddAttempts(const Asked& asked) {
    const Entry entry = EntryOf(asked.path[1], asked.player);
    const int added = asked.body.value("addAttempts", 0);
    if (added < 0 || added > attempts) Refuse(400, "The number of attempts is out of range");
    const int left = std::min(entry.attempts + added, 1'000'000);
    data.Run("UPDATE cup_entries SET attempts = ? WHERE cup = ? AND player = ?", left, entry.cup,
             asked.player);
    return Success(Json{{"attemptsRemaining", left}});
  }

  std::vector<GameOn::AwardedPrize> OpenAwards(int cup, const std::string& player) {
    std::vector<GameOn::AwardedPrize> awards;
    auto rows = data.Read(
        "SELECT id, status, container FROM cup_awards WHERE player = ? AND cup = ? AND fulfilled = 0 ORDER "
        "BY id",
        player, cup);
    while (rows.Next()) awards.push_back({rows.Text(0), rows.Text(1), rows.Text(2)});
    return awards;
  }

  bool HasAward(int cup, const std::string& player) {
    return data.Read("SELECT 1 FROM cup_awards WHERE player = ? AND cup = ?", player, cup).Next();
  }

  // Running, with awards to claim, or ranked without one. Between the end and the ranking a match is in none
  // of them.
  bool Passes(const std::string& filter, int cup, const std::string& player) {
    if (filter.empty()) return true;
    if (filter == "live") return cup == schedule.Running();
    if (!schedule.IsOver(cup) || schedule.TakesScores(cup)) return false;
    Rank(cup);
    if (filter == "unclaimed-prizes") return !OpenAwards(cup, player).empty();
    return filter == "no-prizes-won" && !HasAward(cup, player);
  }

  HttpAnswer Matches(const Asked& asked) {
    std::vector<int> cups;
    auto rows = data.Read("SELECT cup FROM cup_entries WHERE player = ? ORDER BY cup DESC", asked.player);
    while (rows.Next()) cups.push_back(rows.Int(0));
    GameOn::GetMatchListResponse answer;
    for (const int cup : cups) {
      if (!Passes(asked.request.query.Get("filterBy"), cup, asked.player)) continue;
      GameOn::Match match;
      static_cast<GameOn::Tournament&>(match) = schedule.Describe(cup);
      match.attemptsRemaining = FindEntry(cup, asked.player)->attempts;
      match.matchId = TournamentSchedule::MatchIdOf(cup);
      answer.matches.push_back(std::move(match));
    }
    return answer.matches.empty() ? kNothing : Success(answer);
  }

  HttpAnswer MatchDetails(const Asked& asked) {
    const Entry entry = EntryOf(asked.path[1], asked.player);
    if (schedule.IsOver(entry.cup) && !schedule.TakesScores(entry.cup)) Rank(entry.cup);
    GameOn::GetMatchDetailsResponse details;
    details.matchId = asked.path[1];
    details.attemptsRemaining = entry.attempts;
    details.awardedPrizes = OpenAwards(entry.cup, asked.player);
    details.canEnter = entry.cup == schedule.Running() && entry.attempts > 0;
    details.score = entry.score;
    details.scoreDate = details.lastScoreDate = entry.scoreDate;
    details.highScore = entry.high;
    details.highScoreDate = entry.highDate;
    details.lastScore = entry.last;
    details.tournamentDetails = schedule.Describe(entry.cup);
    auto name = data.Read("SELECT name FROM cup_players WHERE id = ?", asked.player);
    if (name.Next()) details.playerName = name.Text(0);
    return Success(details);
  }

  // --- boards: the best total first, equal ones by who was there first ---

  std::vector<GameOn::LeaderboardItem> Board(int cup, const std::string& player, int from, int count) {
    std::vector<GameOn::LeaderboardItem> items;
    auto rows = data.Read(
        "SELECT e.player, p.name, e.score FROM cup_entries e JOIN cup_players p ON p.id = e.player WHERE "
        "e.cup = ? AND "
        "e.score IS NOT NULL ORDER BY e.score DESC, e.score_date, e.player LIMIT ? OFFSET ?",
        cup, count, from);
    while (rows.Next()) {
      GameOn::LeaderboardItem item{rows.Text(0),
                                   {},
                                   rows.Text(1),
                                   from + static_cast<int>(items.size()) + 1,
                                   static_cast<int>(std::min<std::int64_t>(rows.Int64(2), INT_MAX))};
      if (item.externalPlayerId == player) item.isCurrentPlayer = true;
      items.push_back(std::move(item));
    }
    return items;
  }

  int PlaceOf(const Entry& entry, const std::string& player) {
    auto row = data.Read(
        "SELECT COUNT(*) FROM cup_entries WHERE cup = ?1 AND (score > ?2 OR (score = ?2 AND (score_date < ?3 "
        "OR "
        "(score_date = ?3 AND player < ?4))))",
        entry.cup, *entry.score, *entry.scoreDate, player);
    row.Next();
    return row.Int(0);
  }

  static int Number(const HttpRequest& request, const char* name, int otherwise, int highest) {
    return std::clamp(ToInt(request.query.Get(name)).value_or(otherwise), 0, highest);
  }

  HttpAnswer Leaderboard(const Asked& asked) {
    const Entry entry = EntryOf(asked.path[1], asked.player);
    const int count = std::max(1, Number(asked.request, "limit", kBoardEntries, kMostBoardEntries));
    const int from = Number(asked.request, "from", 0, INT_MAX / 2);
    GameOn::GetMatchLeaderboardResponse answer;
    answer.leaderboard = Board(entry.cup, asked.player, from, count + 1);
    if (answer.leaderboard.empty() && from == 0) return kNothing;
    if (static_cast<int>(answer.leaderboard.size()) > count) {
      answer.leaderboard.pop_back();
      answer.next = Format("/matches/{0}/leaderboard?limit={1}&from={2}", asked.path[1], count, from + count);
    }
    if (entry.score) {
      const int place = PlaceOf(entry, asked.player);
      answer.currentPlayer = Board(entry.cup, asked.player, place, 1).at(0);
      if (const int around = Number(asked.request, "currentPlayerNeighbors", 0, kMostBoardEntries)) {
        const int first = std::max(0, place - around);
        answer.neighbors = Board(entry.cup, asked.player, first, place - first + around + 1);
      }
    }
    return Success(answer);
  }

  // --- awards ---

  // Once, when late scores count no more: each player in a bundle's range gets its container.
  void Rank(int cup) {
    if (data.Run("INSERT OR IGNORE INTO cup_ranked VALUES (?)", cup) == 0) return;
    const auto& prizes = schedule.PlanOf(cup).prizes;
    for (std::size_t i = 0; i < prizes.size(); ++i) {
      const int first = prizes[i].rankFrom - 1;
      for (const auto& item : Board(cup, {}, first, prizes[i].rankTo - first)) {
        data.Run("INSERT INTO cup_awards (id, cup, player, container, status) VALUES (?, ?, ?, ?, ?)",
                 Format("a-{0}-{1}-{2}", cup, i + 1, item.externalPlayerId), cup, item.externalPlayerId,
                 prizes[i].container, kUnclaimed);
      }
    }
  }

  HttpAnswer PrizeDetails(const Asked& asked) {
    const auto parts = Split(asked.path[1], "-");  // "p-" cup "-" place
    const auto cup = parts.size() == 3 ? schedule.FromId("t-" + parts[1]) : std::nullopt;
    const int place = parts.size() == 3 ? ToInt(parts[2]).value_or(0) : 0;
    if (!cup || place < 1 || place > std::ssize(schedule.PlanOf(*cup).prizes)) Refuse(404, "Unknown prize");
    GameOn::GetPrizeDetailsResponse details;
    details.prizeId = asked.path[1];
    details.title = schedule.PlanOf(*cup).prizes[static_cast<std::size_t>(place - 1)].container;
    details.prizeInfoType = "RAW";
    details.dateCreated = schedule.Describe(*cup).dateStart;
    return Success(details);
  }

  // An award can be claimed again until it is fulfilled.
  std::optional<GameOn::Prize> Take(const std::string& player, const std::string& awardId, bool fulfill) {
    auto row =
        data.Read("SELECT cup, container FROM cup_awards WHERE id = ? AND player = ? AND fulfilled = 0",
                  awardId, player);
    if (!row.Next()) return {};
    GameOn::Prize prize{
        TournamentSchedule::MatchIdOf(row.Int(0)), {}, row.Text(1), "RAW", fulfill ? "FULFILLED" : kClaimed};
    data.Run("UPDATE cup_awards SET status = ?, fulfilled = ? WHERE id = ?", prize.status, fulfill, awardId);
    return prize;
  }

  HttpAnswer TakePrizes(const Asked& asked, bool fulfill) {
    const auto request = asked.body.get<GameOn::ClaimPrizeListRequest>();
    GameOn::ClaimPrizeListResponse answer;
    answer.externalPlayerId = asked.player;
    for (const std::string& id : request.awardedPrizeIds.value_or(std::vector<std::string>())) {
      if (auto prize = Take(asked.player, id, fulfill)) {
        answer.prizes.push_back(std::move(*prize));
      } else {
        answer.failedAwardedPrizeIds.push_back(id);
      }
    }
    return Success(answer);
  }

  // --- one request ---

  // "GET /matches/*/leaderboard": a star stands for an id.
  using Route = HttpAnswer (State::*)(const Asked& asked);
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
  HttpAnswer ClaimPrizes(const Asked& asked) { return TakePrizes(asked, false); }
  HttpAnswer FulfillPrizes(const Asked& asked) { return TakePrizes(asked, true); }

  static bool Fits(std::string_view route, const std::string& method, const std::vector<std::string>& path) {
    const auto parts = Split(route, " ");
    return parts.size() == path.size() + 1 && parts[0] == method &&
           std::equal(path.begin(), path.end(), parts.begin() + 1,
                      [](const std::string& asked, const std::string& part) {
                        return part == "*" || part == asked;
                      });
  }

  HttpAnswer Answer(const HttpRequest& request) {
    Asked asked{request, {}, Split(Trim(request.path), "/"), Json::object()};
    std::erase(asked.path, "");
    if (request.body && !request.body->empty()) asked.body = Json::parse(*request.body);
    asked.player = PlayerOf(request.Header("Session-Id"), request.Header("X-Api-Key"));
    if (Fits("POST players register", request.method, asked.path)) {
      if (!HasGameKey(request)) Refuse(401, "The game's key is needed");
      return Register();
    }
    if (Fits("POST players auth", request.method, asked.path)) {
      if (!HasGameKey(request) && asked.player.empty()) Refuse(401, "The game's key or a session is needed");
      return Authenticate(asked.body);
    }
    if (asked.player.empty()) Refuse(401, "Unknown session");
    for (const auto& [route, run] : Routes()) {
      if (Fits(route, request.method, asked.path)) return (this->*run)(asked);
    }
    Refuse(404, "Unknown address");
  }
};

TournamentServer::TournamentServer(Database& data, const TournamentTable& table, const Clock& clock,
                                   TournamentOptions options)
    : state_(std::make_unique<State>(data, table, clock, std::move(options))) {
  data.Script(kSchema);
}

TournamentServer::~TournamentServer() = default;

HttpAnswer TournamentServer::Handle(const HttpRequest& request) {
  const auto failure = [](int status, const std::string& text) {
    return HttpAnswer{.status = status, .body = JsonText(Json{{"message", text}})};
  };
  try {
    Database::Transaction change(state_->data);
    HttpAnswer answer = state_->Answer(request);
    change.Commit();
    return answer;
  } catch (const Refusal& refusal) {
    return failure(refusal.status, refusal.text);
  } catch (const Json::exception&) {
    return failure(400, "The body can't be read");
  } catch (const std::exception& problem) {
    Log::Warning(std::string("TournamentServer: ") + problem.what());
    return failure(500, "The request failed");
  }
}

std::optional<std::vector<TournamentServer::Award>> TournamentServer::Claim(
    const std::string& sessionId, const std::string& sessionKey,
    const std::vector<std::string>& awardedPrizeIds) {
  Database::Transaction change(state_->data);
  const std::string player = state_->PlayerOf(sessionId, sessionKey);
  if (player.empty()) return {};
  std::vector<Award> awards;
  for (const std::string& id : awardedPrizeIds) {
    if (const auto prize = state_->Take(player, id, false)) awards.push_back({id, prize->prizeInfo});
  }
  change.Commit();
  return awards;
}

void TournamentServer::Fulfill(const std::string& sessionId, const std::string& sessionKey,
                               const std::vector<std::string>& awardedPrizeIds) {
  Database::Transaction change(state_->data);
  const std::string player = state_->PlayerOf(sessionId, sessionKey);
  for (const std::string& id : awardedPrizeIds) state_->Take(player, id, true);
  change.Commit();
}
