/*
 * Keeps the players' running totals in the database and serves leaderboards from sorted copies in
 * memory. AddScore writes the new total first, then Move shifts the player on the copy, if there
 * is one. Board and PlaceOf get the copy from Places, which has ReadBoard replace it when it is
 * too old. Move and PlaceOf find positions by binary search, so a copy must stay sorted exactly as
 * Place compares.
 */
#include "services/tournaments/entries.h"

#include "services/tournaments/schedule.h"

namespace {

constexpr std::int64_t kMostPointsASecond = 10;
constexpr double kShortestMatch = 30;  // seconds
constexpr double kBoardSeconds = 1;    // until a board is read again

constexpr Sql kEntriesSchema = R"(
  CREATE TABLE IF NOT EXISTS cup_entries (
    cup INTEGER, player TEXT, attempts INTEGER NOT NULL, score INTEGER, score_date INTEGER, high INTEGER,
    high_date INTEGER, last INTEGER, PRIMARY KEY (cup, player)) WITHOUT ROWID;
  CREATE INDEX IF NOT EXISTS cup_board ON cup_entries (cup, score DESC, score_date);
  CREATE TABLE IF NOT EXISTS cup_reports (
    cup INTEGER, player TEXT, report TEXT, PRIMARY KEY (cup, player, report)) WITHOUT ROWID;
)";

// Needs the columns of SELECT *: their order in cup_entries is also that of TournamentEntry's
// members. A column added in between would shift the values.
TournamentEntry EntryFrom(const Database::Rows& row) {
  const auto maybe = [&row](int column) {
    return row.IsNull(column) ? std::nullopt : std::optional(row.Int64(column));
  };
  return {row.Int(0), row.Text(1), row.Int(2), maybe(3), maybe(4), maybe(5), maybe(6), maybe(7)};
}

}

TournamentEntries::TournamentEntries(Database& data, const Clock& clock) : data_(data), clock_(clock) {
  data.Tables(kEntriesSchema);
}

std::optional<TournamentEntry> TournamentEntries::Find(int cup, const std::string& player) {
  auto row = data_.Read("SELECT * FROM cup_entries WHERE cup = ? AND player = ?", cup, player);
  return row.Next() ? std::optional(EntryFrom(row)) : std::nullopt;
}

std::vector<TournamentEntry> TournamentEntries::Of(const std::string& player) {
  std::vector<TournamentEntry> entries;
  auto rows = data_.Read("SELECT * FROM cup_entries WHERE player = ? ORDER BY cup DESC", player);
  while (rows.Next()) entries.push_back(EntryFrom(rows));
  return entries;
}

void TournamentEntries::Enter(int cup, const std::string& player, int attempts) {
  // The score stays null until a match counts, which keeps the player off the board. Until then,
  // score_date is the time of entry.
  data_.Run("INSERT OR IGNORE INTO cup_entries (cup, player, attempts, score_date) VALUES (?, ?, ?, ?)", cup,
            player, attempts, clock_.Utc().UnixMilliseconds());
}

void TournamentEntries::SetAttempts(const TournamentEntry& entry, int attempts) {
  data_.Run("UPDATE cup_entries SET attempts = ? WHERE cup = ? AND player = ?", attempts, entry.cup,
            entry.player);
}

std::int64_t TournamentEntries::AddScore(const TournamentEntry& entry, std::int64_t points,
                                         double playedSeconds, const std::string& report) {
  // The total is computed from the entry passed in, not from the table, so the entry must be
  // freshly read. With an outdated one, points added since would be overwritten.
  const std::int64_t before = entry.score.value_or(0);
  // IsNew comes last because it records the report's name: a match refused for having no points or
  // being too short doesn't use it up.
  if (points == 0 || playedSeconds < kShortestMatch || !IsNew(entry, report)) return before;
  const auto played = static_cast<std::int64_t>(std::min(playedSeconds, kLongestCupMatch));
  // Unless the longest match is shorter, 45.9 seconds count as 45 and allow 450 points, so 600
  // become 450.
  points = std::min(points, played * kMostPointsASecond);
  const std::int64_t now = clock_.Utc().UnixMilliseconds();
  TournamentEntry after = entry;
  after.score = before + points, after.scoreDate = now, after.last = points;
  if (points > entry.high.value_or(0)) after.high = points, after.highDate = now;
  data_.Run(R"(UPDATE cup_entries SET score = ?, score_date = ?, last = ?, high = ?, high_date = ?
               WHERE cup = ? AND player = ?)",
            *after.score, now, points, *after.high, *after.highDate, entry.cup, entry.player);
  Move(entry, after);
  return *after.score;
}

