/*
 * Checks props that act by themselves once they are active: a source of copies, an object that
 * hides itself, picture frames and scattered debris. Each prop is made on an inactive object, gets
 * its settings and is then activated, so that it starts with them. Copies aren't inspected but
 * counted, by a template that increases a number whenever it is built.
 */
#include "game/match/arena/scene_props.h"

#include "engine/picture/renderers.h"
#include "engine/scene/find.h"
#include "engine/scene/template.h"
#include "tests/support/blocks.h"
#include "tests/support/world_test.h"

namespace {

class ScenePropsTest : public WorldTest {
 protected:
  template <class T>
  T& Make() {  // creates an inactive object
    SceneObject& object = Create("Prop");
    object.SetActive(false);
    return object.Add<T>();
  }
  std::shared_ptr<Template> thing = std::make_shared<Template>([this](SceneObject&) { ++made; });
  int made = 0;
};

TEST_F(ScenePropsTest, CopiesAreCreatedAtIntervals) {
  auto& source = Make<spawnObj>();
  source.Player = thing;
  source.Owner().SetActive(true);
  // Copies appear every 5 s: none after 4.9 s, one after 5.2 s and three after 15.3 s.
  Play(4.9f);
  EXPECT_EQ(made, 0);
  Play(0.3f);
  EXPECT_EQ(made, 1);
  Play(10.1f);
  EXPECT_EQ(made, 3);
}

TEST_F(ScenePropsTest, OnlyActiveTimeCounts) {
  auto& prop = Make<InactiveAfter>();
  SceneObject& object = prop.Owner();
  object.SetActive(true);
  // The limit is 15 s of active time. The 10 s before the break and 4.9 s after it aren't enough,
  // but 0.2 s more are.
  Play(10);
  object.SetActive(false);
  Play(10);
  object.SetActive(true);
  Play(4.9f);
  EXPECT_TRUE(object.ActiveSelf());
  Play(0.2f);
  EXPECT_FALSE(object.ActiveSelf());
}

TEST_F(ScenePropsTest, AFrameShowsAPictureOfTheRightOrientation) {
  for (const float tilt : {44.0f, 46.0f}) {
    auto& frame = Make<PictureFrameSetup>();
    frame.Horizontal = std::make_shared<Material>();
    frame.Vertical = std::make_shared<Material>();
    for (int i = 0; i < 3; ++i)
      frame.Pictures.emplace_back(&frame.Owner().AddChild("Picture").Add<MeshRenderer>().Owner());
    frame.Owner().SetEulerAngles({0, 0, tilt});
    frame.Owner().SetActive(true);
    PlayFrame();
    // Only one of the three pictures may remain, and its material depends on which side of 45
    // degrees the tilt is.
    const auto shown = frame.Owner().GetAllBelow<MeshRenderer>();
    ASSERT_EQ(shown.size(), 1u);
    EXPECT_EQ(shown[0]->SharedMaterial(), tilt < 45 ? frame.Horizontal : frame.Vertical);
  }
}

TEST_F(ScenePropsTest, DebrisIsPlacedOnlyOnFreeGround) {
  auto& scatter = Make<DebrisDropRandom>();
  // The top of the ground is at height 0, that of the other block at 1, so the height of a thing
  // tells what it landed on.
  SceneObject& ground = AddBlock({0, -0.5f, 0}, {50, 1, 50}).Owner();
  AddBlock({60, 0.5f, 0}, {70, 1, 200});  // this block doesn't count as ground
  scatter.Ground = {&ground};
  scatter.DebrisDrop = {thing};
  scatter.DebrisSorting = {&Create("Thing")};
  scatter.AreaLevel = {40, 10, 10};
  scatter.DropNow = scatter.SortingNow = true;
  scatter.Owner().SetActive(true);
  Play(2);
  EXPECT_GT(made, 20);
  EXPECT_LT(made, 100);
  // The request to sort is cleared once it is done.
  EXPECT_FALSE(scatter.SortingNow);
  for (const SceneObject* debris : scatter.Owner().Children()) EXPECT_NEAR(debris->Position().y, 0, 0.001f);
  EXPECT_NEAR(scatter.DebrisSorting[0]->Position().y, 0, 0.001f);
}

}
