// A fight between seven figures in the yard. It uses all parts of the scene at the same time.
#include "engine/animation/animator.h"
#include "engine/base/random.h"
#include "engine/navigation/nav_agent.h"
#include "engine/physics/casts.h"
#include "engine/physics/character_mover.h"
#include "engine/physics/rigid_body.h"
#include "engine/picture/renderers.h"
#include "engine/pools/pool.h"
#include "engine/scene/find.h"
#include "engine/sound/sound.h"
#include "engine/time/time.h"
#include "engine/trees/tree.h"
#include "tests/support/allocations.h"
#include "tests/support/test_figure.h"
#include "tests/support/world_test.h"
#include "tests/support/yard.h"

namespace {

constexpr int kFigures = 7, kHealth = 3;
// BuildFigure gives this height to the agent as its base offset, and Approach subtracts it from
// goals, which are positions of pivots, to get a point on the ground.
constexpr float kPivot = 0.95f;  // height of a figure's pivot above the ground
constexpr float kRange = 9;      // metres
constexpr float kShotPause = 0.4f;
// The highest number of bullets in flight may differ this much between the two halves of the fight.
constexpr int kMoreShotsInTheAir = 5;

// What one of the seven participants has done in all of its lives.
struct Record {
  float walked = 0;
  int shots = 0, hits = 0, deaths = 0, jumps = 0;
};

class Fighter : public Component {
 public:
  int seat = 0, health = kHealth;
  bool jumping = false;
  // FindTarget clears this before each search, so it is empty when nobody else is alive. Aim
  // dereferences it, so callers must test it first.
  Ref<Fighter> target;
  Ref<Tree> brain;
  NavAgent& Agent() const { return *Get<NavAgent>(); }
  bool Alive() const { return health > 0; }
};
class FighterVariable : public SharedVariableOf<Ref<Fighter>> {};

struct Skirmish {
  // Indexed by seat, so the counts go on when a killed figure is replaced.
  std::array<Record, kFigures> records;
  // Also indexed by seat. Spawn overwrites the entry, so the seat of a killed figure has its
  // successor before Hit returns.
  std::array<Ref<Fighter>, kFigures> fighters;
  // Stopped trees without a figure, used as a stack: the tree stored last is taken first.
  std::vector<Ref<Tree>> idleTrees;
  std::vector<Vec3> spawns;
  std::shared_ptr<Template> figure, bullet, bang;
  std::shared_ptr<AnimatorController> controller;
  Ref<SceneObject> treeStore;
  int treesMade = 0;
  // While this is set, Approach doesn't return Success, so the sequence doesn't go on to Shoot.
  bool truce = false;

  void Spawn(int seat);
  Tree& TakeTree();
  void Hit(Fighter& struck, Fighter& by);
};
// The tasks are named in the tree's JSON and get no reference to the fixture, so they reach the
// shared state through this pointer. It must be set before the first figure is built, because
// BuildFigure reads the controller from it.
Skirmish* skirmish = nullptr;

// Reverses what Hit did to a stored tree: the object is activated first, then the component. A new
// tree is made and counted just when the store is empty.
Tree& Skirmish::TakeTree() {
  if (idleTrees.empty()) {
    ++treesMade;
    return Create("Brain").Add<Tree>("test/skirmish");
  }
  Tree& tree = *idleTrees.back();
  idleTrees.pop_back();
  tree.Owner().SetActive(true);
  tree.SetEnabled(true);
  return tree;
}

// The place is picked at random, so two figures can start at the same point. Health and target
// start afresh with the new component, while the seat links it to the counts of its earlier lives.
void Skirmish::Spawn(int seat) {
  const Vec3 place = Random::Shared().Pick(spawns);
  auto& fighter = *Instantiate(*figure, place, kNoTurn).Get<Fighter>();
  fighter.seat = seat;
  fighters[seat] = &fighter;
  Tree& tree = TakeTree();
  tree.Owner().SetParent(&fighter.Owner());
  // A tree from the store last served a dead figure. FighterTask::Me dereferences this variable
  // without a check, so it must name the new figure before a task runs.
  tree.SetVariableValue("Me", &fighter);
  fighter.brain = &tree;
}

// Runs while the shooter's behaviour tree is being updated. The tree of a killed figure is stopped, stored
// and immediately given to the next one.
void Skirmish::Hit(Fighter& struck, Fighter& by) {
  ++records[by.seat].hits;
  // Health goes 3, 2, 1, 0, and the third hit passes this line. A further hit would make it -1 and
  // return here, so a tree can't be stored twice for one death.
  if (--struck.health != 0) return;
  ++records[struck.seat].deaths;
  Tree& tree = *struck.brain;
  tree.SetEnabled(false);
  // The tree is a child of the figure and must leave it before the figure is destroyed, or it
  // couldn't be used again.
  tree.Owner().SetParent(treeStore.Get());
  tree.Owner().SetActive(false);
  // This must come before Spawn, which then takes this same tree instead of creating another.
  idleTrees.push_back(&tree);
  Destroy(&struck.Owner());
  Spawn(struck.seat);
}

class FighterTask : public Action {
 public:
  FIELDS(FighterTask, me)
  std::shared_ptr<FighterVariable> me;

