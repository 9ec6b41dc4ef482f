// The small components that scenes use.
#include "engine/input/input.h"
#include "engine/physics/colliders.h"
#include "engine/physics/rigid_body.h"
#include "engine/picture/camera.h"
#include "engine/picture/effects.h"
#include "engine/scene/find.h"
#include "engine/scene/template.h"
#include "game/framework/core/virtual_input.h"
#include "game/framework/scene/helpers/flock_roaming_area.h"
#include "game/framework/scene/helpers/looks.h"
#include "game/framework/scene/helpers/movements.h"
#include "game/framework/scene/helpers/triggers.h"
#include "game/framework/scene/tools/test_cameras.h"
#include "tests/support/world_test.h"

namespace {

class SceneHelpersTest : public WorldTest {
 protected:
  SceneObject& object = Create("Object");
};

TEST_F(SceneHelpersTest, ALockedObjectAndItsChildrenKeepTheirPoses) {
  SceneObject& child = object.AddChild("Child");
  auto& lock = object.Add<LockTransform>();
  const auto move = [&](float x) {
    child.SetPosition({x, 0, 0});
    PlayFrame();
    return child.Position().x;
  };
  EXPECT_EQ(move(1), 1);
  lock.Lock = true;
  // The lock needs a frame in which it sees the child at 1. The move to 2 is then undone in the
  // following frame.
  PlayFrame();
  EXPECT_EQ(move(2), 1);
  lock.Lock = false;
  EXPECT_EQ(move(3), 3);
  // A second lock must hold the pose of this moment, 3, and not the 1 remembered from the first
  // lock.
  lock.Lock = true;
  PlayFrame();
  EXPECT_EQ(move(4), 3);
}

TEST_F(SceneHelpersTest, ATriggerReactsOnlyToItsTag) {
  object.Add<BoxCollider>().trigger = true;
  SceneObject& door = Create("Door");
  int opened = 0;
  door.Add<NamedOperations>().At("Open").Add([&] { ++opened; });
  auto& trigger = object.Add<TriggerEnter>();
  trigger.TargetSendMessage = &door;
  trigger.Message = "Open";
  trigger.destroy = true;
  // The reference becomes empty when the object is destroyed, which shows whether the trigger
  // removed itself after firing.
  const Ref<SceneObject> kept(&object);
  // The trigger's tag is left at its default. The checks at the start of the second round prove
  // that the visitor tagged "Enemy" neither sent the message nor destroyed the trigger; only the
  // one tagged "Player" does both.
  for (const char* tag : {"Enemy", "Player"}) {
    EXPECT_TRUE(kept);
    EXPECT_EQ(opened, 0);
    SceneObject& visitor = Create("Visitor");
    visitor.tag = tag;
    visitor.Add<SphereCollider>();
    visitor.Add<RigidBody>().kinematic = true;
    Play(0.1f);
  }
  EXPECT_EQ(opened, 1);
  EXPECT_FALSE(kept);
}

TEST_F(SceneHelpersTest, TexturesOfASequenceAreShownInOrder) {
  const auto picture = [] { return std::make_shared<Texture>(1, 1, Color::White); };
  auto& renderer = object.Add<MeshRenderer>();
  renderer.SetMaterial(std::make_shared<Material>());
  auto& book = object.Add<SceneHelpers::Sequence>();
  book.WeitTime = 0.11f;
  // The slot without textures must be tolerated. It adds no digit to the text below.
  book.sequence = {{"_A", {picture(), picture(), picture()}}, {"_B", {picture(), picture()}}, {"_None", {}}};
  std::string shown;
  // Each round lasts slightly longer than WeitTime, so it shows one change. The digits come in
  // pairs, _A before _B: 00, 11, 20, 11, 20. In the third round _A shows picture 2 while _B is
  // back at 0, and both go on with 1, so _A doesn't return to its picture 0.
  for (int i = 0; i < 5; ++i) {
    Play(0.12f);
    for (const auto& [slot, textures] : book.sequence) {
      const auto now = std::ranges::find(textures, renderer.OwnMaterial()->GetTexture(slot));
      if (!textures.empty()) shown += std::to_string(now - textures.begin());
    }
  }
  EXPECT_EQ(shown, "0011201120");  // the second animation is shorter, so the frame number starts again
}

TEST_F(SceneHelpersTest, EachCopyGetsARandomTint) {
  std::set<int> reds;
  for (int i = 0; i < 5; ++i) {
    SceneObject& copy = Create("Copy");
    // The copy is inactive until its mesh and ChannelMask are set, because the tint is applied on
    // activation and is checked without playing a frame.
    copy.SetActive(false);
    auto& renderer = copy.Add<MeshRenderer>();
    renderer.mesh = Mesh::UnitBox();
    copy.Add<VertexColor>().ChannelMask = 2;
    copy.SetActive(true);
    const auto& colors = renderer.mesh->Colors();
    // One tint covers the whole mesh, so all vertices have the colour of the first one.
    EXPECT_EQ(std::ranges::count(colors, colors[0]), std::ssize(colors));
    EXPECT_EQ(colors[0].a, 172);
    reds.insert(colors[0].r);
  }
  // Five random tints may coincide now and then, so three different reds are enough.
  EXPECT_GT(reds.size(), 2u);
  // The unit box is shared by other objects. Tinting has to work on a copy of the mesh, or this
  // one would change too.
  EXPECT_EQ(Mesh::UnitBox()->Colors()[0].a, 255);
}

TEST_F(SceneHelpersTest, WithoutColoursAnObjectKeepsItsMaterial) {
  const auto own = std::make_shared<Material>(), drawn = std::make_shared<Material>();
  // The first round offers no materials and must leave the renderer's own one in place. The second
  // offers just one, which makes the random choice predictable.
  for (const Renderer::Materials& choice : {Renderer::Materials{}, {drawn}}) {
    SceneObject& piece = Create("Piece");
    auto& renderer = piece.Add<MeshRenderer>();
    renderer.SetMaterial(own);
    auto& lot = piece.Add<RandomMaterial>();
    lot.targetRenderer = &renderer;
    lot.materials = choice;
    PlayFrame();
    EXPECT_EQ(renderer.SharedMaterial(), choice.empty() ? own : drawn);
  }
}

TEST_F(SceneHelpersTest, BirdsAppearOnceTheirNumberIsSet) {
  auto& area = object.Add<FlockRoamingArea>();
  area.SetChildAmount(3);  // ignored, because there is no template yet
  area.FlockBehaviour = {std::make_shared<Template>([](SceneObject& root) { root.Add<BirdFlock>(); })};
  area.AreaSize = {4, 5, 6};
  // This call creates the flock and passes on the number and the area, so the template and
  // AreaSize have to be set before it. The ignored call above must not lead to a second flock.
  area.SetChildAmount(7);
  ASSERT_EQ(BirdFlock::All().size(), 1u);
  EXPECT_EQ(BirdFlock::All()[0]->birds, 7);
  EXPECT_EQ(BirdFlock::All()[0]->area, Vec3(4, 5, 6));
}

TEST_F(SceneHelpersTest, TheFreeCameraMovesAlongItsView) {
  auto& other = Create("Other").Add<Camera>();
  other.Owner().tag = "MainCamera";
  object.Add<Camera>();
  object.Add<FreeTestCameraController>();
  PlayFrame();
  // The controller takes over the view by disabling the other main camera in its first frame.
  EXPECT_FALSE(other.Enabled());
  CrossPlatformInputManager::updateTouchPad.Raise(60, 0);  // turns 90 degrees to the right
  // After the turn, forward is the x axis, so one second at full speed leads to x = 30 while z
  // stays near 0.
  CrossPlatformInputManager::Touch().SetAxis("Vertical", 1);
  Play(1);
  EXPECT_NEAR(object.Position().x, 30, 1);
  EXPECT_NEAR(object.Position().z, 0, 0.1f);
  CrossPlatformInputManager::updateTouchPad.Raise(0, 600);
  // The height of the forward vector is the sine of the upward angle: at 60 degrees about 0.87,
  // however far the finger moved.
  EXPECT_NEAR(object.Forward().y, std::sin(kPi / 3), 0.01f);  // the limit is 60 degrees
}

}
