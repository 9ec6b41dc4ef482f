/*
 * Works out from the clock and a table which tournament is running and when each one starts and
 * ends. Tournaments are numbered from 0 at firstStart, and their ids, plans and planned dates
 * follow from the number. Once KeepDates has stored dates, DatesOf prefers them, so a changed
 * table doesn't move a tournament in progress. Describe gathers the results into the record for
 * the game.
 */
#include "services/tournaments/schedule.h"

#include "engine/base/text.h"

namespace {

constexpr double kLateScoresSeconds = 300;  // for matches that began shortly before the end

constexpr Sql kDatesSchema = R"(
  CREATE TABLE IF NOT EXISTS cup_dates (cup INTEGER PRIMARY KEY, starts INTEGER NOT NULL, ends INTEGER NOT NULL);
)";

std::optional<int> NumberAfter(std::string_view id, std::string_view prefix) {
  if (!id.starts_with(prefix)) return {};
  const std::string_view digits = id.substr(prefix.size());
  // A sign or space is refused: with the prefix t-, the id t-12 gives 12 and t--1 gives nothing.
  // Numbers from ids are thus never negative, which PlanOf needs for its index.
  const bool isPlain = std::all_of(digits.begin(), digits.end(), [](char c) { return c >= '0' && c <= '9'; });
  return isPlain ? ToInt(digits) : std::nullopt;
}

}

void TournamentTable::StartEvery(int minutes) {
  // For 10 minutes, days is about 0.0069, and the pause of one minute leaves 9 to play. With 1
  // minute or less, no time would be left.
  days = minutes / 1440.0;
  pauseHours = 1 / 60.0;
}

TournamentSchedule::TournamentSchedule(Database& data, const TournamentTable& table, const Clock& clock)
    : data_(data), table_(table), clock_(clock) {
  data.Tables(kDatesSchema);
}

std::optional<int> TournamentSchedule::Running() const {
  const double past = (clock_.Utc() - table_.firstStart).TotalDays();
  // Times before the first start must be sorted out before the cast, which rounds toward 0: half a
  // day early would otherwise count as tournament 0.
  if (table_.plans.empty() || past < 0) return {};
  // With a tournament every 7 days, 16.5 days give number 2. In the pause at its end, the next
  // line returns nothing.
  const int number = static_cast<int>(past / table_.days);
  return clock_.Utc() < Planned(number).end ? std::optional(number) : std::nullopt;
}

std::optional<int> TournamentSchedule::Upcoming() const {
  if (table_.plans.empty()) return {};
  const double past = (clock_.Utc() - table_.firstStart).TotalDays();
  return past < 0 ? 0 : static_cast<int>(past / table_.days) + 1;
}

std::optional<int> TournamentSchedule::FromId(std::string_view tournamentId) const {
  const auto number = NumberAfter(tournamentId, "t-"), last = Upcoming();
  // Refuses tournaments after the upcoming one, although PlanOf and Planned would answer for them.
  // FromMatchId has no such limit.
  return number && last && *number <= *last ? number : std::nullopt;
}

std::optional<int> TournamentSchedule::FromMatchId(std::string_view matchId) {
  return NumberAfter(matchId, "m-");
}

TournamentSchedule::Dates TournamentSchedule::Planned(int number) const {
  const auto startOf = [this](int one) { return table_.firstStart + TimeSpan::FromDays(table_.days * one); };
  return {startOf(number), startOf(number + 1) - TimeSpan::FromHours(table_.pauseHours)};
}

TournamentSchedule::Dates TournamentSchedule::DatesOf(int number) const {
  auto row = data_.Read("SELECT starts, ends FROM cup_dates WHERE cup = ?", number);
  if (!row.Next()) return Planned(number);
  return {DateTime::FromUnixMilliseconds(row.Int64(0)), DateTime::FromUnixMilliseconds(row.Int64(1))};
}

void TournamentSchedule::KeepDates(int number) {
  const Dates dates = Planned(number);
  // ?4 is the current time. Stored dates are replaced unless the tournament is running by them:
  // dates from 100 to 200 stay at time 150, but are replaced at 250.
  data_.Run(R"(INSERT INTO cup_dates VALUES (?, ?, ?)
               ON CONFLICT DO UPDATE SET starts = excluded.starts, ends = excluded.ends
               WHERE NOT (starts <= ?4 AND ?4 < ends))",
            number, dates.start.UnixMilliseconds(), dates.end.UnixMilliseconds(),
            clock_.Utc().UnixMilliseconds());
}

bool TournamentSchedule::IsOver(int number) const {
  return clock_.Utc() >= DatesOf(number).end;
}

bool TournamentSchedule::TakesScores(int number) const {
  const Dates dates = DatesOf(number);
  // During the extra 300 seconds IsOver is true as well, so awards have to wait until this turns
  // false, not just for the end.
  return clock_.Utc() >= dates.start && clock_.Utc() < dates.end + TimeSpan::FromSeconds(kLateScoresSeconds);
}

const TournamentTable::Plan& TournamentSchedule::PlanOf(int number) const {
  // The plans take turns: with 3 of them, tournament 7 gets plan 1. At least one is required.
  // Adding or removing plans also changes which plan, and so which prizes, earlier tournaments
  // have.
  return table_.plans[number % table_.plans.size()];
}

std::string TournamentSchedule::PrizeId(int number, std::size_t place) const {
  return Format("p-{0}-{1}", number, place + 1);
}

GameOn::Tournament TournamentSchedule::Describe(int number) const {
  const TournamentTable::Plan& plan = PlanOf(number);
  GameOn::Tournament tournament;
  tournament.tournamentId = IdOf(number);
  tournament.title = "[RELEASE]" + plan.name;
  tournament.subtitle = plan.subtitle;
  tournament.description = plan.description;
  tournament.metadata =
      JsonText(Json{{"unlockedUniverses", plan.unlockedUniverses}, {"gameMode", plan.gameMode}});
  const Dates dates = DatesOf(number);
  tournament.dateStart = dates.start.UnixMilliseconds();
  tournament.dateEnd = dates.end.UnixMilliseconds();
  // An empty optional equals no number, so nothing can be entered during a pause.
  tournament.canEnter = number == Running();
  tournament.matchesPerPlayer = 1;
  tournament.playerAttemptsPerMatch = tournament.playersPerMatch = table_.attempts;
  tournament.winType = "HIGHEST";
  tournament.scoreType = "CUMULATIVE";
  for (std::size_t i = 0; i < plan.prizes.size(); ++i) {
    const auto& prize = plan.prizes[i];
    tournament.prizeBundles.push_back(
        {{}, {}, {PrizeId(number, i)}, prize.rankFrom, prize.rankTo, prize.container});
  }
  return tournament;
}
