/*
 * Plays small clips and controllers, written as JSON, on a test figure and checks the animator's
 * states, events and bone rotations. The fixture registers the clips first, because a controller
 * looks them up when it is read, and starts with the shotgun controller; tests of fades and layers
 * put in their own. Tests set parameters and then play frames, since transitions happen during a
 * frame. Small components on the figure act as game code does: they restart states, listen to
 * events or turn bones after the animator.
 */
#include "engine/animation/animator.h"

#include "engine/scene/find.h"
#include "engine/scene/frame.h"
#include "engine/time/time.h"
#include "tests/support/allocations.h"
#include "tests/support/test_figure.h"
#include "tests/support/world_test.h"

namespace {

// Where two transitions are possible, the earlier one wins: after Reload, the one that needs
// Reload_Repeat must stand before the one without a condition. "after" counts in lengths of the
// clip, so 1 means its end. Reload_Repeat_Idle has no "after" and lasts until the parameter is
// cleared.
constexpr const char* kShotgun = R"({
  "parameters": { "Reload": "trigger", "Reload_Repeat": false, "MeleeSpeedCoefficient": 1.0, "MeleeType": 0 },
  "layers": [ { "name": "UpBodyLayer", "start": "Idle",
    "states": {
      "Idle": { "clip": "idle" },
      "Reload": { "clip": "reloading" },
      "Reload_Repeat_Idle": { "clip": "reloading_idle" },
      "Finish": { "clip": "reloading_finish" },
      "Stab": { "clip": "melee_loop", "tag": "melee", "speedBy": "MeleeSpeedCoefficient" } },
    "transitions": [
      { "from": "*", "when": ["Reload"], "to": "Reload" },
      { "from": "*", "when": ["MeleeType = 2"], "to": "Stab" },
      { "from": "Reload", "when": ["Reload_Repeat"], "after": 1, "to": "Reload_Repeat_Idle" },
      { "from": "Reload", "after": 1, "to": "Idle" },
      { "from": "Reload_Repeat_Idle", "when": ["!Reload_Repeat"], "to": "Finish" },
      { "from": "Finish", "after": 1, "to": "Idle", "fade": 0.1 } ] } ] })";

void AddClip(const std::string& path, const char* text) {
  Resources::Add(path, AnimationClip::FromJson(Json::parse(text), path));
}

class AnimatorTest : public WorldTest {
 protected:
  AnimatorTest() {
    // A key holds a time and three angles. One key gives a constant pose, here a head turned by 20
    // degrees, which several tests look for.
    AddClip("Test/idle", R"({ "length": 1, "loop": true, "keys": { "Head": { "turn": [[0, 0, 20, 0]] } } })");
    AddClip("Test/reloading", R"({ "length": 0.3 })");
    AddClip("Test/reloading_idle", R"({ "length": 0.25, "events": [[0.1, "Shell"]] })");
    AddClip("Test/reloading_finish", R"({ "length": 0.2 })");
    // Events at 0 and 0.05 s in a loop of 0.1 s, so one falls due every 0.05 s.
    AddClip("Test/melee_loop", R"({ "length": 0.1, "loop": true, "events": [[0, "a"], [0.05, "b"]] })");
    figure = BuildTestFigure(Create("Figure"));
    animator = &figure.root->Add<Animator>();
    animator->skeleton = figure.skeleton;
    animator->SetController(Controller(kShotgun));
  }

  // The path decides where clips are looked up: "idle" in a controller named Test/Shotgun means
  // Test/idle.
  static std::shared_ptr<AnimatorController> Controller(const char* text) {
    return AnimatorController::FromJson(Json::parse(text), "Test/Shotgun");
  }

  TestFigure figure;
  Animator* animator = nullptr;
};

