/*
 * Pins down when the hooks of components run as objects are activated, copied, moved and
 * destroyed, and in which order a frame does its work. Recorders append their lines to one shared
 * text; Take returns it and empties it, so a comparison covers just what happened since the
 * previous call. Calls of Take whose result is dropped therefore matter, too: they discard the
 * lines of the setup. Actions stored in a recorder's map run inside the named hook, which lets a
 * test change the tree in the middle of a step.
 */
#include "engine/base/event.h"
#include "engine/scene/frame.h"
#include "engine/scene/template.h"
#include "tests/engine/scene/recorder.h"
#include "tests/support/world_test.h"

using recorder::Take;

class LifeTest : public WorldTest {
 protected:
  static Recorder& AddRecorder(SceneObject& parent, const std::string& name) {
    return parent.AddChild(name).Add<Recorder>();
  }
};

// Each step runs through the whole tree, parents first, before the next step begins.
TEST_F(LifeTest, ActivationRunsEachKindOfHookInTurn) {
  SceneObject& page = Create("page");
  // Keeps the hooks quiet while the tree is built, so that they run in the single activation
  // below.
  page.SetActive(false);
  page.Add<Recorder>();
  AddRecorder(page, "tile");
  AddRecorder(page, "hidden").Owner().SetActive(false);
  AddRecorder(page, "off").SetEnabled(false);
  EXPECT_EQ(Take(), "");

  page.SetActive(true);
  page.SetActive(true);
  EXPECT_EQ(Take(), "page created\ntile created\noff created\npage enabled\ntile enabled\n");
  PlayFrame();
  EXPECT_EQ(Take(), "page started\ntile started\n");
  page.SetActive(false);
  EXPECT_EQ(Take(), "page disabled\ntile disabled\n");
  page.SetActive(true);
  PlayFrame();
  EXPECT_EQ(Take(), "page enabled\ntile enabled\n");
  // Only marks the page; the hooks run in the next frame. The hidden object gets none, because it
  // was not created, and the switched-off component is destroyed without being disabled first,
  // because it was not enabled.
  Destroy(&page);
  EXPECT_EQ(Take(), "");
  PlayFrame();
  EXPECT_EQ(Take(), "page disabled\ntile disabled\npage destroyed\ntile destroyed\noff destroyed\n");
}

// Hooks that change the tree while it is being activated.
TEST_F(LifeTest, HooksMayChangeTheTreeDuringActivation) {
  struct Case {
    const char* what;
    std::string hook;                                       // which hook of b, the second of three children
    std::function<void(SceneObject& page, Recorder&)> act;  // what this hook does
    std::string record;
  };
  const std::string before = "page created\na created\nb created\n";
  // In the second case, the nested activation creates c and enables page, a and c, but b is still
  // inside its created hook and so is enabled last. A child made in that hook runs its own hooks
  // at once, before b is enabled. Components that were created but not yet enabled end without a
  // disabled line, and those not yet created end without any line.
  const std::vector<Case> cases{
      {"hides itself", "enabled", [](SceneObject&, Recorder& b) { b.Owner().SetActive(false); },
       before + "c created\npage enabled\na enabled\nb enabled\nb disabled\nc enabled\n"},
      {"hides and shows the page", "created",
       [](SceneObject& page, Recorder&) { page.SetActive(false), page.SetActive(true); },
       before + "c created\npage enabled\na enabled\nc enabled\nb enabled\n"},
      {"switches itself on and off", "created",
       [](SceneObject&, Recorder& b) { b.SetEnabled(false), b.SetEnabled(true); },
       before + "c created\npage enabled\na enabled\nb enabled\nc enabled\n"},
      {"makes a child", "created", [](SceneObject&, Recorder& b) { AddRecorder(b.Owner(), "new"); },
       before + "new created\nnew enabled\nc created\npage enabled\na enabled\nb enabled\nc enabled\n"},
      {"ends a sibling at once", "created",
       [](SceneObject& page, Recorder&) { DestroyNow(page.FindChild("a")); },
       before + "a destroyed\nc created\npage enabled\nb enabled\nc enabled\n"},
      {"ends a sibling that never woke", "created",
       [](SceneObject& page, Recorder&) { DestroyNow(page.FindChild("c")); },
       before + "page enabled\na enabled\nb enabled\n"},
      {"ends the page", "enabled", [](SceneObject& page, Recorder&) { DestroyNow(&page); },
       before + "c created\npage enabled\na enabled\nb enabled\npage disabled\na disabled\nb disabled\n" +
           "page destroyed\na destroyed\nb destroyed\nc destroyed\n"},
      {"moves itself out", "created", [](SceneObject&, Recorder& b) { b.Owner().SetParent(nullptr); },
       before + "c created\npage enabled\na enabled\nb enabled\nc enabled\n"},
  };
  for (const Case& one : cases) {
    SCOPED_TRACE(one.what);
    SceneObject& page = Create("page");
    page.SetActive(false);
    page.Add<Recorder>();
    AddRecorder(page, "a");
    Recorder& b = AddRecorder(page, "b");
    AddRecorder(page, "c");
    // Set while the page is inactive, because the created hook would otherwise have run already.
    b.on[one.hook] = [&] { one.act(page, b); };
    page.SetActive(true);
    EXPECT_EQ(Take(), one.record);
    // Loops over a copy, because destroying a root changes the list. It clears all roots, not just
    // the page, since one case turns b into a root.
    for (SceneObject* root : std::vector(SceneRoots())) DestroyNow(root);
    PlayFrame();
    Take();
  }
}

