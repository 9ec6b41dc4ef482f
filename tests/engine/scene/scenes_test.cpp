/*
 * Checks the order in which scenes, components and the application are created, notified and
 * destroyed. Scenes are registered as functions that fill the world; Load only makes a request,
 * which PlayFrame carries out late in the frame. Hooks and events append lines to one shared text.
 * Take returns that text and empties it, so each expectation covers what has happened since the
 * last Take.
 */
#include "engine/scene/scenes.h"

#include "engine/scene/application.h"
#include "engine/scene/frame.h"
#include "engine/time/time.h"
#include "tests/engine/scene/recorder.h"
#include "tests/support/world_test.h"

using recorder::Take;

class ScenesTest : public WorldTest {
 protected:
  ScenesTest() {
    Scenes::Register("menu", [] { Create("menu").Add<Recorder>(); });
    Scenes::Register("match", [] { Create("match").Add<Recorder>(); });
    Scenes::OnChanged.Add([](const SceneInfo& previous, const SceneInfo& next) {
      recorder::record += previous.name + " > " + next.name + "\n";
    });
  }
  // Ends with Take, so that the test goes on with an empty record. The components of the scene
  // haven't started yet, because that happens in the next frame.
  void Show(const std::string& scene) {
    Scenes::Load(scene);
    PlayFrame();
    Take();
  }
};

TEST_F(ScenesTest, TheSceneChangesAtTheEndOfTheFrame) {
  Application::OnLoaded.Add([] { recorder::record += "loaded\n"; });
  Scenes::Load(1);
  // The later request replaces the earlier one, so the record below has no trace of match.
  Scenes::Load(0);
  EXPECT_EQ(Scenes::Active().index, -1);
  PlayFrame();
  EXPECT_EQ(Take(), " > menu\nmenu created\nmenu enabled\nloaded\n");
  Play(0.1f);
  EXPECT_EQ(Take(), "menu started\n");

  Scenes::Load("match");
  PlayFrame();
  // The old scene is gone before the change is announced, and the new one is created afterwards.
  // The OnLoaded function doesn't run a second time.
  EXPECT_EQ(Take(), "menu disabled\nmenu destroyed\nmenu > match\nmatch created\nmatch enabled\n");
  EXPECT_EQ(Scenes::Active().index, 1);
  EXPECT_EQ(Time::SinceLoad(), 0);

  Scenes::Load("match");
  PlayFrame();
  EXPECT_EQ(Take(),
            "match started\nmatch disabled\nmatch destroyed\nmatch > match\nmatch created\nmatch enabled\n");
  // Counts the loads that took place: menu, match and match again. The unknown name adds nothing.
  EXPECT_EQ(Scenes::Active().load, 3);
  Scenes::Load("nowhere");  // only logs a warning
  PlayFrame();
  EXPECT_EQ(Scenes::Active().load, 3);
}

// The parent of an object may change while the scene is being built.
TEST_F(ScenesTest, ObjectsAreActivatedOnceTheSceneIsComplete) {
  Scenes::Register("yard", [] {
    SceneObject& yard = Create("yard");
    yard.Add<Recorder>();
    // The gate begins as a root and the tower as a child, then each changes its place. Hooks must
    // wait until the function returns, which is why "built" comes first.
    Create("gate").Add<Recorder>().Owner().SetParent(&yard);
    yard.AddChild("tower").Add<Recorder>().Owner().SetParent(nullptr);
    recorder::record += "built\n";
  });
  Scenes::Load("yard");
  PlayFrame();
  EXPECT_EQ(Take(),
            "built\n > yard\nyard created\ngate created\ntower created\n"
            "yard enabled\ngate enabled\ntower enabled\n");
}

TEST_F(ScenesTest, PersistentObjectsKeepTheirChildren) {
  Show("menu");
  SceneObject& pool = Create("pool");
  KeepAcrossScenes(pool);
  const Ref<SceneObject> in = &Create("in"), out = &pool.AddChild("out");
  // `in` must survive the next scene because its new root is kept, and `out` must end with the old
  // scene.
  in->SetParent(&pool);
  out->SetParent(nullptr);
  EXPECT_THAT(Scenes::Roots(), testing::Not(testing::Contains(&pool)));
  Show("match");
  EXPECT_TRUE(in && in->Active() && !out);
}

// A singleton that already exists destroys the copy that a scene creates.
TEST_F(ScenesTest, ObjectsDestroyedByANewSceneAreNeverDrawn) {
  Scenes::Register("twins", [] {
    Create("first").Add<Recorder>();
    // The hook can be set after Add, because hooks wait until the scene is built. By then "first"
    // exists and can be found.
    Create("second").Add<Recorder>().on["created"] = [] { Destroy(FindByName("first")); };
  });
  Frame::At(Phase::Drawing, [] { recorder::record += "drawn\n"; });
  Scenes::Load("twins");
  PlayFrame();
  EXPECT_THAT(Take(), testing::EndsWith("first disabled\nfirst destroyed\ndrawn\n"));
}