// Reloads shell by shell, as guns do.
struct ShellLoader : Component {
  Animator* animator = nullptr;
  int missing = 0, loaded = 0;
  void EachFrame() override {
    const AnimatorState now = animator->State(animator->Layer("UpBodyLayer"));
    // Time counts in lengths of the clip, so 1 is reached when the shell's clip has played once.
    // It goes on rising after that, because the clip doesn't loop.
    if (missing == 0 || now.name != "Reload_Repeat_Idle" || now.time < 1) return;
    // Starts the same state from its beginning, so that its event is raised again for the next
    // shell.
    animator->Play(now.name, 0, 0);
    --missing, ++loaded;
    // With the last shell this becomes false and the controller leaves for Finish. The restart
    // above then doesn't get as far as the event at 0.1 s, so no ninth shell is heard.
    animator->SetBool("Reload_Repeat", missing > 0);
  }
};

struct Listener : Component {
  std::string heard;
  // If set, the first event heard disables this animator while it is still raising events.
  Animator* toSwitchOff = nullptr;
  void Hear(const char* what) {
    heard += what;
    if (toSwitchOff) toSwitchOff->SetEnabled(false);
  }
};

struct SpineBender : Component {
  SceneObject* spine = nullptr;
  // The turn is relative: it adds up from frame to frame unless the animator puts the bone back in
  // between.
  void AfterFrame() override { spine->Turn({10, 0, 0}); }
};

}

TEST_F(AnimatorTest, EightShellsPlayTheClipEightTimes) {
  auto& loader = figure.root->Add<ShellLoader>();
  auto& listener = figure.root->Add<Listener>();
  loader.animator = animator, loader.missing = 8;
  animator->At("Shell").Add(&listener, &Listener::Hear, "s");
  animator->SetBool("Reload_Repeat", true);
  animator->SetTrigger("Reload");
  // 0.3 s for Reload, eight rounds and a little of Finish. A round gets 0.28 s instead of the
  // clip's 0.25 s, because the restart has to wait for the next frame.
  Play(0.3f + 8 * 0.28f + 0.1f);
  EXPECT_EQ(loader.loaded, 8);
  EXPECT_EQ(listener.heard, "ssssssss");
  EXPECT_EQ(animator->State().name, "Finish");
  Play(0.3f);
  EXPECT_EQ(animator->State().name, "Idle");
}

TEST_F(AnimatorTest, LongFramesSkipNoEvents) {
  auto& listener = figure.root->Add<Listener>();
  animator->At("a").Add(&listener, &Listener::Hear, "a");
  animator->At("b").Add(&listener, &Listener::Hear, "b");
  animator->SetInt("MeleeType", 2);
  PlayFrame();
  EXPECT_EQ(animator->State().tag, "melee");
  // One frame that spans more than two rounds of the clip. The events at 0, 0.05, 0.1, 0.15 and
  // 0.2 s are due by its end, in this order.
  Frame::Run(0.22f);
  EXPECT_EQ(listener.heard, "ababa");
  Frame::Run(0.05f);
  // The event at 0.25 s has been added.
  EXPECT_EQ(listener.heard, "ababab");

  listener.toSwitchOff = animator;
  Frame::Run(0.2f);
  // Four more events fall into this frame, but the listener disables the animator at the first,
  // and the other three must not follow.
  EXPECT_EQ(listener.heard, "abababa");
}

TEST_F(AnimatorTest, AClipThatDoesntRepeatRaisesItsEventsOnce) {
  auto& listener = figure.root->Add<Listener>();
  animator->At("Shell").Add(&listener, &Listener::Hear, "s");
  animator->SetBool("Reload_Repeat", true);
  animator->SetTrigger("Reload");
  // About 1.7 s remain after Reload, nearly seven lengths of the 0.25 s clip. Nothing clears
  // Reload_Repeat or restarts the state, so its event at 0.1 s is passed once.
  Play(2);
  EXPECT_EQ(animator->State().name, "Reload_Repeat_Idle");
  EXPECT_EQ(listener.heard, "s");
}

