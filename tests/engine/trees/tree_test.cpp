/*
 * Tests trees of tasks that are built from JSON: the order in which tasks run, how they end, and
 * which faults and values are refused. Plant wraps a root task into a whole file and creates its
 * tree. The Note tasks write to one shared text, which the tree gets through its variable "Notes",
 * and the tests compare this text frame by frame. A tree doesn't run before that variable has a
 * value, so a test must set it, mostly through Record.
 */
#include "engine/trees/tree.h"

#include "engine/scene/find.h"
#include "tests/support/world_test.h"

namespace {

struct Notes {
  std::string text;
};
// Holds a shared pointer, so the tasks and the test write to the same text.
class NotesVariable : public SharedVariableOf<std::shared_ptr<Notes>> {};
enum class Mood { Calm, Angry };
class MoodVariable : public SharedVariableOf<Mood> {};

// Writes its letter and "0" when it is set up, "1" when it starts, and the letter alone in each tick. Returns
// the given results in turn.
class Note : public Action {
 public:
  // The trees that run leave "notes" out of their JSON, and the field is still bound to the
  // variable "Notes".
  FIELDS(Note, notes, letter, results)
  std::shared_ptr<NotesVariable> notes;
  std::string letter, results = "S";

 protected:
  void WhenSetUp() override { notes->Value()->text += letter + "0 "; }
  void WhenStarted() override { notes->Value()->text += letter + "1 "; }
  // Takes one letter of `results` per tick and starts over at the end: S succeeds, F fails, T
  // throws, and others such as R keep running. The text must not be empty, because the position is
  // taken modulo its length.
  TaskResult EachTick() override {
    notes->Value()->text += letter + " ";
    const char result = results[ticks_++ % results.size()];
    if (result == 'T') throw std::runtime_error("thrown by the task");
    return result == 'S' ? TaskResult::Success : result == 'F' ? TaskResult::Failure : TaskResult::Running;
  }

 private:
  // Not reset when the task starts again, so "RS" goes on from where it was.
  std::size_t ticks_ = 0;
};

std::function<void()> sideEffect;
int routineSteps = 0;

// Calls the side effect, and starts a routine that would never end.
class Strike : public Action {
 protected:
  void WhenStarted() override { StartRoutine(Count()); }
  TaskResult EachTick() override {
    // Empties the variable before the call, so the side effect happens once although the task
    // ticks again in later frames.
    if (const auto call = std::exchange(sideEffect, {})) call();
    return TaskResult::Success;
  }

 private:
  // Static, so it uses nothing of the task, and `routineSteps` shows whether it still runs.
  static Routine Count() {
    for (;;) {
      ++routineSteps;
      co_await NextFrame();
    }
  }
};

class TreeTest : public WorldTest {
 protected:
  // The names must be known before Plant reads a file that uses them.
  TreeTest() {
    TreeTypes::AddTask<Note>();
    TreeTypes::AddTask<Strike>();
    TreeTypes::AddVariable<NotesVariable>();
    TreeTypes::AddVariable<MoodVariable>();
  }
  Tree& Plant(const std::string& root) {
    // The root must be valid JSON, because the parsed result is dereferenced without a check.
    const auto file = ParseJson(R"({"variables": {"Notes": "NotesVariable", "Mood": "MoodVariable",
                                    "Target": "SharedTransform"}, "needs": ["Notes"], "root": )" +
                                    root + "}",
                                "a test's tree");
    return Create("Tree").Add<Tree>(TreeFile(*file));
  }
  // Returns what the tree's tasks have written in each frame.
  std::string Record(Tree& tree, int frames) {
    // A new text for each call, so a second record of the same tree starts empty.
    const auto notes = std::make_shared<Notes>();
    EXPECT_TRUE(tree.SetVariableValue("Notes", notes));
    for (int i = 0; i < frames; ++i) {
      Play(0.02f);
      notes->text += "| ";
    }
    return notes->text;
  }
};