 protected:
  Fighter& Me() const { return *me->Value(); }
  Record& Notes() const { return skirmish->records[Me().seat]; }
  // For a standing figure this is 0.95 + 0.35 = 1.3 m above the ground. The offset is straight up,
  // so turning the figure doesn't move the point.
  static Vec3 ChestOf(const Fighter& fighter) { return fighter.Owner().Position() + kUp * 0.35f; }

  // Returns the target if a shot would hit it.
  Fighter* Aim() const {
    const Vec3 from = ChestOf(Me()), way = ChestOf(*Me().target) - from;
    // The limit on height makes figures on different levels walk on: a target 3 m higher on the
    // platform is refused even when it is close.
    if (Length(way) > kRange || std::abs(way.y) > 1) return nullptr;
    CastFilter filter;
    // The ray starts inside the shooter, whose own parts would otherwise stop it.
    filter.skip = &Me().Owner();
    const auto hit = Physics::Ray(from, way, kRange, filter);
    // The ray can meet a bone, so the fighter is looked for above the object. It may be a
    // different fighter who stands in the way, and that one is then returned and hit.
    Fighter* struck = hit ? hit->object->GetAbove<Fighter>() : nullptr;
    return struck && struck->Alive() ? struck : nullptr;
  }
};

class FindTarget : public FighterTask {
 protected:
  TaskResult EachTick() override {
    Me().target = nullptr;
    float nearest = kInfinity;
    for (const Ref<Fighter>& other : skirmish->fighters) {
      // Seats that are still empty, the searcher and the dead don't count.
      if (!other || other.Get() == &Me() || !other->Alive()) continue;
      const float distance = Distance(other->Owner().Position(), Me().Owner().Position());
      // The comma joins both assignments under the condition. With equal distances, the lower seat
      // stays the target.
      if (distance < nearest) nearest = distance, Me().target = other;
    }
    return Me().target ? TaskResult::Success : TaskResult::Failure;
  }
};

class Approach : public FighterTask {
 protected:
  TaskResult EachTick() override {
    NavAgent& agent = Me().Agent();
    // This test comes first: during a jump the routine moves the figure, and the jump must be
    // finished even if the target has died. It also prevents a second routine for the same link.
    if (Me().jumping) return TaskResult::Running;
    if (!Me().target || !Me().target->Alive()) return TaskResult::Failure;
    if (agent.Link()) {
      StartRoutine(Jump(Me()));
      return TaskResult::Running;
    }
    // In a truce, the figures return to their spawn points. Otherwise, those that stand next to their target
    // wouldn't move.
    const Vec3 goal = skirmish->truce ? skirmish->spawns[Me().seat] : Me().target->Owner().Position();
    // The index above is the seat, so there must be at least kFigures spawn points. It gives the
    // figures different goals in a truce, which keeps them walking.
    agent.SetDestination(goal - kUp * kPivot);
    if (!agent.HasPath()) return TaskResult::Failure;
    // A truce skips Aim and leaves the agent moving, so the task keeps running. In the fight, the
    // agent stops as soon as a shot would hit somebody.
    agent.stopped = !skirmish->truce && Aim();
    Notes().walked += Length(agent.Velocity()) * Time::FrameTime();
    return agent.stopped ? TaskResult::Success : TaskResult::Running;
  }