double TournamentEntries::SecondsSinceScore(const TournamentEntry& entry) const {
  const std::int64_t passed = clock_.Utc().UnixMilliseconds() - entry.scoreDate.value_or(0);
  return passed < 0 ? INFINITY : static_cast<double>(passed) / 1000;  // the clock has been set back
}

double TournamentEntries::SecondsFor(std::int64_t points) {
  // 250 points would take 25 seconds, so the shortest match decides and the result is 30; 600
  // points need 60.
  return std::max(kShortestMatch, static_cast<double>(points) / kMostPointsASecond);
}

bool TournamentEntries::IsNew(const TournamentEntry& entry, const std::string& report) {
  return report.empty() ||
         data_.Run("INSERT OR IGNORE INTO cup_reports VALUES (?, ?, ?)", entry.cup, entry.player, report) > 0;
}

void TournamentEntries::ForgetReports(int cup) {
  data_.Run("DELETE FROM cup_reports WHERE cup = ?", cup);
}

// Updates the player's position on the last board that was read, if they are on it.
void TournamentEntries::Move(const TournamentEntry& before, const TournamentEntry& after) {
  const auto board = boards_.find(before.cup);
  if (board == boards_.end() || !before.score) return;
  auto& places = board->second.places;
  // Finds the old place only if score, date and player all match. If the copy differs from the
  // entry, it is left as it is until the next reading.
  const auto old = std::ranges::equal_range(places, PlaceFrom(before), std::less<>());
  if (old.empty()) return;
  places.erase(old.begin());
  Place now = PlaceFrom(after);
  places.insert(std::ranges::lower_bound(places, now, std::less<>()), std::move(now));
}

void TournamentEntries::ReadBoard(int cup) {
  const double now = clock_.RealSeconds();
  std::erase_if(boards_, [now](const auto& board) { return now - board.second.readAt > kBoardSeconds; });
  KeptBoard& board = boards_[cup];
  board.places.clear();
  // This order must stay the same as in Place::operator<. The cup_members table comes from the
  // schema of TournamentPlayers, which has to exist by now.
  auto rows = data_.Read(R"(SELECT score, score_date, player FROM cup_entries
                            WHERE cup = ? AND score IS NOT NULL AND player IN (SELECT player FROM cup_members)
                            ORDER BY score DESC, score_date, player)",
                         cup);
  while (rows.Next()) board.places.push_back({rows.Int64(0), rows.Int64(1), rows.Text(2)});
  board.readAt = clock_.RealSeconds();  // after reading, because that may take longer than a board is kept
}

const std::vector<TournamentEntries::Place>& TournamentEntries::Places(int cup) {
  const auto board = boards_.find(cup);
  if (board == boards_.end() || clock_.RealSeconds() - board->second.readAt > kBoardSeconds) ReadBoard(cup);
  // Looked up again, because ReadBoard may have erased what the iterator pointed to. The reference
  // returned can become invalid at the next ReadBoard, even one for another tournament.
  return boards_.at(cup).places;
}

std::vector<GameOn::LeaderboardItem> TournamentEntries::Board(int cup, int from, int count) {
  std::vector<GameOn::LeaderboardItem> items;
  const auto& places = Places(cup);
  // Added in 64 bits, so a huge count can't overflow. With 5 places, from = 3 and count = 7 give
  // end = 5, thus ranks 4 and 5.
  const int end = static_cast<int>(std::min<std::int64_t>(std::int64_t{from} + count, std::ssize(places)));
  for (int i = from; i < end; ++i) {
    auto name = data_.Read("SELECT name FROM cup_players WHERE id = ?", places[i].player);
    GameOn::LeaderboardItem item;
    item.externalPlayerId = places[i].player;
    if (name.Next()) item.playerName = name.Text(0);
    item.rank = i + 1;
    // Totals have 64 bits but the record has an int, so larger ones are shown as INT_MAX. The
    // order isn't affected.
    item.score = static_cast<int>(std::min<std::int64_t>(places[i].score, INT_MAX));
    items.push_back(std::move(item));
  }
  return items;
}

int TournamentEntries::PlaceOf(const TournamentEntry& entry) {
  const auto find = [own = PlaceFrom(entry)](const std::vector<Place>& places) {
    return std::ranges::equal_range(places, own, std::less<>());
  };
  if (find(Places(entry.cup)).empty()) ReadBoard(entry.cup);  // the player has only just joined
  const auto& places = boards_.at(entry.cup).places;
  // Counts the places ahead of the player: with totals of 900, 700 and 500, the one with 700 gets
  // 1, which Board shows as rank 2.
  return static_cast<int>(find(places).begin() - places.begin());
}