TEST_F(TreeTest, RunsItsTasksInOrder) {
  const auto note = [](const char* letter, const char* results) {
    return std::string(R"({"task": "Note", "letter": ")") + letter + R"(", "results": ")" + results + "\"}";
  };
  const auto parent = [](const char* name, const std::string& children) {
    return std::string(R"({"task": ")") + name + R"(", "children": [)" + children + "]}";
  };
  struct Case {
    std::string root, record;
  };
  // Tasks are set up once, in order, before the first one starts, even those that are never
  // reached. In the second case b returns Running in frame 1, so frame 2 begins with "b " alone,
  // and then c starts. Repeat keeps running after its child fails, so the b behind it never
  // starts.
  for (const Case& one : {
           Case{note("a", "F"), "a0 a1 a | a1 a | "},  // the tree starts again when its root has finished
           Case{parent("Sequence", note("a", "S") + "," + note("b", "RS") + "," + note("c", "F")),
                // A running task continues without starting its parents again.
                "a0 b0 c0 a1 a b1 b | b c1 c | "},
           Case{parent("Selector", note("a", "F") + "," + note("b", "S") + "," + note("c", "S")),
                "a0 b0 c0 a1 a b1 b | a1 a b1 b | "},
           Case{parent("Selector", parent("Invert", note("a", "S")) + "," + note("b", "S")),
                "a0 b0 a1 a b1 b | a1 a b1 b | "},
           Case{parent("Sequence", parent("ForceSuccess", note("a", "F")) + "," + note("b", "F")),
                "a0 b0 a1 a b1 b | a1 a b1 b | "},
           Case{parent("Sequence", parent("Repeat", note("a", "F")) + "," + note("b", "S")),
                "a0 b0 a1 a | a1 a | "},
       }) {
    Tree& tree = Plant(one.root);
    EXPECT_EQ(Record(tree, 2), one.record);
    DestroyNow(&tree.Owner());
  }
}

TEST_F(TreeTest, AtMostEndsTasksThatTakeTooLong) {
  // The note sits in an inner Sequence, so AtMost has to end a whole branch and not just its
  // direct child.
  const auto root = [](const std::string& results) {
    return R"({"task": "Sequence", "children": [
        {"task": "AtMost", "seconds": 0.05, "children": [
          {"task": "Sequence", "children": [{"task": "Note", "letter": "a", "results": ")" +
           results + R"("}]}]},
        {"task": "Note", "letter": "b"}]})";
  };
  // After the start, 0.02, 0.04 and 0.06 s have passed in frames 2, 3 and 4. The limit of 0.05 s
  // is exceeded in frame 4, where a no longer ticks and the outer Sequence goes on to b.
  EXPECT_EQ(Record(Plant(root("R")), 5), "a0 b0 a1 a | a | a | b1 b | a1 a | ");
  // The failure passes through AtMost and ends the outer Sequence, so b never starts.
  EXPECT_EQ(Record(Plant(root("F")), 2), "a0 b0 a1 a | a1 a | ")
      << "a task that has finished must keep its result";
}

TEST_F(TreeTest, WaitsForItsNeedsAndRestartsAfterAStop) {
  Tree& tree = Plant(R"({"task": "Sequence", "children": [{"task": "Note", "letter": "a"},
                                                          {"task": "Note", "letter": "b", "results": "R"}]})");
  // Notes has no value yet. A tree that ran now would write through an empty pointer.
  Play(0.1f);
  EXPECT_EQ(Record(tree, 2), "a0 b0 a1 a b1 b | b | ");
  tree.SetEnabled(false);
  EXPECT_EQ(Record(tree, 1), "| ");
  tree.SetEnabled(true);
  // The tree starts from a again instead of continuing b, but doesn't repeat the setup, or "a0 b0"
  // would appear.
  EXPECT_EQ(Record(tree, 1), "a1 a b1 b | ");
}

