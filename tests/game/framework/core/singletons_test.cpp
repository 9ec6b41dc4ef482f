/*
 * Checks how long singleton components live: creation on demand, use of one already in the scene,
 * scene changes, quitting and timed updates. The small types stand for the different base classes,
 * and the fixture starts in the first of two empty scenes so that a test can leave it by loading
 * the second. A frame has to pass after a load before the result is checked.
 */
#include "game/framework/core/singletons.h"

#include "tests/support/world_test.h"

namespace {

struct Persistent : DontDestroyMonoSingleton<Persistent> {
  Persistent* seenInside = nullptr;
  // Asks for the instance while it is still being created. This must return the same object and
  // not start a second creation.
  void OnCreate() override { seenInside = Instance(); }
};
struct OfScene : MonoSingleton<OfScene> {};
struct Marked : MonoSingleton<Marked>, AppSingletonAttribute {};
struct Manual : ManualMonoSingleton<Manual> {};
struct Slow : MonoSingletonWithUpdate<Slow> {
  Slow() : MonoSingletonWithUpdate(2) {}
  int updates = 0, scheduled = 0;
  void OnUpdate() override { ++updates; }
  void OnScheduleUpdate() override { ++scheduled; }
};

class SingletonTest : public WorldTest {
 protected:
  SingletonTest() {
    Scenes::Register("First", [] {});
    Scenes::Register("Second", [] {});
    Scenes::Load("First");
    PlayFrame();
  }
};

TEST_F(SingletonTest, APersistentOneIsCreatedOnceEvenDuringItsCreation) {
  EXPECT_FALSE(Persistent::IsAlive());
  Persistent* one = Persistent::Instance();
  EXPECT_EQ(one->seenInside, one);
  EXPECT_EQ(Persistent::Instance(), one);
  EXPECT_EQ(FindAll<Persistent>().size(), 1u);
  EXPECT_EQ(one->Owner().name, "Persistent");
  Scenes::Load("Second");
  PlayFrame();
  EXPECT_EQ(Persistent::Instance(), one);
}

TEST_F(SingletonTest, AnExistingInstanceInTheSceneIsUsed) {
  // Placed by hand, it belongs to the scene and goes with it, although the same type survives a
  // scene change when Instance creates it.
  Persistent& placed = Create("Placed").Add<Persistent>();
  EXPECT_EQ(Persistent::Instance(), &placed);
  Scenes::Load("Second");
  PlayFrame();
  EXPECT_FALSE(Persistent::IsAlive());
}

TEST_F(SingletonTest, ASceneSingletonIsDestroyedWithItsSceneUnlessMarked) {
  OfScene::Instance();
  Marked::Instance();
  EXPECT_EQ(OfScene::Instance()->Owner().Parent(), Marked::Instance()->Owner().Parent());
  Scenes::Load("Second");
  PlayFrame();
  Play(0.04f);
  EXPECT_FALSE(OfScene::IsAlive());
  EXPECT_TRUE(Marked::IsAlive());
}

TEST_F(SingletonTest, NothingIsCreatedAfterQuitting) {
  OfScene::Instance();
  Application::Quit();
  PlayFrame();
  EXPECT_TRUE(OfScene::IsQuit());
  EXPECT_EQ(OfScene::Instance(), nullptr);
}

TEST_F(SingletonTest, ASecondManualOneDestroysItself) {
  Manual& first = Create("One").Add<Manual>();
  ExpectError("GameObject \"Two\" will be destroyed.");
  Create("Two").Add<Manual>();
  EXPECT_EQ(Manual::ManualInstance(), &first);
  EXPECT_EQ(FindByName("Two"), nullptr);
}

TEST_F(SingletonTest, UpdatesAtIntervalsAndAsScheduled) {
  Slow* slow = Slow::Instance();
  slow->ScheduleUpdate(5, false);
  Play(0.1f);
  EXPECT_EQ(slow->updates, 1);
  Play(12);
  // One update comes at once and then one every 2 seconds: 1 + 12 / 2 = 7. The scheduled call
  // comes once after 5 seconds; a repeating one would have come twice.
  EXPECT_EQ(slow->updates, 7);
  EXPECT_EQ(slow->scheduled, 1);
}

}