TEST_F(AnimatorTest, ChangesByOtherCodeDontAccumulate) {
  auto& bender = figure.root->Add<SpineBender>();
  bender.spine = &figure.Bone("Spine");
  // Added after the fixture has given the skeleton to the animator.
  SceneObject& gun = figure.rightHand->AddChild("Gun");
  PlayFrame();
  // The pose after a single turn. The idle clip has no keys for the spine, so this also covers
  // bones that the clip doesn't mention.
  const Quat once = bender.spine->LocalRotation();
  gun.SetLocalPosition({0, 0.1f, 0});
  Play(2);
  EXPECT_TRUE(Near(bender.spine->LocalRotation(), once));
  EXPECT_EQ(gun.LocalPosition(), Vec3(0, 0.1f, 0))
      << "the animator must not move objects that were added to the skeleton later";
  EXPECT_NEAR(figure.Bone("Head").LocalEulerAngles().y, 20, 0.01f);

  // Even without a controller, the animator must undo the turn of the frame before.
  animator->SetController(nullptr);
  Play(0.1f);
  EXPECT_TRUE(Near(bender.spine->LocalRotation(), once));

  animator->SetEnabled(false);  // from now on, the ragdoll controls the bones
  PlayFrame();
  // Nobody puts the spine back now, so the second turn is added to the first.
  EXPECT_FALSE(Near(bender.spine->LocalRotation(), once));
}

TEST_F(AnimatorTest, TransitionsAndDeactivationResetTriggers) {
  // The start state is entered in the first frame, not by SetController.
  EXPECT_EQ(animator->State().name, "");
  // Unknown names do no harm: setting is ignored, and reading gives false or an empty state.
  animator->SetBool("NoSuchParameter", true);
  EXPECT_FALSE(animator->GetBool("NoSuchParameter"));
  EXPECT_EQ(animator->State(animator->Layer("NoSuchLayer")).name, "");
  PlayFrame();
  EXPECT_EQ(animator->State().name, "Idle");

  animator->SetTrigger("Reload");
  // Until a transition uses it, a trigger reads as true.
  EXPECT_TRUE(animator->GetBool("Reload"));
  PlayFrame();
  EXPECT_FALSE(animator->GetBool("Reload")) << "the transition must reset its trigger";
  EXPECT_EQ(animator->State().name, "Reload");

  animator->SetBool("Reload_Repeat", true);
  // Deactivation clears parameters and state at once, without a frame in between.
  figure.root->SetActive(false);
  EXPECT_FALSE(animator->GetBool("Reload_Repeat"));
  EXPECT_EQ(animator->State().name, "");
  // Both are set while the figure is inactive. The trigger must be dropped, or the next frame
  // would enter Reload; the ordinary parameter must survive.
  animator->SetTrigger("Reload");
  animator->SetBool("Reload_Repeat", true);
  figure.root->SetActive(true);
  PlayFrame();
  EXPECT_EQ(animator->State().name, "Idle") << "deactivating the figure must reset the trigger";
  EXPECT_TRUE(animator->GetBool("Reload_Repeat"));
}

TEST_F(AnimatorTest, APauseKeepsTheStateAndThePose) {
  Play(0.5f);
  const float time = animator->State().time;
  Time::SetScale(0);
  // The clip has no keys for the spine, so its pose is no turn at all. The animator must restore
  // it even in a frame in which no time passes.
  figure.Bone("Spine").Turn({10, 0, 0});
  // The trigger must not start a transition during the pause.
  animator->SetTrigger("Reload");
  PlayFrame();
  EXPECT_EQ(animator->State().time, time);
  EXPECT_EQ(animator->State().name, "Idle");
  EXPECT_TRUE(Near(figure.Bone("Spine").LocalRotation(), kNoTurn));
}

