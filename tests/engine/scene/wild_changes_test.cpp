// Makes random changes to the scene's tree, most of them from hooks and routines. The address sanitizer
// detects access to freed memory, and the test checks that the tree is still consistent.
#include "engine/base/random.h"
#include "engine/scene/find.h"
#include "engine/scene/frame.h"
#include "engine/scene/scenes.h"
#include "engine/scene/template.h"
#include "tests/support/world_test.h"

namespace {

constexpr int kDeepest = 3;  // how deeply changes may be nested
// Destroyed objects count as well, until the test removes them from `known` after the frame.
constexpr int kMostKnown = 200;

Random dice{1};
// A Ref becomes null when its object is destroyed, so an old entry yields null instead of a
// dangling pointer.
std::vector<Ref<SceneObject>> known;
int depth = 0, created = 0, ended = 0;

void ChangeSomething();

// Makes random changes from its hooks and its routine, so that the tree changes while the engine
// is still busy with it.
class Wild : public Component {
 public:
  // The component may be destroyed between two steps. The routine must not be resumed then,
  // because it uses the component's memory.
  Routine Wander() {
    for (int i = 0; i < 5; ++i) {
      co_await NextFrame();
      MayChange(20);
    }
  }

 private:
  void WhenCreated() override {
    ++created;
    MayChange(15);
  }
  void WhenEnabled() override { MayChange(15); }
  void WhenStarted() override { MayChange(15); }
  void EachFrame() override { MayChange(5); }
  void AfterFrame() override { MayChange(3); }
  void WhenDisabled() override { MayChange(15); }
  void WhenDestroyed() override {
    ++ended;
    MayChange(15);
  }

  // With a `percent` of 15, the numbers 0 to 14 lead to changes. These can call further hooks that
  // come back here, which `depth` stops at three levels.
  void MayChange(int percent) {
    if (depth == kDeepest || dice.Below(0, 100) >= percent) return;
    ++depth;
    for (int i = dice.Between(1, 3); i > 0; --i) ChangeSomething();
    --depth;
    ++changes_;  // this must still be valid memory, no matter what the changes have destroyed
  }
  int changes_ = 0;
};

void AddWild(SceneObject& object) {
  // Comes before Add, which can run WhenCreated at once. The changes made there may already pick
  // this object or destroy it.
  known.push_back(&object);
  object.Add<Wild>();
}

// Changes `one` several times, even if it has been destroyed in the meantime.
void Change(SceneObject& one, SceneObject* other) {
  static const Template pair([](SceneObject& root) {
    AddWild(root);
    AddWild(root.AddChild("half"));
  });
  // `b` may be null, `a` itself or one of its descendants, so some calls ask for changes that are
  // impossible in a tree.
  static const std::vector<std::function<void(SceneObject&, SceneObject*)>> ways{
      [](SceneObject& a, SceneObject*) { AddWild(a.AddChild("child")); },
      [](SceneObject& a, SceneObject* b) { a.SetParent(b); },
      [](SceneObject& a, SceneObject*) { a.SetParent(nullptr); },
      [](SceneObject& a, SceneObject*) { a.SetSiblingIndex(dice.Below(0, 3)); },
      [](SceneObject& a, SceneObject*) { a.SetActive(!a.ActiveSelf()); },
      [](SceneObject& a, SceneObject*) { Destroy(&a, dice.Below(0, 2) * 0.05f); },
      [](SceneObject& a, SceneObject*) { DestroyNow(&a); },
      [](SceneObject& a, SceneObject*) { KeepAcrossScenes(a.Root()); },
      [](SceneObject& a, SceneObject*) { Destroy(a.Get<Wild>()); },
      [](SceneObject& a, SceneObject*) {
        Wild& wild = a.Add<Wild>();
        // The hooks of the new component may have switched the object off during Add.
        if (a.Active()) wild.StartRoutine(wild.Wander());
      },
      [](SceneObject&, SceneObject* b) { Instantiate(pair, b); },
  };
  for (int i = dice.Between(1, 3); i > 0; --i) ways[dice.Below(0, static_cast<int>(ways.size()))](one, other);
}

void ChangeSomething() {
  const auto pick = [] {
    return known.empty() ? nullptr : known[dice.Below(0, static_cast<int>(known.size()))].Get();
  };
  SceneObject* const one = pick();
  SceneObject* const other = pick();
  if (known.size() >= kMostKnown) return;
  // Without a living first choice, for example because it was destroyed in this frame, a new root
  // is added.
  one ? Change(*one, other) : AddWild(Create("root"));
}

// Walks down from the given objects. A failed ASSERT leaves just the current call, so the callers
// go on, and the test's loops stop through HasFailure.
void ExpectWhole(const std::vector<SceneObject*>& objects, const SceneObject* parent) {
  for (const SceneObject* object : objects) {
    ASSERT_EQ(object->Parent(), parent);
    ASSERT_TRUE(Ref<const SceneObject>(object)) << "a destroyed object is still in the tree";
    for (const Component* component : object->Components()) ASSERT_EQ(&component->Owner(), object);
    ExpectWhole(object->Children(), object);
  }
}

class WildChangesTest : public WorldTest {};

TEST_F(WildChangesTest, KeepTheTreeConsistent) {
  for (const char* scene : {"one", "other"}) {
    Scenes::Register(scene, [] {
      for (int i = 0; i < 3; ++i) AddWild(Create("root"));
    });
  }
  for (int seed = 1; seed <= 30 && !HasFailure(); ++seed) {
    SCOPED_TRACE(seed);
    // The tree and `known` carry over from the previous seed, so a failing seed also depends on
    // those before it.
    dice = Random(seed);
    for (int frame = 0; frame < 40 && !HasFailure(); ++frame) {
      // Loads at frames 0 and 20. Seed 1 asks for scene 1 and then 0, seed 2 for 0 and then 1, so
      // a scene is also replaced by itself.
      if (frame % 20 == 0) Scenes::Load((seed + frame / 20) % 2);
      ChangeSomething();
      PlayFrame();
      std::erase(known, nullptr);
      ExpectWhole(SceneRoots(), nullptr);
      ExpectWhole(PersistentRoots(), nullptr);
    }
  }
  depth = kDeepest;  // prevents further changes
  for (const auto* roots : {&SceneRoots(), &PersistentRoots()}) {
    // Goes through a copy, because DestroyNow changes the list of roots.
    for (SceneObject* root : std::vector(*roots)) DestroyNow(root);
  }
  EXPECT_GT(created, 1000);
  EXPECT_EQ(ended, created) << "WhenDestroyed must be called for every object that was created";
}

}
