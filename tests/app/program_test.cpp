/*
 * Passes single values of the cup switch to the reader and checks that a refused one is explained
 * on stderr, while the shortest accepted length, 20 minutes, is stored silently.
 */
#include "app/program.h"

#include <gmock/gmock.h>

namespace {

TEST(ProgramTest, ACupThatNobodyCouldPlayInIsRefusedWithTheReason) {
  int minutes = 0;
  const auto says = [&minutes](std::string value) {
    std::string name = "--cup";
    std::array arguments{name.data(), value.data()};
    testing::internal::CaptureStderr();
    const bool isRead = ReadSwitches(arguments, {CupSwitch(minutes)}, "");
    const std::string said = testing::internal::GetCapturedStderr();
    // Success and silence must go together, for good and bad values alike.
    EXPECT_EQ(isRead, said.empty());
    return said;
  };
  for (const char* value : {"19", "-30", "soon", ""})
    EXPECT_THAT(says(value), testing::HasSubstr("20 minutes"));
  EXPECT_EQ(says("20"), "");
  EXPECT_EQ(minutes, 20);
}

}