 private:
  // Moves the figure over a link by hand, one position per frame. The agent must be on a link when
  // this starts, because the link is read without a check.
  static Routine Jump(Fighter& me) {
    me.jumping = true;
    ++skirmish->records[me.seat].jumps;
    NavAgent& agent = me.Agent();
    // The agent must neither cross the link by itself nor walk on while the routine sets the
    // position.
    agent.crossesLinks = false;
    agent.stopped = true;
    const NavLink link = *agent.Link();
    // A link of 5 m takes 0.7 s.
    const float seconds = Distance(link.start, link.end) * 0.14f;
    for (float share = 0; share < 1; share += Time::FrameTime() / seconds) {
      // The parabola is 0 at both ends and 10 * (0.5 - 0.25) = 2.5 m at the middle, added to the
      // straight line between the ends.
      const float lift = 10 * (share - share * share) + kPivot;
      me.Owner().SetPosition(Lerp(link.start, link.end, share) + kUp * lift);
      co_await NextFrame();
    }
    agent.FinishLink();
    agent.crossesLinks = true;
    agent.stopped = false;
    // Cleared last, so that Approach doesn't steer the agent before it has left the link.
    me.jumping = false;
  }
};

class Shoot : public FighterTask {
 protected:
  // The whole shot happens here, once per start of the task; EachTick just waits for the pause to
  // end.
  void WhenStarted() override {
    next_ = Time::Now() + kShotPause;
    ++Notes().shots;
    Me().Owner().Get<Animator>()->SetTrigger("Shoot");
    const Vec3 muzzle = ChestOf(Me());
    if (Me().target) Me().Owner().LookAt(Me().target->Owner().Position());
    Pool& pool = *Pools::Find("Skirmish");
    // The bullet returns after 0.5 s but the pause is 0.4 s, so a figure that keeps firing has two
    // bullets out for a moment. For seven figures that makes 14, within the pool's limit of 20.
    pool.Return(pool.Take(*skirmish->bullet, muzzle, Me().Owner().Rotation()), 0.5f);
    pool.Take(*skirmish->bang, muzzle, kNoTurn);
    // Aims anew, because the figures may have moved since Approach succeeded. Without a hit, the
    // shot still counts in the record.
    if (Fighter* struck = Me().target ? Aim() : nullptr) skirmish->Hit(*struck, Me());
  }
  TaskResult EachTick() override { return Time::Now() < next_ ? TaskResult::Running : TaskResult::Success; }

 private:
  double next_ = 0;
};

// The sequence goes on to the next task when one succeeds, so Shoot runs after a target was found
// and came into view. "Me" must match the name that Spawn sets.
const char* const kBrain = R"({ "variables": { "Me": "FighterVariable" }, "needs": ["Me"],
  "root": { "task": "Sequence", "children": [
    { "task": "FindTarget" }, { "task": "Approach" }, { "task": "Shoot" } ] } })";

// The clips last 0.3 s, so the figure is on its way back to Walk before the next shot, at least
// 0.4 s later, sets the trigger again.
const char* const kAnimator =
    R"({ "parameters": { "Shoot": "trigger" }, "layers": [ { "name": "Body", "start": "Walk",
  "states": { "Walk": { "clip": "walk" }, "Shoot": { "clip": "shoot", "tag": "shooting" } },
  "transitions": [ { "from": "*", "when": ["Shoot"], "to": "Shoot" },
                   { "from": "Shoot", "after": 1, "to": "Walk", "fade": 0.1 } ] } ] })";

void BuildFigure(SceneObject& root) {
  const TestFigure figure = BuildTestFigure(root);
  root.Add<CharacterMover>();
  root.Add<NavAgent>().baseOffset = kPivot;
  auto& animator = root.Add<Animator>();
  animator.skeleton = figure.skeleton;
  animator.SetController(skirmish->controller);
  root.Add<Fighter>();
}

int CountObjects() {
  // A lambda can't name itself, so it receives itself as an argument. A root with two childless
  // children counts as 3.
  const auto count = [](const auto& self, const SceneObject& object) -> int {
    int sum = 1;
    for (const SceneObject* child : object.Children()) sum += self(self, *child);
    return sum;
  };
  int sum = 0;
  for (const auto* roots : {&SceneRoots(), &PersistentRoots()}) {
    for (const SceneObject* root : *roots) sum += count(count, *root);
  }
  return sum;
}

