// The players who have entered a tournament, their scores, and the resulting leaderboard: the highest total
// first. Equal totals are sorted by who reached them first.
#pragma once

#include "engine/base/clock.h"
#include "engine/storage/database.h"
#include "services/tournaments/records.h"

struct TournamentEntry {
  int cup = 0;
  std::string player;
  int attempts = 0;
  std::optional<std::int64_t> score, scoreDate, high, highDate, last;  // dates in Unix milliseconds
  // Without a score, scoreDate is when the player entered.
};

class TournamentEntries {
 public:
  TournamentEntries(Database& data, const Clock& clock);

  std::optional<TournamentEntry> Find(int cup, const std::string& player);
  std::vector<TournamentEntry> Of(const std::string& player);    // newest first
  void Enter(int cup, const std::string& player, int attempts);  // does nothing if already entered
  void SetAttempts(const TournamentEntry& entry, int attempts);
  // Adds a match's points and returns the total. Limits them to what can be scored in the time played.
  // `report` is the name of the match's report: a game that gets no answer sends it again, and each name
  // counts once. Reports without a name always count.
  std::int64_t AddScore(const TournamentEntry& entry, std::int64_t points, double playedSeconds,
                        const std::string& report);
  double SecondsSinceScore(const TournamentEntry& entry) const;  // or since entering
  static double SecondsFor(std::int64_t points);                 // the least time needed to score them
  void ForgetReports(int cup);                                   // call once it takes no more scores

  // Only players who belong to an account have positions, one for each account, so that nobody can fill the
  // board with made-up players. Reading the board takes a long time in a big tournament, so it may be a
  // second old, and new players may be missing.
  std::vector<GameOn::LeaderboardItem> Board(int cup, int from, int count);
  int PlaceOf(const TournamentEntry& entry);  // from 0. Needs a score, and a player with an account
  void ReadBoard(int cup);                    // reads it again immediately

 private:
  struct Place {
    std::int64_t score = 0, date = 0;
    std::string player;
    bool operator<(const Place& other) const {
      return std::tie(other.score, date, player) < std::tie(score, other.date, other.player);
    }
  };
  struct KeptBoard {
    double readAt = 0;
    std::vector<Place> places;
  };
  static Place PlaceFrom(const TournamentEntry& entry) {
    return {*entry.score, *entry.scoreDate, entry.player};
  }
  bool IsNew(const TournamentEntry& entry, const std::string& report);  // true once for each report
  const std::vector<Place>& Places(int cup);
  void Move(const TournamentEntry& before, const TournamentEntry& after);

  Database& data_;
  const Clock& clock_;
  std::map<int, KeptBoard> boards_;  // by cup
};
