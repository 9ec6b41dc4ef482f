// Leaderboards, best first. Equal values are sorted by who reached them first.
#include "services/backend/call.h"

namespace {

constexpr int kMostEntries = 100;

// Ties go to the earlier `since`, then to the account id, so the order is complete and pages don't
// overlap. BoardPlace repeats these comparisons; change both together.
constexpr Sql kEveryone =
    "SELECT s.account, s.value, a.name, a.avatar FROM statistics s JOIN accounts a ON a.id = s.account "
    "WHERE s.name = ?1 AND s.value > 0 ORDER BY s.value DESC, s.since, s.account LIMIT ?2 OFFSET ?3";
// Starts with the player's few friends instead of everyone on the board.
constexpr Sql kFriends =
    "SELECT s.account, s.value, a.name, a.avatar FROM "
    "(SELECT other AS id FROM friends WHERE account = ?4 AND tags = '' UNION ALL SELECT ?4) f "
    "CROSS JOIN statistics s ON s.account = f.id AND s.name = ?1 JOIN accounts a ON a.id = s.account "
    "WHERE s.value > 0 ORDER BY s.value DESC, s.since, s.account LIMIT ?2 OFFSET ?3";

// Positions follow from `start`: with start 40, the third row gets 42. A count above kMostEntries
// also skips ShortInfo for each row.
std::vector<LeaderboardEntry> ReadBoard(Call& call, const LeaderboardRequest& request, int start, int count) {
  std::vector<LeaderboardEntry> entries;
  auto rows = request.friendsOnly
                  ? call.server.data.Read(kFriends, request.statistic, count, start, call.player.Id())
                  : call.server.data.Read(kEveryone, request.statistic, count, start);
  const bool isShown = count <= kMostEntries;  // otherwise, only the positions are needed
  while (rows.Next()) {
    entries.push_back({start + static_cast<int>(entries.size()), rows.Text(0), rows.Text(2), rows.Text(3),
                       rows.Int(1), isShown ? ShortInfo(call, rows.Text(0)) : std::string()});
  }
  return entries;
}

// A place among friends is the index in the whole friends' board, so all of it is read. The result
// is -1 if the player has no score or isn't on that board.
int FriendPlace(Call& call, const LeaderboardRequest& request) {
  const auto entries = ReadBoard(call, request, 0, INT_MAX);
  const auto found = std::find_if(entries.begin(), entries.end(), [&](const LeaderboardEntry& entry) {
    return entry.playFabId == request.around;
  });
  return found == entries.end() ? -1 : found->position;
}

// Since positions start at 0, this count is also the place just after the last scored player: with
// three scores at 0, 1 and 2, Unscored shows 3.
int Scored(Call& call, const LeaderboardRequest& request) {
  if (request.friendsOnly) return static_cast<int>(ReadBoard(call, request, 0, INT_MAX).size());
  auto count = call.server.data.Read("SELECT COUNT(*) FROM statistics WHERE name = ? AND value > 0",
                                     request.statistic);
  count.Next();
  return count.Int(0);
}

// The entry of a player without a score. Without it, the game's pages would load forever.
LeaderboardEntry Unscored(Call& call, const LeaderboardRequest& request) {
  auto row = call.server.data.Read("SELECT id, name, avatar FROM accounts WHERE id = ?", request.around);
  if (!row.Next()) Refuse(BackendError::kAccountNotFound, "User not found");
  return {Scored(call, request), row.Text(0), row.Text(1), row.Text(2), 0, {}};
}

Json Leaderboard(Call& call) {
  const auto request = call.arguments.Record<LeaderboardRequest>();
  // A count of 0 becomes 1 and 500 becomes 100, which also keeps ShortInfo switched on in
  // ReadBoard.
  const int count = std::clamp(request.count, 1, kMostEntries);
  if (request.around.empty()) return ReadBoard(call, request, std::max(request.start, 0), count);
  const int place = request.friendsOnly ? FriendPlace(call, request)
                                        : BoardPlace(call.server, request.statistic, request.around);
  if (place < 0) return std::vector{Unscored(call, request)};
  // Puts the player in the middle: place 57 with count 11 starts at 52 and ends at 62. Near the
  // top the page starts at 0 instead, so place 2 stays third.
  return ReadBoard(call, request, std::max(0, place - count / 2), count);
}

}

// Counts the players ahead, using the order of kEveryone. With values 50, 40 and 40, the later of
// the two equal players has two ahead and gets 2.
int BoardPlace(BackendState& server, const std::string& statistic, const std::string& account) {
  auto own = server.data.Read(
      "SELECT value, since FROM statistics WHERE account = ? AND name = ? AND value > 0", account, statistic);
  if (!own.Next()) return -1;
  auto better = server.data.Read(
      "SELECT COUNT(*) FROM statistics WHERE name = ?1 AND (value > ?2 OR (value = ?2 AND (since < ?3 OR "
      "(since = ?3 AND "
      "account < ?4))))",
      statistic, own.Int64(0), own.Number(1), account);
  better.Next();
  return better.Int(0);
}

// The entry keeps its defaults, so the operation needs a login and prepares nothing before the
// lock.
void AddBoardOperations(Operations& operations) {
  operations["Leaderboard"] = {Leaderboard};
}