// Hooks that still use the scene while it is being destroyed.
TEST_F(ScenesTest, HooksOfAnEndingSceneStillFindAllObjects) {
  Show("menu");
  Recorder& screen = *Find<Recorder>();
  SceneObject& other = Create("other");
  const Ref<SceneObject> bullet = &other.AddChild("bullet");
  SceneObject& pool = Create("pool");
  KeepAcrossScenes(pool);
  Ref<Recorder> service, visitor;

  // Runs inside PlayFrame below, while the old scene ends. `bullet` and `service` survive because
  // their roots are kept. `visitor` is new, but it belongs to the ending scene and is destroyed
  // with it.
  screen.on["disabled"] = [&] {
    EXPECT_EQ(other.FindChild("bullet"), bullet.Get())
        << "all objects of the old scene must still be readable";
    other.SetActive(false), other.SetActive(true);
    EXPECT_FALSE(other.Active()) << "objects of the old scene must not be activated again";
    bullet->SetParent(&pool);
    service = &Create("service").Add<Recorder>();
    KeepAcrossScenes(service->Owner());
    visitor = &Create("visitor").Add<Recorder>();
  };
  Scenes::Load("match");
  PlayFrame();
  EXPECT_EQ(
      Take(),
      "menu started\nmenu disabled\nservice created\nservice enabled\nvisitor created\nvisitor enabled\n"
      "menu destroyed\nvisitor disabled\nvisitor destroyed\nmenu > match\nmatch created\nmatch enabled\n");
  EXPECT_TRUE(service && bullet && bullet->Active() && !visitor);
}

// A service that is searched for while it is being created. The search must find it, instead of creating
// another one.
class LonelyService : public Component {
 public:
  static LonelyService& Instance() {
    if (auto* found = Find<LonelyService>()) return *found;
    return Create("service").Add<LonelyService>();
  }

 private:
  // Runs while Add is still at work. If Find didn't see the component yet, Instance would create
  // another service, whose hook would do the same without end.
  void WhenCreated() override { EXPECT_EQ(&Instance(), this); }
};
TEST_F(ScenesTest, ASingletonCanBeFoundDuringItsCreation) {
  LonelyService::Instance();
  EXPECT_EQ(FindAll<LonelyService>().size(), 1u);
}

TEST_F(ScenesTest, AHeldLoadWaitsForPermission) {
  Show("menu");
  HeldLoad load = Scenes::LoadHeld("match");
  EXPECT_EQ(load.Progress(), 0);
  PlayFrame();
  // The load stops at 0.9 until Allow is called, and the next frame then finishes it.
  EXPECT_EQ(load.Progress(), 0.9f);
  Play(1);
  EXPECT_EQ(Scenes::Active().name, "menu");
  load.Allow();
  PlayFrame();
  EXPECT_TRUE(load.Done());
  EXPECT_EQ(Scenes::Active().name, "match");
}

TEST_F(ScenesTest, PausingAndQuittingNotifyAllComponents) {
  Show("menu");
  Recorder& service = Create("service").Add<Recorder>();
  KeepAcrossScenes(service.Owner());
  // An inactive object isn't told about pausing or quitting. Later, "hidden destroyed" comes
  // without "disabled", since it was disabled before the record was emptied.
  Create("hidden").Add<Recorder>().Owner().SetActive(false);
  Application::OnStoresDue.Add([&] { recorder::record += "stores\n"; });
  Take();

  Application::SetPaused(true);
  Application::SetPaused(true);
  Application::SetPaused(false);
  EXPECT_EQ(Take(), "menu paused\nservice paused\nmenu resumed\nservice resumed\n");
  Application::Quit();
  EXPECT_TRUE(Application::HasQuit());
  // Quitting pauses first and ends the scene's objects before the kept ones. The stores come last,
  // so they can still include what the hooks changed while objects were destroyed.
  EXPECT_EQ(Take(),
            "menu paused\nservice paused\nmenu quitting\nservice quitting\nmenu disabled\nmenu "
            "destroyed\nhidden destroyed\n"
            "service disabled\nservice destroyed\nstores\n");
}

TEST_F(ScenesTest, QuittingInAFrameWaitsForItsEnd) {
  FrameRecorder& button = Create("button").Add<FrameRecorder>();
  button.on["frame"] = [] { Application::Quit(); };
  Take();
  PlayFrame();
  // Quit is called in "frame", yet "after" still runs before the quitting begins.
  EXPECT_EQ(Take(),
            "button started\nbutton step\nbutton frame\nbutton after\nbutton paused\nbutton quitting\n"
            "button disabled\nbutton destroyed\n");
  EXPECT_TRUE(Application::HasQuit());
}
