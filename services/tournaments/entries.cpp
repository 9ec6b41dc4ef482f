#include "services/tournaments/entries.h"

namespace {

constexpr std::int64_t kMostPointsASecond = 10;
constexpr std::int64_t kShortestMatch = 30, kLongestMatch = 1000;  // seconds, with the time of waiting
constexpr std::int64_t kSecondTry = 120;                           // seconds

constexpr Sql kEntriesSchema = R"(
  CREATE TABLE IF NOT EXISTS cup_entries (
    cup INTEGER, player TEXT, attempts INTEGER NOT NULL, score INTEGER, score_date INTEGER, high INTEGER,
    high_date INTEGER, last INTEGER, PRIMARY KEY (cup, player)) WITHOUT ROWID;
  CREATE INDEX IF NOT EXISTS cup_board ON cup_entries (cup, score DESC, score_date);
)";

TournamentEntry EntryFrom(const Database::Rows& row) {
  const auto maybe = [&row](int column) {
    return row.IsNull(column) ? std::nullopt : std::optional(row.Int64(column));
  };
  return {row.Int(0), row.Text(1), row.Int(2), maybe(3), maybe(4), maybe(5), maybe(6), maybe(7)};
}

}

TournamentEntries::TournamentEntries(Database& data, const Clock& clock) : data_(data), clock_(clock) {
  data.Script(kEntriesSchema);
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
  data_.Run("INSERT OR IGNORE INTO cup_entries (cup, player, attempts, score_date) VALUES (?, ?, ?, ?)", cup,
            player, attempts, clock_.Utc().UnixMilliseconds());
}

void TournamentEntries::SetAttempts(const TournamentEntry& entry, int attempts) {
  data_.Run("UPDATE cup_entries SET attempts = ? WHERE cup = ? AND player = ?", attempts, entry.cup,
            entry.player);
}

std::int64_t TournamentEntries::AddScore(const TournamentEntry& entry, std::int64_t points) {
  const std::int64_t before = entry.score.value_or(0);
  const std::int64_t now = clock_.Utc().UnixMilliseconds();
  const std::int64_t seconds = (now - entry.scoreDate.value_or(0)) / 1000;
  const bool isSecondTry = seconds < kSecondTry && points == entry.last;
  if (points == 0 || seconds < kShortestMatch || isSecondTry) return before;
  points = std::min(points, std::min(seconds, kLongestMatch) * kMostPointsASecond);
  const std::int64_t total = before + points;
  const bool isHighest = points > entry.high.value_or(0);
  data_.Run(R"(UPDATE cup_entries SET score = ?, score_date = ?, last = ?, high = ?, high_date = ?
               WHERE cup = ? AND player = ?)",
            total, now, points, isHighest ? points : *entry.high, isHighest ? now : *entry.highDate,
            entry.cup, entry.player);
  return total;
}

std::vector<GameOn::LeaderboardItem> TournamentEntries::Board(int cup, int from, int count) {
  std::vector<GameOn::LeaderboardItem> items;
  auto rows = data_.Read(R"(SELECT player, (SELECT name FROM cup_players WHERE id = player), score
                            FROM cup_entries
                            WHERE cup = ? AND score IS NOT NULL AND player IN (SELECT player FROM cup_members)
                            ORDER BY score DESC, score_date, player LIMIT ? OFFSET ?)",
                         cup, count, from);
  while (rows.Next()) {
    GameOn::LeaderboardItem item;
    item.externalPlayerId = rows.Text(0);
    item.playerName = rows.Text(1);
    item.rank = from + static_cast<int>(items.size()) + 1;
    item.score = static_cast<int>(std::min<std::int64_t>(rows.Int64(2), INT_MAX));
    items.push_back(std::move(item));
  }
  return items;
}

int TournamentEntries::PlaceOf(const TournamentEntry& entry) {
  auto row = data_.Read(R"(SELECT COUNT(*) FROM cup_entries WHERE cup = ?1 AND (score > ?2 OR
                             (score = ?2 AND (score_date, player) < (?3, ?4))) AND
                             player IN (SELECT player FROM cup_members))",
                        entry.cup, *entry.score, *entry.scoreDate, entry.player);
  row.Next();
  return row.Int(0);
}