TEST_F(LifeTest, CopiesAreActivatedBelowActiveParents) {
  const Template tile([](SceneObject& root) {
    root.name = "tile";
    root.Add<Recorder>();
    AddRecorder(root, "icon");
    recorder::record += "built\n";
  });
  // Runs after the copy is built and before it is activated, so it finds the copy asleep even
  // below an active parent. Values set here are in place before the first hook.
  const auto fill = [](SceneObject& copy) { recorder::record += copy.Active() ? "awake\n" : "asleep\n"; };
  SceneObject& list = Create("list");

  Instantiate(tile, &list, fill);
  EXPECT_EQ(Take(), "built\nasleep\ntile created\nicon created\ntile enabled\nicon enabled\n");

  list.SetActive(false);
  Take();
  Ref<SceneObject> waiting = &Instantiate(tile, {1, 2, 3}, kNoTurn, &list);
  EXPECT_EQ(Take(), "built\n");
  EXPECT_EQ(waiting->Position(), Vec3(1, 2, 3));
  DestroyNow(waiting.Get());
  EXPECT_EQ(Take(), "") << "the object was never activated, so its hooks must not be called";
  EXPECT_FALSE(waiting);

  // A copy whose building fails must not stay in the tree: the list keeps only the tile made
  // first.
  const Template broken([](SceneObject&) { throw std::runtime_error("no picture"); });
  EXPECT_THROW(Instantiate(broken, &list), std::runtime_error);
  EXPECT_EQ(list.Children().size(), 1u);
}

TEST_F(LifeTest, AFrameRunsItsPhasesInOrder) {
  const auto note = [](const char* line) { return [line] { recorder::record += std::string(line) + "\n"; }; };
  Frame::AtInput(note("input"));
  Frame::At(Phase::Messages, note("messages"));
  Frame::AtPointer(note("pointer"));
  Frame::At(Phase::Physics, note("physics"));
  Frame::At(Phase::Movement, note("movement"));
  Frame::AtWidgetMotion(note("widget motion"));
  Frame::At(Phase::Animation, note("animation"));
  Frame::At(Phase::Culling, note("culling"));
  Frame::AtLayout(note("layout"));
  Frame::At(Phase::Drawing, note("drawing"));
  Frame::At(Phase::Sending, note("sending"));
  FrameRecorder& figure = Create("figure").Add<FrameRecorder>();
  // The new object is created and enabled at once but joins the phases in the next frame. Even the
  // after hooks, which come later in this frame, skip it.
  figure.on["frame"] = [&] { Create("late").Add<FrameRecorder>(); };
  // Takes effect after culling and before layout, so the figure's hook can finish, and layout no
  // longer finds the figure.
  figure.on["after"] = [&] { Destroy(&figure.Owner()); };
  Take();

  PlayFrame();
  EXPECT_EQ(Take(),
            "input\nmessages\npointer\nfigure started\nfigure step\nphysics\nmovement\nfigure frame\n"
            "late created\nlate enabled\nwidget motion\nanimation\nfigure after\nculling\n"
            "figure disabled\nfigure destroyed\nlayout\ndrawing\nsending\n");
  PlayFrame();
  EXPECT_EQ(Take(),
            "input\nmessages\npointer\nlate started\nlate step\nphysics\nmovement\nlate frame\n"
            "widget motion\nanimation\nlate after\nculling\nlayout\ndrawing\nsending\n");
}