// Each transition starts in the middle of the last one, like the legs of a player who runs, stops and steps
// back.
TEST_F(AnimatorTest, AnInterruptedFadeContinuesFromThePoseShown) {
  constexpr int kFades = 12;  // frames
  AddClip("Test/low", R"({ "length": 1, "loop": true, "keys": { "Head": { "turn": [[0, 0, 60, 0]] } } })");
  AddClip("Test/high", R"({ "length": 1, "loop": true, "keys": { "Head": { "turn": [[0, 0, -40, 0]] } } })");
  // The poses turn the head by 20, 60 and -40 degrees, so 100 degrees is the longest way between
  // two of them. "Again" comes first and can ask for High while High is already being shown.
  animator->SetController(Controller(R"({ "parameters": { "Pose": 0, "Again": "trigger" },
      "layers": [ { "name": "Base", "start": "Idle",
        "states": { "Idle": { "clip": "idle" }, "Low": { "clip": "low" }, "High": { "clip": "high" } },
        "transitions": [ { "from": "*", "when": ["Again"], "to": "High", "fade": 0.2 },
                         { "from": "*", "when": ["Pose = 0"], "to": "Idle", "fade": 0.2 },
                         { "from": "*", "when": ["Pose = 1"], "to": "Low", "fade": 0.2 },
                         { "from": "*", "when": ["Pose = 2"], "to": "High", "fade": 0.2 } ] } ] })"));
  Play(0.1f);
  // The signed difference to 0 reads 320 degrees as -40, so passing through 0 doesn't look like a
  // jump.
  const auto turned = [this] { return DeltaAngle(0, figure.Bone("Head").LocalEulerAngles().y); };
  float before = turned();
  for (const int pose : {1, 0, 2, 1, 2, 2, 0}) {
    animator->SetInt("Pose", pose);
    if (pose == 2) animator->SetTrigger("Again");
    // Half of a fade, so the next change interrupts it on the way.
    for (int frame = 0; frame < kFades / 2; ++frame) {
      PlayFrame();
      const float now = turned();
      // exchange stores the new angle and returns that of the last frame. The limit is 100 / 12,
      // about 8.3 degrees per frame; a fade that started from a full pose instead of the one shown
      // would exceed it.
      EXPECT_LE(std::abs(now - std::exchange(before, now)), 100.0f / kFades + 0.1f) << pose << " " << frame;
    }
  }
  // The last pose asked for was 0, so the head must end at the 20 degrees of the idle clip.
  Play(0.2f);
  EXPECT_NEAR(turned(), 20, 0.01f);
}

// For example, the legs of a player who lowers the gun while running.
TEST_F(AnimatorTest, AFadeDoesntHoldUpWhatOtherLayersMove) {
  AddClip("Test/run", R"({ "length": 1, "keys": { "Spine": { "turn": [[0, 0, 0, 0], [1, 0, 60, 0]] },
                                                  "Head": { "turn": [[0, 0, 0, 0], [1, 0, 60, 0]] } } })");
  // The upper layer's None has no clip, so it leaves the bones to Legs. Its Idle moves the head
  // but not the spine.
  animator->SetController(Controller(R"({ "parameters": { "Idle": false },
      "layers": [ { "name": "Legs", "states": { "Run": { "clip": "run" } } },
                  { "name": "Arms", "start": "None", "states": { "None": {}, "Idle": { "clip": "idle" } },
                    "transitions": [ { "from": "None", "when": ["Idle"], "to": "Idle", "fade": 0.2 },
                                     { "from": "Idle", "when": ["!Idle"], "to": "None", "fade": 0.2 } ] } ] })"));
  for (int frame = 0; frame < 40; ++frame) {
    animator->SetBool("Idle", frame >= 10 && frame < 25);
    PlayFrame();
    // Run turns both bones evenly from 0 to 60 degrees, so the angle follows from the time of the
    // first layer.
    const float legs = animator->State().time * 60;
    EXPECT_NEAR(figure.Bone("Spine").LocalEulerAngles().y, legs, 0.01f);
    // In between, the head is wholly or partly under the control of Arms. By frame 39 the fade
    // that began at frame 25 is over.
    if (frame < 10 || frame == 39) {
      EXPECT_NEAR(figure.Bone("Head").LocalEulerAngles().y, legs, 0.01f);
    }
  }
}

