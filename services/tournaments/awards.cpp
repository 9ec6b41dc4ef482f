/*
 * Turns a tournament's final leaderboard into stored awards and lets players collect them. Rank
 * matches the prize ranges of the plan with the board of TournamentEntries, Open lists what a
 * player has yet to receive, and Take claims or fulfills one award. Progress is kept in two
 * tables, none of it in the object. Ranking has to wait until scores are closed, and ForgetRanks
 * undoes it if one still arrives.
 */
#include "services/tournaments/awards.h"

#include "engine/base/text.h"

namespace {

constexpr Sql kAwardsSchema = R"(
  CREATE TABLE IF NOT EXISTS cup_ranked (cup INTEGER PRIMARY KEY);
  CREATE TABLE IF NOT EXISTS cup_awards (
    id TEXT PRIMARY KEY, cup INTEGER NOT NULL, player TEXT NOT NULL, container TEXT NOT NULL,
    status TEXT NOT NULL, fulfilled INTEGER NOT NULL DEFAULT 0) WITHOUT ROWID;
  CREATE INDEX IF NOT EXISTS cup_awards_of_player ON cup_awards (player, cup);
)";

}

TournamentAwards::TournamentAwards(Database& data, const TournamentSchedule& schedule,
                                   TournamentEntries& entries)
    : data_(data), schedule_(schedule), entries_(entries) {
  data.Tables(kAwardsSchema);
}

void TournamentAwards::Rank(int cup) {
  // The row in cup_ranked marks the tournament as done. Inserting it a second time changes
  // nothing, so a later board can't hand out more awards.
  if (data_.Run("INSERT OR IGNORE INTO cup_ranked VALUES (?)", cup) == 0) return;
  const auto& prizes = schedule_.PlanOf(cup).prizes;
  entries_.ForgetReports(cup);
  entries_.ReadBoard(cup);
  for (std::size_t i = 0; i < prizes.size(); ++i) {
    // Ranks count from 1 and both ends belong to the range: ranks 4 to 10 give first = 3 and a
    // count of 7.
    const int first = prizes[i].rankFrom - 1;
    for (const auto& winner : entries_.Board(cup, first, prizes[i].rankTo - first)) {
      data_.Run(
          R"(INSERT OR IGNORE INTO cup_awards (id, cup, player, container, status)
             VALUES (?, ?, ?, ?, 'UNCLAIMED'))",
          Format("a-{0}-{1}-{2}", cup, i + 1, winner.externalPlayerId), cup, winner.externalPlayerId,
          prizes[i].container);
    }
  }
}

void TournamentAwards::ForgetRanks(int cup) {
  // Claimed awards stay. When Rank runs again, a player who keeps a prize gets the same award id,
  // so the insert is ignored and the claim survives.
  if (data_.Run("DELETE FROM cup_ranked WHERE cup = ?", cup) > 0)
    data_.Run("DELETE FROM cup_awards WHERE cup = ? AND status = 'UNCLAIMED'", cup);
}

std::vector<GameOn::AwardedPrize> TournamentAwards::Open(int cup, const std::string& player) {
  std::vector<GameOn::AwardedPrize> awards;
  auto rows = data_.Read(R"(SELECT id, status, container FROM cup_awards
                            WHERE player = ? AND cup = ? AND fulfilled = 0 ORDER BY id)",
                         player, cup);
  while (rows.Next()) awards.push_back({rows.Text(0), rows.Text(1), rows.Text(2)});
  return awards;
}

bool TournamentAwards::Won(int cup, const std::string& player) {
  return data_.Read("SELECT 1 FROM cup_awards WHERE player = ? AND cup = ?", player, cup).Next();
}

std::optional<GameOn::Prize> TournamentAwards::Take(const std::string& player, const std::string& awardId,
                                                    Step step) {
  auto row = data_.Read("SELECT cup, container FROM cup_awards WHERE id = ? AND player = ? AND fulfilled = 0",
                        awardId, player);
  if (!row.Next()) return {};
  const bool isFulfilled = step == Step::Fulfill;
  GameOn::Prize prize;
  prize.matchId = TournamentSchedule::MatchIdOf(row.Int(0));
  prize.prizeInfo = row.Text(1);
  prize.prizeInfoType = "RAW";
  prize.status = isFulfilled ? "FULFILLED" : "CLAIMED";
  // Fulfilling sets the flag that the query above requires to be 0, so it works once. Claiming
  // leaves it at 0 but protects the award from ForgetRanks.
  data_.Run("UPDATE cup_awards SET status = ?, fulfilled = ? WHERE id = ?", prize.status, isFulfilled,
            awardId);
  return prize;
}
