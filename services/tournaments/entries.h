// Who entered which tournament, with what score, and the board that follows from it: the best total first,
// equal ones by who was there first.
#pragma once

#include "engine/base/clock.h"
#include "engine/storage/database.h"
#include "services/tournaments/records.h"

struct TournamentEntry {
  int cup = 0;
  std::string player;
  int attempts = 0;
  std::optional<std::int64_t> score, scoreDate, high, highDate, last;  // dates in Unix milliseconds
  // Without a score the score's date is that of the entry.
};

class TournamentEntries {
 public:
  TournamentEntries(Database& data, const Clock& clock);

  std::optional<TournamentEntry> Find(int cup, const std::string& player);
  std::vector<TournamentEntry> Of(const std::string& player);    // the newest first
  void Enter(int cup, const std::string& player, int attempts);  // once; again changes nothing
  void SetAttempts(const TournamentEntry& entry, int attempts);
  // Gives the total. No more counts than a match can have brought in the seconds that were played. A game
  // whose answer was lost tells the match again: each report counts once, unless it's empty.
  std::int64_t AddScore(const TournamentEntry& entry, std::int64_t points, double playedSeconds,
                        const std::string& report);
  double SecondsSinceScore(const TournamentEntry& entry) const;  // or since he has entered
  static double SecondsFor(std::int64_t points);                 // that they take at least
  void ForgetReports(int cup);                                   // it takes no more scores

  // Only accounts' players have places, one for each account: nobody fills the board with invented ones. To
  // read it takes long in a big cup, so whoever is new to the cups may be missing for a second.
  std::vector<GameOn::LeaderboardItem> Board(int cup, int from, int count);
  int PlaceOf(const TournamentEntry& entry);  // from 0; only for an account's player with a score
  void ReadBoard(int cup);                    // now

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
  bool IsNew(const TournamentEntry& entry, const std::string& report);  // from now on it isn't
  const std::vector<Place>& Places(int cup);
  void Move(const TournamentEntry& before, const TournamentEntry& after);

  Database& data_;
  const Clock& clock_;
  std::map<int, KeptBoard> boards_;  // by cup
};