class AllTogetherTest : public WorldTest {
 protected:
  // The order matters: the clips come before the controller, the controller before the figure's
  // template, and the tree file, task types, pool and spawn points before the first Spawn.
  AllTogetherTest() {
    skirmish = &skirmish_;
    for (const char* clip : {"walk", "shoot"}) {
      Resources::Add(std::string("test/") + clip,
                     AnimationClip::FromJson(Json::parse(R"({ "length": 0.3, "loop": true, "keys": { "Spine":
                       { "turn": [[0, 0, 0, 0], [0.15, 10, 0, 0], [0.3, 0, 0, 0]] } } })"),
                                             clip));
    }
    skirmish_.controller = AnimatorController::FromJson(Json::parse(kAnimator), "test/animator");
    Resources::Add("test/skirmish", std::make_shared<TreeFile>(Json::parse(kBrain)));
    TreeTypes::AddVariable<FighterVariable>();
    TreeTypes::AddTask<FindTarget>();
    TreeTypes::AddTask<Approach>();
    TreeTypes::AddTask<Shoot>();

    skirmish_.figure = Template::Register("test/figure", &BuildFigure);
    // The bullet is just a box to look at. The ray in Aim decides who is hit.
    skirmish_.bullet = Template::Register(
        "test/bullet", [](SceneObject& root) { root.Add<MeshRenderer>().mesh = Mesh::UnitBox(); });
    skirmish_.bang = Template::Register("test/bang", [](SceneObject& root) {
      auto& source = root.Add<AudioSource>();
      source.clip = std::make_shared<AudioClip>(0.3f, 1000);
      source.playsAtStart = true;
    });
    Pools::Create("Skirmish").For(*skirmish_.bullet).limit = 20;

    for (const PlacedSpawn& spawn : BuildYard(Create("Yard")).spawns)
      skirmish_.spawns.push_back(spawn.object->Position());
    skirmish_.spawns.push_back({9, 3 + kPivot, 0});  // on the platform
    skirmish_.treeStore = &Create("Trees");
    for (int seat = 0; seat < kFigures; ++seat) skirmish_.Spawn(seat);
  }

  bool SomebodyJumps() const {
    return std::any_of(skirmish_.fighters.begin(), skirmish_.fighters.end(), [](const Ref<Fighter>& fighter) {
      // A figure that has reached a link counts too, since Approach starts the routine at its next
      // tick.
      return fighter->jumping || fighter->Agent().Link();
    });
  }
  Skirmish skirmish_;
};

TEST_F(AllTogetherTest, SixtySecondsOfFightingInTheYard) {
  int objectsEarly = 0, objectsLate = 0;
  for (int frame = 0; frame < 3000; ++frame) {
    PlayFrame();
    // Keeps the highest count of each half. Objects left behind by shots or deaths would make the
    // second one grow.
    int& most = frame < 1500 ? objectsEarly : objectsLate;
    most = std::max(most, CountObjects());
    for (const Ref<Fighter>& fighter : skirmish_.fighters) {
      for (const RigidBody* bone : fighter->Owner().GetAllBelow<RigidBody>())
        ASSERT_TRUE(IsFinite(bone->Owner().Position()) && IsRotation(bone->Owner().Rotation()));
      ASSERT_TRUE(IsFinite(fighter->Agent().Velocity()));
      // A standing figure's pivot is at 0.95 m, so this fails once a figure sinks about 15 cm into
      // the ground.
      ASSERT_GT(fighter->Owner().Position().y, 0.8f);
    }
  }
  int jumps = 0;
  for (const Record& record : skirmish_.records) {
    SCOPED_TRACE(&record - skirmish_.records.data());
    EXPECT_GT(record.walked, 10);
    EXPECT_GT(record.hits, 0);
    EXPECT_GT(record.deaths, 0);
    jumps += record.jumps;
  }
  EXPECT_GT(jumps, 0);
  // The constructor makes seven trees, and each death stores one before it takes one.
  EXPECT_LE(skirmish_.treesMade, kFigures + 1) << "the behaviour trees of dead figures must be used again";
  EXPECT_LE(objectsLate, objectsEarly + kMoreShotsInTheAir);
  EXPECT_LE(Sound::Voices().size(), 20u);

  // The figures walk without shooting, until the last bullets have returned to their pool.
  skirmish_.truce = true;
  // Bullets stay out for 0.5 s, so 0.6 s is enough for those fired just before the truce.
  Play(0.6f);
  int steadyFrames = 0;
  float walked = 0;
  for (int frame = 0; frame < 100; ++frame) {
    // Tested before and after the frame, because a jump can end or begin within it.
    const bool jumped = SomebodyJumps();
    const long allocations = AllocationsOf([&] { PlayFrame(); });
    if (jumped || SomebodyJumps()) continue;  // each jump starts a routine, which allocates memory
    ++steadyFrames;
    for (const Ref<Fighter>& fighter : skirmish_.fighters)
      walked += Length(fighter->Agent().Velocity()) * 0.02f;
    EXPECT_EQ(allocations, 0) << "memory was allocated in frame " << frame;
  }
  // Without enough frames free of jumps, or without movement in them, the check for allocations
  // would prove nothing.
  EXPECT_GT(steadyFrames, 20);
  EXPECT_GT(walked, 5);
}

}
