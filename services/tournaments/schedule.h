// Which tournament runs when. It follows from the clock and a table, so the ids survive restarts: one runs,
// and one is to come. One that somebody has entered runs to the end that it had then: after a change of the
// table that may be beside the next one.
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
  double days = 7;        // from one tournament's start to the next
  double pauseHours = 1;  // after each one
  int attempts = 1000;
  std::vector<Plan> plans;       // one after another, over and over
  void StartEvery(int minutes);  // to try in minutes what takes weeks
  FIELDS(TournamentTable, firstStart, days, pauseHours, attempts, plans)
};

inline constexpr double kLongestCupMatch = 1000;  // seconds, with the time of waiting

class TournamentSchedule {
 public:
  TournamentSchedule(Database& data, const TournamentTable& table, const Clock& clock);

  std::optional<int> Running() const;
  std::optional<int> Upcoming() const;
  std::optional<int> FromId(std::string_view tournamentId) const;  // none for an id that never was one
  bool IsOver(int number) const;
  bool TakesScores(int number) const;  // running, or over for less than a match
  void KeepDates(int number);          // by the table, unless it already runs by those that are kept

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
  Dates Planned(int number) const;  // by the table
  Dates DatesOf(int number) const;
  Database& data_;
  const TournamentTable& table_;
  const Clock& clock_;
};