// Hooks run in the order components were enabled. A component that is enabled again during a frame doesn't
// run twice in it.
TEST_F(LifeTest, FrameHooksRunInTheOrderOfEnabling) {
  FrameRecorder& a = Create("a").Add<FrameRecorder>();
  FrameRecorder& b = Create("b").Add<FrameRecorder>();
  PlayFrame();
  Take();
  // Enabling a again puts it behind b. Its frame hook has already run and isn't repeated, but its
  // after hook follows b's from this frame on.
  b.on["frame"] = [&] { a.SetEnabled(false), a.SetEnabled(true); };
  const auto frames = [&] {
    PlayFrame();
    return Take();
  };
  EXPECT_THAT(frames(), testing::HasSubstr("a frame\nb frame\na disabled\na enabled\nb after\na after\n"));
  b.on.clear();
  EXPECT_EQ(frames(), "b step\na step\nb frame\na frame\nb after\na after\n");
}

TEST_F(LifeTest, AnExceptionAbortsOnlyItsHook) {
  FrameRecorder& broken = Create("broken").Add<FrameRecorder>();
  Create("sound").Add<FrameRecorder>();
  // Using an empty reference throws. The recorder writes its line before it runs the action, so
  // the frame line still appears, and the after hook of the same component runs as usual.
  broken.on["frame"] = [] { Ref<Recorder>()->SetEnabled(false); };
  ExpectError("FrameRecorder on \"broken\"");
  Take();
  PlayFrame();
  EXPECT_THAT(Take(), testing::HasSubstr("broken frame\nsound frame\nbroken after\n"));
}

// A destroyed object keeps working until the end of the frame. Then, all references to it become null at the
// same time.
TEST_F(LifeTest, ReferencesStayValidUntilTheEndOfTheFrame) {
  static Ref<SceneObject> kept;
  SceneObject& monster = Create("monster");
  Recorder& brain = AddRecorder(monster, "brain");
  kept = &monster;
  std::vector<Ref<Recorder>> list{&brain};
  std::map<std::size_t, Ref<Component>> map{{1, &brain}};
  SceneObject& saved = monster.AddChild("saved");

  // While this hook runs, neither the references nor the tree may have been taken apart yet.
  brain.on["destroyed"] = [&] {
    EXPECT_TRUE(kept && list[0] && map[1]);
    EXPECT_EQ(kept->FindChild("brain"), &brain.Owner());
  };
  Destroy(&monster);
  Destroy(&monster);
  EXPECT_TRUE(monster.Ending() && brain.Ending() && saved.Ending());
  EXPECT_EQ(Find<Recorder>(), &brain);
  saved.SetParent(nullptr);
  EXPECT_FALSE(saved.Ending())
      << "the object was moved out of the destroyed tree in time, so it must survive";

  PlayFrame();
  EXPECT_TRUE(kept == nullptr && list[0] == nullptr && map[1] == nullptr);
  EXPECT_EQ(FindByName("saved"), &saved);
  Create("another").Add<Recorder>();
  EXPECT_EQ(list[0].Get(), nullptr) << "the reference must not find a new object that uses the same memory";
}

TEST_F(LifeTest, DestroyTakesEffectAfterItsDelay) {
  const Ref<SceneObject> bullet = &Create("bullet"), shell = &Create("shell");
  Recorder& part = shell->Add<Recorder>();
  const Ref<Recorder> partRef = &part;
  // With a delay, the object isn't marked as ending until the time is up, so after one frame it is
  // still fully alive.
  Destroy(bullet.Get(), 0.1f);
  Destroy(&part);
  PlayFrame();
  EXPECT_TRUE(shell && !partRef);
  EXPECT_TRUE(shell->Components().empty());
  EXPECT_TRUE(bullet && !bullet->Ending());
  Play(0.1f);
  EXPECT_FALSE(bullet);

  // An object may destroy itself immediately, even in its own frame hook.
  FrameRecorder& mine = Create("mine").Add<FrameRecorder>();
  mine.on["frame"] = [&] {
    // The disabled and destroyed hooks run within this call, and searches no longer find the
    // object. Its after hook doesn't run any more in this frame.
    DestroyNow(&mine.Owner());
    EXPECT_EQ(FindByName("mine"), nullptr);
    EXPECT_EQ(mine.Owner().name, "mine") << "the memory must stay valid until the end of the frame";
    EXPECT_FALSE(Ref<Recorder>(&AddRecorder(mine.Owner(), "late")))
        << "a component added to a destroyed object must be destroyed, too";
  };
  Take();
  PlayFrame();
  EXPECT_EQ(Take(), "mine started\nmine step\nmine frame\nmine disabled\nmine destroyed\n");
}