TEST_F(AnimatorTest, OnlyTheInvalidPartsOfAFileAreLeftOut) {
  // Three parts are invalid: a clip that isn't registered, a target state that doesn't exist and a
  // condition with an unknown parameter. The other transition from Idle to Lost must stay.
  ExpectError("no clip Test/nowhere");
  ExpectError("from Idle to Gone in layer Base");
  ExpectError("from Idle to Lost in layer Base");
  const auto controller = Controller(R"({ "layers": [ { "name": "Base", "start": "Idle",
      "states": { "Idle": { "clip": "idle" }, "Lost": { "clip": "nowhere" } },
      "transitions": [
        { "from": "Idle", "to": "Gone" }, { "from": "Idle", "when": ["Unknown"], "to": "Lost" },
        { "from": "Idle", "after": 0.5, "to": "Lost" }, { "from": "Lost", "after": 1, "to": "Idle" } ] } ] })");
  // The missing clip is replaced by an empty one of the same name and length 0, so the state Lost
  // can still be entered.
  ASSERT_EQ(controller->Clips().size(), 2u);
  EXPECT_EQ(controller->Clips()[1]->Name(), "nowhere");
  EXPECT_EQ(controller->Clips()[1]->length, 0);
  animator->SetController(controller);
  // Idle lasts 1 s, so its transition is due at 0.5 s.
  Play(0.52f);
  EXPECT_EQ(animator->State().name, "Lost");
  // A clip of length 0 is at its end at once, so the way back to Idle takes a single frame.
  PlayFrame();
  EXPECT_EQ(animator->State().name, "Idle");
}

TEST_F(AnimatorTest, AnOverrideSetPlaysOtherClips) {
  // The set refers to its base controller by name, so that must be registered in the same folder
  // before the set is read.
  Resources::Add("Test/Shotgun", Controller(kShotgun));
  AddClip("Test/m9_reloading", R"({ "length": 2.5 })");
  const auto set = AnimatorController::FromJson(
      Json::parse(R"({ "controller": "Shotgun", "clips": { "reloading": "m9_reloading" } })"), "Test/M9");
  std::string names;
  for (const auto& clip : set->Clips()) names += clip->Name() + " ";
  // The other clip takes the place of the one it overrides, and the order stays the same.
  EXPECT_EQ(names, "idle m9_reloading reloading_idle reloading_finish melee_loop ");
  EXPECT_EQ(set->Clips()[1]->length, 2.5f);
}

TEST_F(AnimatorTest, AHandReachesItsGoalForOneUpdate) {
  struct Grip : Component {
    Animator* animator = nullptr;
    Vec3 goal{0};
    // The goal holds for one update, so it has to be set again whenever the animator asks for it.
    void Set() { animator->leftHand = {goal, Euler(0, 90, 0), 1, 1}; }
  };
  // One frame puts the figure into its idle pose, so that the position read below is the one to
  // which the hand must return.
  PlayFrame();
  auto& grip = figure.root->Add<Grip>();
  grip.animator = animator;
  const Vec3 atRest = figure.leftHand->Position();
  grip.goal = atRest + Vec3(0.05f, 0.2f, 0.15f);
  animator->OnHandIk.Add(&grip, &Grip::Set);
  PlayFrame();
  EXPECT_LT(Distance(figure.leftHand->Position(), grip.goal), 0.002f);
  EXPECT_TRUE(Near(figure.leftHand->Rotation(), Euler(0, 90, 0)));
  // Nobody sets a goal any more, so the next frame must show the hand where the clip leaves it.
  animator->OnHandIk.Clear();
  PlayFrame();
  EXPECT_LT(Distance(figure.leftHand->Position(), atRest), 0.001f);
}

TEST_F(AnimatorTest, ASteadyFrameAllocatesNothing) {
  // Entering the first state may allocate memory, so this happens before the count starts.
  Play(0.5f);
  EXPECT_EQ(AllocationsOf([this] { Play(1); }), 0);
}
