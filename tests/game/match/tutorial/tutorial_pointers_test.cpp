// The markers of the tutorial, on a screen of 1920 x 1080.
#include "game/match/tutorial/tutorial_pointers.h"

#include "engine/picture/camera.h"
#include "engine/scene/find.h"
#include "engine/scene/template.h"
#include "engine/ui/canvas.h"
#include "engine/ui/widgets.h"
#include "game/framework/core/app_controller.h"
#include "tests/support/world_test.h"

namespace {

// The pointers project their target through the player's camera and are placed on a canvas, so
// both are made here. The camera stays where it was created and looks along z, so the targets'
// coordinates are also their places relative to the player.
class TutorialPointersTest : public WorldTest {
 protected:
  TutorialPointersTest() {
    eye.Add<Camera>();
    AppController::Instance()->SetPlayerCamera(eye.Get<Camera>());
    screen.Add<Canvas>();
  }
  Image& AddPicture() {
    auto& picture = Child<Image>(screen, "Picture");
    // Anchored to the centre, the position is the distance from the middle of the screen: the
    // edges are at 960 and 540 units.
    picture.place = {Anchor::Center, {}, {10, 10}};
    return picture;
  }
  // These are created before the body of the constructor runs, which already adds components to
  // them.
  SceneObject &eye = Create("Eye"), &screen = Create("Screen"), &target = Create("Target");
};

TEST_F(TutorialPointersTest, APointerAtTheEdgeShowsTargetsOutOfView) {
  Image& picture = AddPicture();
  auto& pointer = picture.Owner().Add<OffScreenTargetCanvas>();
  pointer.SwitchTarget(&target);
  struct Case {
    Vec3 target;
    bool shown;
    Vec2 place;
    float turn;  // rotation of an arrow that points upwards
  };
  // A target in view needs no pointer. For one out of view, the pointer goes from the middle
  // towards it until it meets an edge. The target at {90, 0, 10} is 84 degrees to the right, so
  // the arrow stands at x = 960 and is turned by -90 degrees. Towards {90, 90, 10} it moves
  // diagonally and stops at y = 540, with x = 540 too.
  for (const Case& one : {Case{{0, 0, 10}, false, {}, 0},
                          {{90, 0, 10}, true, {960, 0}, -90},
                          {{-90, 0, 10}, true, {-960, 0}, 90},
                          {{0, 90, 10}, true, {0, 540}, 0},
                          {{90, 90, 10}, true, {540, 540}, -45},  // the arrow reaches the top edge first
                          {{3, 0, -10}, true, {960, 0}, -90}}) {  // behind the player, slightly to the right
    target.SetPosition(one.target);
    PlayFrame();
    EXPECT_EQ(pointer.IsShown(), one.shown);
    if (!one.shown) continue;
    EXPECT_NEAR(glm::distance(picture.place.position, one.place), 0, 0.5f);
    // Compares the angles as directions, because -90 degrees may also be read back as 270.
    EXPECT_NEAR(DeltaAngle(picture.Owner().LocalEulerAngles().z, one.turn), 0, 0.1f);
  }
  target.SetPosition({0, 90, 10});
  // Limits the height of the pointer: it would stand at 540 for this target, but now stops at 300.
  pointer.highest = 300;
  PlayFrame();
  EXPECT_NEAR(picture.place.position.y, 300, 0.5f);
  pointer.SwitchTarget(nullptr);
  PlayFrame();
  EXPECT_FALSE(pointer.IsShown());
}

TEST_F(TutorialPointersTest, DistantTargetsInViewAreMarked) {
  Image& picture = AddPicture();
  auto& mark = picture.Owner().Add<OnScreenTargetCanvas>();
  // The mark hides its picture as soon as it is added, before it has a target.
  EXPECT_FALSE(picture.Enabled());
  mark.SwitchTarget(&target);
  // The mark is hidden for targets that are too close or too far aside: the limits lie between 4.9
  // and 6 m and between 53 and 63 degrees.
  for (const auto& [place, shown] : {std::pair{Vec3(0, 0, 6), true},
                                     {Vec3(0, 0, 4.9f), false},
                                     {Vec3(8, 0, 6), true},    // 53 degrees
                                     {Vec3(12, 0, 6), false},  // 63 degrees
                                     {Vec3(0, 0, -20), false}}) {
    target.SetPosition(place);
    PlayFrame();
    EXPECT_EQ(picture.Enabled(), shown) << place.x << ", " << place.z;
  }
  target.SetPosition({0, 0, 10});
  // The offset is added in the world, not on the screen. One metre upwards must raise the mark
  // without moving it sideways.
  mark.SetOffset({0, 1, 0});
  PlayFrame();
  EXPECT_NEAR(picture.place.position.x, 0, 0.1f);
  EXPECT_GT(picture.place.position.y, 50);
  // The mark isn't told that its target is gone, so it has to notice this itself instead of using
  // a dead object.
  DestroyNow(&target);
  PlayFrame();
  EXPECT_FALSE(picture.Enabled());
}

TEST_F(TutorialPointersTest, TheMenuPointsToBattleOncePopupsAreClosed) {
  // The names given to the copies are those by which the test finds them under the buttons later.
  Template::Register("Usual", [](SceneObject& root) { root.name = "usual"; });
  Template::Register("Special", [](SceneObject& root) { root.name = "special"; });
  auto& guide = screen.Add<CutScene_TutorUI>();
  guide.LookAtMeButton = Resources::Load<Template>("Usual");
  guide.LookAtMeButtonSpecial = Resources::Load<Template>("Special");
  SceneObject &first = screen.AddChild("First"), &second = screen.AddChild("Second"),
              &popup = screen.AddChild("Popup");
  // The second button is in both lists, and the special marker is expected on it.
  guide.GoInBattleGroundButton = {&first, &second};
  guide.SpecGoInBattleGroundButton = {&second};
  guide.BlockPopup = {&popup};
  // Starts in the part that waits for the popup. As long as it is open, no button may be marked.
  guide._cutScenePart = CutScene_TutorUI::CutScenePart::Part_WeitCloseNamePopup;
  guide.AfterStart();
  PlayFrame();
  const auto shown = [](const SceneObject& button, const char* name) {
    // A marker that hasn't been created yet counts as not shown.
    return button.FindChild(name) && button.FindChild(name)->Active();
  };
  EXPECT_FALSE(shown(first, "usual"));
  popup.SetActive(false);
  PlayFrame();
  EXPECT_TRUE(shown(first, "usual"));
  EXPECT_TRUE(shown(second, "special"));
}

}
