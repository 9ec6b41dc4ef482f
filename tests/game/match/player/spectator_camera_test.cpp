/*
 * Checks that the spectator's camera flies along its own axes and that opposite keys cancel out.
 */
#include "game/match/player/spectator_camera.h"

#include "engine/input/input.h"
#include "engine/scene/find.h"
#include "tests/support/world_test.h"

namespace {

class SpectatorCameraTest : public WorldTest {};

TEST_F(SpectatorCameraTest, FliesWhereItLooksFasterWithShift) {
  SceneObject& eye = Create("Eye");
  eye.SetEulerAngles({0, 90, 0});
  eye.Add<kv_SpectatorCamera>();
  for (const Key key : {Key::W, Key::D, Key::E, Key::RightShift}) Input::FeedKey(key, true);
  Play(1);
  // Turned by 90 degrees, forward is +x and right is -z. With Shift the camera covers 40 m a
  // second along each axis.
  EXPECT_LT(Distance(eye.Position(), {40, 40, -40}), 0.1f);
  for (const Key key : {Key::S, Key::Q, Key::A}) Input::FeedKey(key, true);  // these cancel the other keys
  Play(1);
  EXPECT_LT(Distance(eye.Position(), {40, 40, -40}), 0.1f);
}

}
