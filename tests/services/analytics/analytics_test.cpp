/*
 * Sends events and reads the log file they are written to, which must stay small and keep the
 * newest event whole.
 */
#include "services/analytics/analytics.h"

#include <filesystem>

#include "engine/storage/files.h"
#include "tests/support/world_test.h"

namespace {

class AnalyticsTest : public WorldTest {};

TEST_F(AnalyticsTest, TheLogIsLimitedToTheNewestEvents) {
  const auto log = Files::PlayerFolder() / "analytics.log";
  const std::string longName(10000, 'x');
  // These names alone make a million characters, so the log has to drop old events to stay below
  // its limit.
  for (int i = 0; i < 100; ++i) EXPECT_EQ(Analytics::SendEvent(longName), AnalyticsResult::Success);
  EXPECT_EQ(Analytics::SendEvent("last", {{"level", 3}}), AnalyticsResult::Success);
  const auto text = Files::Read(log);
  ASSERT_TRUE(text);
  EXPECT_LT(text->size(), 300000u);
  EXPECT_THAT(*text, testing::EndsWith(R"("event":"last","parameters":{"level":3}})"
                                       "\n"));

  // A refused event must not be written.
  Analytics::AnswerWith(AnalyticsResult::TooManyRequests);
  EXPECT_EQ(Analytics::SendEvent("more"), AnalyticsResult::TooManyRequests);
  EXPECT_EQ(Files::Read(log), text);
}

}
