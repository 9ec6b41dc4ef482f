/*
 * Checks how the view follows the touch pad, turns by itself and dips after a landing. As in a
 * real avatar, the body turns sideways and the eyes, its child, up and down, each with its own
 * component. Look raises one event for both, and each uses the axis it was given.
 */
#include "game/match/player/mouse_look.h"

#include "game/framework/core/app_controller.h"
#include "game/framework/core/virtual_input.h"
#include "game/match/event_handler.h"
#include "game/match/player/delay_smooth.h"
#include "tests/support/world_test.h"

namespace {

using Axes = kv_MouseLook::RotationAxes;

class MouseLookTest : public WorldTest {
 protected:
  kv_MouseLook& AddLook(SceneObject& object, Axes axes) {
    auto& look = object.Add<kv_MouseLook>();
    look.axes = axes;
    return look;
  }
  static void Look(float horizontal, float vertical) {
    CrossPlatformInputManager::updateTouchPad.Raise(horizontal, vertical);
  }
  float Yaw() const { return body.LocalEulerAngles().y; }
  // Angles come as 0 to 360, so looking up by 20 degrees reads 340; DeltaAngle makes it -20 and
  // the sign is turned.
  float Pitch() const { return -DeltaAngle(0, eyes.LocalEulerAngles().x); }  // positive when looking up

  // The order matters: members are initialised from top to bottom, and each line uses objects made
  // above it.
  SceneObject& body = Create("Body");
  SceneObject& eyes = body.AddChild("Eyes");
  kv_MouseLook& yaw = AddLook(body, Axes::MouseX);
  kv_MouseLook& pitch = AddLook(eyes, Axes::MouseY);
};

}

TEST_F(MouseLookTest, FollowsTheSettings) {
  PlayFrame();
  // One unit turns the view by 4 degrees. The 50 below would add 200, but the pitch stops at 60.
  Look(2, 5);
  EXPECT_NEAR(Yaw(), 8, 0.01f);
  EXPECT_NEAR(Pitch(), 20, 0.01f);
  Look(0, 50);
  EXPECT_NEAR(Pitch(), 60, 0.01f);
  AppController::Instance()->Model()->InputSettings().SetInvAxisX(true);
  Look(1, 0);
  EXPECT_NEAR(Yaw(), 4, 0.01f);
}

TEST_F(MouseLookTest, TurnsAroundWithinHalfASecond) {
  PlayFrame();
  yaw.LookAt(180);
  PlayFrame();
  Look(10, 0);  // ignored while the view is turning
  Play(0.5f);
  EXPECT_NEAR(Yaw(), 180, 0.01f);
}

TEST_F(MouseLookTest, CanTurnToAPositionAndContinueFromThere) {
  struct Case {
    Vec3 place;
    float yaw, pitch;
  };
  PlayFrame();
  // In the last case the direction is about 79 degrees up, which is again limited to 60.
  for (const Case& target :
       {Case{{5, 0, 0}, 90, 0}, {{5, 5, 0}, 90, 45}, {{0, -5, -5}, 180, -45}, {{1, 5, 0}, 90, 60}}) {
    yaw.LookAt(target.place);
    Play(0.6f);
    pitch.LookAt(target.place);
    Play(0.6f);
    // An empty movement must keep the angles reached, not return to those from before the turn.
    Look(0, 0);
    EXPECT_NEAR(Yaw(), target.yaw, 0.1f);
    EXPECT_NEAR(Pitch(), target.pitch, 0.1f);
  }
}

TEST_F(MouseLookTest, ALandingDipsTheViewForAMoment) {
  SceneObject& sway = eyes.AddChild("Sway");
  sway.Add<kv_DelaySmooth>();
  PlayFrame();
  kv_EventHandler::OnSmallImpactEvent();
  Play(0.14f);
  // About 3 degrees downwards.
  EXPECT_LT(sway.Forward().y, -0.05f);
  Play(3);
  EXPECT_NEAR(Angle(sway.LocalRotation(), kNoTurn), 0, 0.1f);
}