TEST_F(TreeTest, TasksMayStopTheirOwnAndOtherTrees) {
  Tree& killer =
      Plant(R"({"task": "Sequence", "children": [{"task": "Strike"}, {"task": "Note", "letter": "k"}]})");
  Tree& neighbour = Plant(R"({"task": "Note", "letter": "n"})");
  Tree& pooled = Plant(R"({"task": "Note", "letter": "p", "results": "R"})");
  Tree& last = Plant(R"({"task": "Note", "letter": "l"})");
  pooled.Owner().SetActive(false);
  const auto notes = std::make_shared<Notes>();
  for (Tree* tree : {&killer, &neighbour, &pooled, &last}) tree->SetVariableValue("Notes", notes);

  // Runs in the middle of the update, inside the first tree's task, while the other trees still
  // wait for their turn.
  sideEffect = [&] {
    DestroyNow(&neighbour.Owner());
    killer.Owner().SetActive(false);
    killer.Owner().SetActive(true);  // the pool gives it to the next unit immediately
    pooled.Owner().SetActive(true);
  };
  Play(0.02f);
  // The destroyed neighbour writes nothing, and k isn't started, because its tree was switched off
  // and on while its first task ran.
  EXPECT_EQ(notes->text, "k0 l0 l1 l ") << "a tree activated during an update must start in the next frame";
  // The single step is the one made at once by StartRoutine.
  EXPECT_EQ(routineSteps, 1) << "the routine of the tree's previous owner must have stopped";
  notes->text.clear();
  Play(0.02f);
  // The killer now comes after l, because activating it again put it behind the trees that stayed
  // active. It was already set up, so "k0" is missing, while the pooled tree is set up now.
  EXPECT_EQ(notes->text, "l1 l k1 k p0 p1 p ");
}

TEST_F(TreeTest, ATaskThatThrowsFails) {
  Tree& tree = Plant(R"({"task": "Selector", "children": [{"task": "Note", "letter": "a", "results": "T"},
                                                          {"task": "Note", "letter": "b"}]})");
  ExpectError("thrown by the task");
  // The letter is written before the exception. The Selector treats the exception as a failure and
  // tries b.
  EXPECT_EQ(Record(tree, 1), "a0 b0 a1 a b1 b | ");
}

TEST_F(TreeTest, ErrorsInAFileAreLoggedWithTheirPlace) {
  for (const auto& [root, fault] : std::map<std::string, std::string>{
           {R"({"task": "Selector", "children": [{"task": "Dance"}]})",
            "root/Selector[0]/Dance: there is no task"},
           {R"({"task": "Note", "volume": 1})", "root/Note: field \"volume\""},
           {R"({"task": "Note", "letter": 1})", "root/Note: letter: expected a text"},
           {R"({"task": "Note", "notes": "Target"})", "root/Note: field \"notes\" can't be bound"},
           {R"({"task": "Note", "notes": "Nothing"})",
            "root/Note: field \"notes\" refers to an unknown variable"},
           {R"({"task": "Invert"})", "root/Invert: this task takes one child"}}) {
    // Must come before Plant, which already logs the fault.
    ExpectError(fault);
    Tree& tree = Plant(root);
    // A faulty file still gives a tree with its variables, so callers can set them, but none of
    // its tasks is set up or run.
    EXPECT_TRUE(tree.GetVariable("Notes"));
    EXPECT_EQ(Record(tree, 1), "| ");
  }
}

TEST_F(TreeTest, VariablesRefuseValuesOfOtherTypes) {
  Tree& tree = Plant(R"({"task": "Strike"})");
  SceneObject& target = Create("Target");
  EXPECT_TRUE(tree.SetVariableValue("Target", &target));
  EXPECT_FALSE(tree.SetVariableValue("Target", &tree));
  EXPECT_FALSE(tree.SetVariableValue("Target", 1.0f));
  EXPECT_FALSE(tree.SetVariableValue("Nothing", &target));
  const auto variable = std::dynamic_pointer_cast<SharedTransform>(tree.GetVariable("Target"));
  // The refused values have left the earlier one in place.
  EXPECT_EQ(variable->Value(), Ref<SceneObject>(&target));
  DestroyNow(&target);
  // The variable doesn't keep the object alive, and notices that it is gone.
  EXPECT_EQ(variable->ToString(), "null");

  EXPECT_TRUE(tree.SetVariableValue("Mood", Mood::Angry));
  // An enum has no empty value, so null is refused and Angry stays.
  EXPECT_FALSE(tree.SetVariableValue("Mood", nullptr));
  EXPECT_EQ(tree.GetVariable("Mood")->ToString(), "Angry");
}

}
