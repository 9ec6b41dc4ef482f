// If a server is killed between a match and its report, the next server still knows who was in the room.
#include "services/room_stays.h"

#include "engine/storage/files.h"
#include "tests/support/world_test.h"

namespace {

using RoomStaysTest = WorldTest;

TEST_F(RoomStaysTest, SurviveARestart) {
  constexpr double kMost = 300, kDay = 86400;
  const Files::Path file = Files::PlayerFolder() / "stays.json";
  RoomStays stays(kMost, file);
  for (const char* player : {"ann", "bob", "eve"}) stays.Entered(player, 0);
  stays.Left("eve", 200);
  stays.Write(200);
  stays.Left("bob", kDay);
  EXPECT_TRUE(stays.Take("bob", 260, kDay));
  stays.Write(kDay);

  RoomStays next(kMost, file);
  EXPECT_EQ(next.Seconds("ann", 0), kMost);
  EXPECT_EQ(next.Seconds("bob", 0), 40);
  EXPECT_EQ(next.Seconds("eve", 0), 0) << "that was yesterday";

  Files::Write(file, "[{\"account\":5}]");
  EXPECT_EQ(RoomStays(kMost, file).Seconds("ann", 0), 0);
}

}