// A fighter destroyed by its own code may still be moved by the rest of that code.
TEST_F(LifeTest, DestroyedObjectsCantBeMoved) {
  SceneObject& squad = Create("squad");
  SceneObject& fighter = Create("fighter");
  SceneObject& gun = Create("gun");
  gun.Add<Recorder>();
  Take();
  DestroyNow(&fighter);
  // This call and the next two must have no effect: squad stays without children, and nothing is
  // kept across scenes.
  fighter.SetParent(&squad);
  fighter.SetSiblingIndex(0);
  KeepAcrossScenes(fighter);
  EXPECT_TRUE(squad.Children().empty() && PersistentRoots().empty());
  EXPECT_THAT(SceneRoots(), testing::ElementsAre(&squad, &gun));

  const Ref<SceneObject> held = &gun;
  gun.SetParent(&fighter);
  EXPECT_FALSE(held) << "an object moved below a destroyed one must be destroyed, too";
  EXPECT_EQ(Take(), "gun disabled\ngun destroyed\n");
}

TEST_F(LifeTest, FindsActiveObjectsInTreeOrder) {
  SceneObject& kept = Create("kept");
  // Persistent roots are searched after those of the scene, so this object comes last although it
  // was created first.
  KeepAcrossScenes(kept);
  Recorder& last = kept.Add<Recorder>();
  SceneObject& first = Create("first");
  Recorder& deep = AddRecorder(first.AddChild("middle"), "deep");
  Recorder& next = AddRecorder(first, "next");
  AddRecorder(first, "hidden").Owner().SetActive(false);
  deep.Owner().tag = last.Owner().tag = "Player";

  EXPECT_THAT(FindAll<Recorder>(), testing::ElementsAre(&deep, &next, &last));
  EXPECT_THAT(FindAllByTag("Player"), testing::ElementsAre(&deep.Owner(), &kept));
  EXPECT_EQ(first.FindChild("middle/deep"), &deep.Owner());
  // True includes inactive objects, so the hidden recorder is counted here: deep, next and hidden
  // make 3.
  EXPECT_EQ(first.GetAllBelow<Recorder>(true).size(), 3u);
  EXPECT_EQ(FindByName("hidden"), nullptr);
  KeepAcrossScenes(deep.Owner());  // only logs a warning, because the object isn't a root
  EXPECT_EQ(deep.Owner().Root().name, "first");
}

// Of the numbers 0 to 29, the ten multiples of three (0, 3 and so on up to 27) are recorders, so a
// search for the base class must match ten different classes.
template <int Number>
struct Piece : std::conditional_t<Number % 3 == 0, Recorder, Component> {};

// Searches for a component by class use a cache.
TEST_F(LifeTest, FindsTheRightComponentsAmongManyClasses) {
  SceneObject& object = Create("object");
  const auto addAll = [&]<int... Numbers>(std::integer_sequence<int, Numbers...>) {
    (object.Add<Piece<Numbers>>(), ...);
  };
  addAll(std::make_integer_sequence<int, 30>());
  for (int time = 0; time < 2; ++time) EXPECT_EQ(object.GetAll<Recorder>().size(), 10u);
  EXPECT_EQ(object.Get<Piece<29>>(), object.Components().back());
}

// Subscribes whenever it is enabled and has no code of its own to unsubscribe, so the handler must
// fall silent with its component and must not be called twice after a second enabling. The event
// and the counter are static, hence shared by all listeners.
struct Listener : Component {
  void Count() { ++heard; }
  void WhenEnabled() override { news.Hear(this, &Listener::Count); }
  inline static Event<> news;
  inline static int heard = 0;
};

TEST_F(LifeTest, HandlersRunOnceAndOnlyWhileEnabled) {
  SceneObject& page = Create("page");
  page.Add<Listener>();
  // Raises the event, then returns the count and resets it to zero for the next check.
  const auto heard = [] { return Listener::news.Raise(), std::exchange(Listener::heard, 0); };
  EXPECT_EQ(heard(), 1);
  page.SetActive(false);
  EXPECT_EQ(heard(), 0);
  page.SetActive(true);
  EXPECT_EQ(heard(), 1);
  // The direct call counts 1, and the event then reaches both listeners: 1 + 2 = 3.
  Create("other").Add<Listener>().Count();
  EXPECT_EQ(heard(), 3);
  DestroyNow(&page);
  EXPECT_EQ(heard(), 1);
}
