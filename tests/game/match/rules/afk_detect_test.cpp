/*
 * Checks that a player without input is warned after about 30 s and taken out of the room after
 * about 40, while activity prevents both.
 */
#include "game/match/rules/afk_detect.h"

#include "engine/input/input.h"
#include "engine/scene/find.h"
#include "engine/ui/frame_label.h"
#include "services/panels/panel.h"
#include "tests/game/match/room_test.h"

namespace {

using AfkDetectTest = RoomTest;

TEST_F(AfkDetectTest, IdlePlayersAreWarnedAndRemoved) {
  MeetInRoom(true);
  Create("match").Add<kv_AFKDectect>();
  const auto playWith = [](const auto& input) {
    // 41 s are longer than an idle player may stay, so being in the room afterwards shows that the
    // input counted.
    for (int second = 0; second < 41; ++second) {
      input();
      Play(1);
    }
    return Rooms::InRoom();
  };
  // Each of these counts as activity of the player.
  EXPECT_TRUE(playWith([] { Input::FeedPointer({Input::PointerPosition().x + 1, 0}); }));
  // During a match, the pointer itself stays in place.
  EXPECT_TRUE(playWith([] { Input::FeedMouseMovement({1, 0}); }));
  Input::FeedKey(Key::W, true);
  EXPECT_TRUE(playWith([] {}));
  Input::FeedKey(Key::W, false);

  Play(29);
  EXPECT_TRUE(FrameLabels().empty());
  Play(2);
  EXPECT_FALSE(FrameLabels().empty());
  EXPECT_TRUE(Rooms::InRoom());
  EXPECT_FALSE(Panel::Top());
  // The service doesn't answer while the limit passes, so leaving takes a while. The message must
  // still appear just once.
  isSlow = true;
  Play(10);
  isSlow = false;
  Play(0.1f);
  EXPECT_FALSE(Rooms::InRoom());
  ASSERT_TRUE(Panel::Top()) << "players who were away need a message that says why they are in the menu";
  Panel::Top()->Choose(0);
  Play(0.1f);
  EXPECT_FALSE(Panel::Top()) << "the message must appear only once";
}

}
