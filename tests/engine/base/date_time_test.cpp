/*
 * Checks that dates survive writing, reading, comparing, formatting and clamping while a shared
 * clock stands still at a known moment. The fixture installs this clock before a test and takes it
 * away afterwards, so conversions between local time and UTC use its offset of three hours and not
 * the zone of the machine.
 */
#include <gtest/gtest.h>

#include "engine/base/clock.h"

namespace {

using Kind = DateTime::Kind;

struct Dates : testing::Test {
  SetClock clock{DateTime(2024, 5, 6, 22, 30, 0, Kind::Utc), TimeSpan::FromHours(3)};
  Dates() { Clock::SetShared(&clock); }
  // Runs before the member clock is destroyed, so the shared pointer isn't left referring to a
  // dead clock.
  ~Dates() override { Clock::SetShared(nullptr); }
};

TEST_F(Dates, AreWrittenAndReadAsIsoText) {
  const struct {
    DateTime date;
    std::string_view text;
  } cases[] = {
      {DateTime(), "0001-01-01T00:00:00"},
      {DateTime(2024, 2, 29, 7, 8, 9, Kind::Utc), "2024-02-29T07:08:09Z"},
      {DateTime(2024, 2, 29, 7, 8, 9) + TimeSpan::FromMilliseconds(250), "2024-02-29T07:08:09.25"},
      {DateTime(9999, 12, 31, 23, 59, 59), "9999-12-31T23:59:59"},
  };
  for (const auto& [date, text] : cases) {
    EXPECT_EQ(date.ToIso(), text);
    const auto read = DateTime::FromIso(text);
    ASSERT_TRUE(read) << text;
    EXPECT_EQ(*read, date);
    // Equality ignores the kind, so the kind needs its own check.
    EXPECT_EQ(read->GetKind(), date.GetKind());
  }
  EXPECT_EQ(DateTime(2024, 5, 7, 1, 0, 0, Kind::Local).ToIso(), "2024-05-06T22:00:00Z");
  EXPECT_EQ(DateTime::FromIso("2024-05-07T01:00:00+03:00")->ToIso(), "2024-05-06T22:00:00Z");
  EXPECT_EQ(DateTime::FromIso("2024-05-07"), DateTime(2024, 5, 7));
  for (const auto text : {"", "2024", "2023-02-29", "2024-13-01", "0000-01-01", "2024-05-07T25:00:00",
                          "2024-05-07T01:00", "2024-05-07T01:00:00.Z", "2024-05-07T01:00:00Zz", "07.05.2024"})
    EXPECT_FALSE(DateTime::FromIso(text)) << text;
}

TEST_F(Dates, CompareAndSubtractWithoutConvertingTimeZones) {
  EXPECT_EQ(clock.Local().ToText("yyyy-MM-dd_hh-mm-ss"), "2024-05-07_01-30-00");
  // The readings themselves are subtracted: 01:30 on May 7 minus 22:30 on May 6 is 3 hours,
  // although both are the same instant.
  EXPECT_EQ((clock.Local() - clock.Utc()).TotalHours(), 3);
  EXPECT_GT(clock.Local(), clock.Utc());
  EXPECT_EQ(clock.Local().ToUtc(), clock.Utc());
  EXPECT_EQ(clock.Utc().ToLocal(), clock.Local());
}

TEST_F(Dates, AreFormattedAndSplitIntoParts) {
  const DateTime date = DateTime(2024, 12, 31, 12, 5, 59);
  EXPECT_EQ(date.ToText("yyyy-MM-dd_hh-mm-ss"), "2024-12-31_12-05-59");
  EXPECT_EQ(DateTime(2024, 1, 1, 0, 5, 0).ToText("yy d.M. hh HH H"), "24 1.1. 12 00 0");
  // This is 1 day, 1 hour, 1 minute and 1.5 seconds, negated. Parts are cut towards zero, so the
  // seconds are -1 and not -2.
  const TimeSpan span = -TimeSpan::FromSeconds(90061.5);
  EXPECT_EQ(span.Days(), -1);
  EXPECT_EQ(span.Hours(), -1);
  EXPECT_EQ(span.Minutes(), -1);
  EXPECT_EQ(span.Seconds(), -1);
}

TEST_F(Dates, ConvertToAndFromUnixTime) {
  EXPECT_EQ(DateTime::FromUnixSeconds(1'700'000'000).ToIso(), "2023-11-14T22:13:20Z");
  EXPECT_EQ(DateTime::FromUnixMilliseconds(1'700'000'000'250).UnixMilliseconds(), 1'700'000'000'250);
  // A date without a kind counts as UTC here; the clock's three hours aren't subtracted.
  EXPECT_EQ(DateTime(1969, 12, 31).UnixSeconds(), -86400);
}

TEST_F(Dates, AreClamped) {
  const DateTime last(9999, 12, 31, 23, 59, 59), first;
  EXPECT_EQ(first - TimeSpan::FromDays(1), first);
  EXPECT_EQ((last + TimeSpan::FromDays(1e300)).Year(), 9999);
  EXPECT_EQ(DateTime::FromUnixSeconds(-1e300), first);
  EXPECT_EQ(DateTime::FromUnixMilliseconds(std::numeric_limits<std::int64_t>::max()).Year(), 9999);
  // Parts are clamped one by one and don't carry over: day 31 becomes 28, hour 24 becomes 23 and
  // second -1 becomes 0.
  EXPECT_EQ(DateTime(2023, 2, 31, 24, 0, -1), DateTime(2023, 2, 28, 23, 0, 0));
  EXPECT_EQ(TimeSpan::FromSeconds(std::nan("")), TimeSpan());
  EXPECT_GT(-TimeSpan::FromDays(-1e300), TimeSpan());
}

}
