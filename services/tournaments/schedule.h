// When each tournament runs. This follows from the clock and a table, so the ids survive restarts. One
// tournament runs at a time, and one is upcoming. Once a player has entered a tournament, it keeps its dates:
// if the table changes, it may overlap with the next one.
#pragma once

#include "engine/base/clock.h"
#include "engine/storage/database.h"
#include "services/tournaments/records.h"

struct TournamentTable {
  struct Prizes {
    std::string container;  // a container's item id
    int rankFrom = 1, rankTo = 1;
    FIELDS(Prizes, container, rankFrom, rankTo)
  };
  struct Plan {
    std::string name, subtitle, description, gameMode;
    std::vector<int> unlockedUniverses;
    std::vector<Prizes> prizes;
    FIELDS(Plan, name, subtitle, description, gameMode, unlockedUniverses, prizes)
  };
  DateTime firstStart;    // UTC
  double days = 7;        // from the start of one tournament to the next
  double pauseHours = 1;  // after each one
  int attempts = 1000;
  std::vector<Plan> plans;       // repeated in this order
  void StartEvery(int minutes);  // for testing: a tournament every few minutes, not weeks
  FIELDS(TournamentTable, firstStart, days, pauseHours, attempts, plans)
};

inline constexpr double kLongestCupMatch = 1000;  // seconds, including the time spent waiting

class TournamentSchedule {
 public:
  TournamentSchedule(Database& data, const TournamentTable& table, const Clock& clock);

  std::optional<int> Running() const;
  std::optional<int> Upcoming() const;
  std::optional<int> FromId(std::string_view tournamentId) const;  // empty if the id has never been valid
  bool IsOver(int number) const;
  bool TakesScores(int number) const;  // running, or ended less than a match ago
  void KeepDates(int number);          // stores the planned dates, unless it is running with stored ones

  GameOn::Tournament Describe(int number) const;
  const TournamentTable::Plan& PlanOf(int number) const;
  std::string PrizeId(int number, std::size_t place) const;
  static std::string IdOf(int number) { return "t-" + std::to_string(number); }
  static std::string MatchIdOf(int number) { return "m-" + std::to_string(number); }
  static std::optional<int> FromMatchId(std::string_view matchId);

 private:
  struct Dates {
    DateTime start, end;
  };
  Dates Planned(int number) const;  // according to the table
  Dates DatesOf(int number) const;
  Database& data_;
  const TournamentTable& table_;
  const Clock& clock_;
};
