/*
 * Gives NextDay a fixed time and a table of earlier requests, and compares the day of the gift
 * that follows. A gift is due from 24 hours on. Before 48 hours it continues the series, later it
 * begins again with day 1.
 */
#include "game/menu/welcome/daily_bonus.h"

#include <gtest/gtest.h>

namespace {

TEST(DailyBonusTest, TheSeriesContinuesDailyAndRestartsAfterAGap) {
  // Too large for an int, as all times from January 2038 on.
  constexpr std::int64_t kHour = 3600, kNow = 4'000'000'000;
  struct {
    const char* when;
    std::int64_t lastRequest;
    int lastDay, day;  // 0: no gift yet
  } cases[]{
      {"the first gift", 0, 0, 1},
      {"an hour too early", kNow - 23 * kHour, 3, 0},
      {"a day later", kNow - 24 * kHour, 3, 4},
      {"just in time", kNow - 48 * kHour + 1, 3, 4},
      {"a day was left out", kNow - 48 * kHour, 3, 1},
      {"behind the last day", kNow - 30 * kHour, 14, 1},
      {"stored by a clock that was ahead", kNow + kHour, 3, 1},
  };
  for (const auto& one : cases) {
    const auto next = PopupDailyBonusController::NextDay({one.lastRequest, one.lastDay}, kNow);
    // No gift counts as day 0. A gift must carry the present time, from which the next wait is
    // measured.
    EXPECT_EQ(next ? next->Day : 0, one.day) << one.when;
    EXPECT_EQ(next ? next->TimeLastRequest : kNow, kNow) << one.when;
  }
}

}
