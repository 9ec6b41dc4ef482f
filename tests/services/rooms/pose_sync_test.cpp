// Tests how other players' objects move between messages.
#include "services/rooms/pose_sync.h"

#include "tests/support/world_test.h"

namespace {

// Feeds positions to a PoseSync as if they came from the network and compares what it shows with
// what it received. Hear delivers one position, and playing frames in between lets the shown one
// follow. The sync has to be enabled first, or it takes no part in the stream.
class PoseSyncTest : public WorldTest {
 protected:
  void Hear(Vec3 position) {
    const Values values{position};
    StreamReader in(values);
    EXPECT_TRUE(sync.Read(in));
  }
  PoseSync<Vec3> sync;
};

TEST_F(PoseSyncTest, MovesSmoothlyButJumpsOverLongDistances) {
  sync.enabled = true;
  Hear(Vec3(10, 0, 0));
  EXPECT_EQ(sync.Shown(), Vec3(10, 0, 0));
  Play(0.2f);
  Hear(Vec3(12, 0, 0));  // 0.2 s after the first message
  EXPECT_EQ(sync.Shown(), Vec3(10, 0, 0));
  Play(0.1f);
  // A move takes twice the time since the previous message: 0.1 of 0.4 s covers a quarter of the 2
  // units.
  EXPECT_NEAR(sync.Shown().x, 10.5, 0.01);
  EXPECT_EQ(sync.Received().x, 12);
  Hear(Vec3(10, 0, 0));  // moves there from the shown position, now within 0.2 s
  Play(0.06f);
  EXPECT_NEAR(sync.Shown().x, 10.35, 0.01);
  Play(1);
  EXPECT_EQ(sync.Shown().x, 10);
  Hear(Vec3(15, 0, 0));
  EXPECT_EQ(sync.Shown().x, 15);
}

TEST_F(PoseSyncTest, KeepsMovingAfterALostMessage) {
  constexpr float kSpeed = 10;
  sync.enabled = true;
  float shown = 0;
  for (int frame = 0; frame < 60; ++frame) {
    const float time = 0.02f * static_cast<float>(frame);
    if (frame % 3 == 0 && frame != 30) Hear(Vec3(time * kSpeed, 0, 0));
    // The message of frame 30 is missing, yet each later frame must still advance by 0.08, which
    // is 40% of full speed.
    const float least = frame > 15 ? 0.02f * kSpeed * 0.4f : 0;
    EXPECT_GE(sync.Shown().x - shown, least) << frame;
    shown = sync.Shown().x;
    PlayFrame();
  }
}

TEST_F(PoseSyncTest, DisabledPartsAreLeftOutOfTheStream) {
  StreamWriter out;
  sync.Write(out, Vec3(1));
  EXPECT_TRUE(out.Written().empty());
  StreamReader in(out.Written());
  EXPECT_TRUE(sync.Read(in));
}

}
