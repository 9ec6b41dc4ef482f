// Bots on a field. Each test gives them its own behaviour trees.
#include "engine/base/random.h"
#include "engine/scene/find.h"
#include "engine/time/time.h"
#include "game/match/ai/tasks/all_tasks.h"
#include "game/match/bots/patrol_path.h"
#include "tests/game/account/store_test.h"
#include "tests/game/match/ai/skirmish.h"
#include "tests/support/blocks.h"

namespace {

// Runs behaviour-tree tasks on bots in a scene and checks the outcome: whom they choose, where
// they walk and when they fire. A test describes its tasks with SetTree, then AddBot spawns a bot
// that gets the tree registered last. Arm and EnemyOf hand the bot a gun and a target directly, so
// a task can be tried without those that would normally find them. After some frames the test
// reads positions, health or the bot's data holder. One test does without bots and fills a tree's
// variables by hand.
class TasksTest : public StoreTest {
 protected:
  TasksTest() {
    Rooms::SetOffline(true);
    Rooms::Create("room", {});
    Frame::At(Phase::Messages, Rooms::Receive);
    PrepareSkirmish();
    AddTreeTasks();
    BuildField();
    match = &AddMatch();
  }

  static void PlayInTeams() { Rooms::SetRoomProperties({{"GameMode", std::string("TDM")}}); }

  // Sets the tree for the next bot. The tasks run as a sequence.
  static void SetTree(const std::string& tasks) {
    // Each call gets a path of its own, such as Trees/Trial0 and then Trees/Trial1, so a new tree
    // doesn't replace the file of a bot that is already running.
    static int number = 0;
    const std::string path = "Trees/Trial" + std::to_string(number++);
    Resources::Add(path, std::make_shared<TreeFile>(Json::parse(
                             R"({ "variables": { "DataHolder": "BehaviorDataHolderSharedVariable" },
        "needs": ["DataHolder"], "root": { "task": "Sequence", "children": [)" +
                             tasks + "] } }")));
    Template::Register("Prefabs/AI/BotTree", [path](SceneObject& root) { root.Add<Tree>(path); });
  }
  UnitBehaviorInitializer& AddBot(const std::string& name, Vec3 at = Vec3(0)) {
    const auto made = Rooms::InstantiateForRoom("Prefabs/AI/Bot", at, kNoTurn, {});
    made->name = name;
    auto& brain = *made->GetBelow<UnitBehaviorInitializer>();
    brain.AISync()->aiName = name;
    match->Bots().push_back(made);
    return brain;
  }
  // Adds a bot that does nothing but stand there.
  UnitBehaviorInitializer& AddIdler(const std::string& name, Vec3 at) {
    // This replaces whatever tree was set before. A test must therefore add its idlers first and
    // call SetTree for the bot under test afterwards.
    SetTree(R"({ "task": "AnimatorMovementCheck" })");
    return AddBot(name, at);
  }
  static kv_Gun& Arm(UnitBehaviorInitializer& brain) {
    auto& gun = brain.Owner().Root().AddChild("Gun").Add<kv_Gun>();
    gun.typeOfGun = kv_Gun::weaponType::Machinegun;
    gun.isAIGun = true;
    gun.damage = 10;
    gun.range = 20;
    gun.fireRate = 0.1f;
    gun.bulletsPerClip = 8;
    brain.DataHolder()->Me.Gun = &gun;
    // Comes last, when the gun and its range of 20 m are already in place.
    // ABotRunsAtVisibleEnemiesAndFiresBursts relies on the result: no shot from farther than 20 -
    // 10 = 10 m.
    brain.SetAtackRange();
    return gun;
  }
  static BehaviorData::Enemy& EnemyOf(UnitBehaviorInitializer& brain) { return brain.DataHolder()->Enemy; }
  static Vec3 PlaceOf(UnitBehaviorInitializer& brain) { return brain.Owner().Root().Position(); }

  Ref<kv_GameManager> match;
};

// --- choice of targets ---

struct Choice {
  const char* why;
  float player, bot;  // distance in metres; 0: doesn't exist
  bool sparesHumans, botIsDead, botIsMate;
  // The name of the expected target, or "-" if nobody may be chosen.
  const char* taken;
};

TEST_F(TasksTest, TheNearestEnemyIsAttacked) {
  PlayInTeams();
  SceneObject& player = Create(Rooms::LocalPlayer()->nickname = "Ann");
  player.tag = "Player";
  player.Add<kv_PlayerDamageManager>();
  Rooms::LocalPlayer()->SetProperties({{"Team", std::string("Recon")}});
  for (const Choice& one : {Choice{"nearer", 9, 10, false, false, false, "Ann"},
                            {"as far: the bot", 10, 10, false, false, false, "Cinder"},
                            {"humans are spared at first", 9, 10, true, false, false, "Cinder"},
                            {"the dead are left alone", 9, 4, false, true, false, "Ann"},
                            {"so are mates", 9, 4, false, false, true, "Ann"},
                            {"too far away", 25, 26, false, false, false, "-"}}) {
    SCOPED_TRACE(one.why);
    // The controller outlives a round of the loop, so the flag is set in every round. Otherwise
    // the row that spares humans would affect the rows after it.
    TreesController::Instance()->CanAtackPlayer = !one.sparesHumans;
    // The player stands along x and the bot along z, so neither is in front of the other, and the
    // distances from the choosing bot at the origin are exactly the numbers in the row.
    player.SetPosition({one.player, 0, 0});
    auto& other = AddIdler("Cinder", Vec3(0));
    other.Owner().Root().SetPosition({0, 0, one.bot});
    other.DamageManager()->dead = one.botIsDead;
    // The player is in Recon, so a bot in Recon is an enemy of Ashen just as the player is, while
    // Delta makes it a mate.
    other.AISync()->SetTeam(one.botIsMate ? Team::Delta : Team::Recon);
    SetTree(R"({ "task": "CheckEnemy" })");
    auto& brain = AddBot("Ashen");
    PlayFrame();
    const SceneObject* target = EnemyOf(brain).AttackTarget();
    EXPECT_EQ(target ? target->name : "-", one.taken);
    // Without a target both sides are false, so the flag must also be clear when nobody was
    // chosen.
    EXPECT_EQ(EnemyOf(brain).IsBot, target == &other.Owner().Root());
    // Both bots go at once, so that the next row finds only the player, who is kept and moved.
    DestroyNow(&other.Owner().Root());
    DestroyNow(&brain.Owner().Root());
  }
}

// --- movement ---

TEST_F(TasksTest, ABotPatrolsFromPlaceToPlace) {
  SetTree(
      R"({ "task": "GetPatrolPoint" }, { "task": "MoveToPos", "checkingTime": 0.5, "maxMovingTime": 12 })");
  auto &brain = AddBot("Ashen"), &other = AddBot("Cinder", {5, 0, 5});
  std::set<const SceneObject*> places;
  float walked = 0;
  for (int second = 0; second < 40; ++second) {
    const Vec3 before = PlaceOf(brain);
    // Read before the second is played, because the bot may arrive and drop or replace its target
    // in the meantime.
    const auto target = brain.DataHolder()->Me.MovementSettings.Target;
    Play(1);
    // Adds up straight lines between positions one second apart. Corners are cut, so the sum is
    // never more than the way really walked.
    walked += Distance(before, PlaceOf(brain));
    if (target) places.insert(target.Get());
    if (const Ref<SceneObject> seen = brain.AISync()->target; seen && target) {
      EXPECT_GT(seen->Position().y, target->Position().y + 1) << "it would bow to the ground there";
    }
    // Both bots run the same tree file, yet they must not share a target, or one would send the
    // other to its own patrol point.
    EXPECT_NE(brain.DataHolder()->Me.MovementSettings.Target, other.DataHolder()->Me.MovementSettings.Target);
  }
  // The set holds objects and not positions: a single marker is moved from one patrol point to the
  // next, so it must contain just one entry after 40 s.
  EXPECT_EQ(places, std::set<const SceneObject*>{FindByName("Ashen_Target")});
  // More than 40 m in 40 s means over 1 m/s on average, which a bot that mostly stands about would
  // not reach.
  EXPECT_GT(walked, 40);

  // After a bot's death, the next one uses its tree, but has its own target marker.
  const SceneObject* marker = FindByName("Ashen_Target");
  const Vec3 left = marker->Position();
  brain.ReleaseTree();
  auto& next = AddBot("Bracken");
  Play(3);
  EXPECT_EQ(next.DataHolder()->Me.MovementSettings.Target, FindByName("Bracken_Target"));
  // The old marker must stay where it was. If it moved, the next bot would still be steering with
  // its predecessor's marker.
  EXPECT_EQ(marker->Position(), left);
}

// A behaviour tree for a figure without the bots' data. Its enemy is at the origin, 5 m away.
TEST_F(TasksTest, AUnitWithoutABlackboardUsesTheTreesVariables) {
  // The layer of ground that may be used while chasing.
  AddBlock({0, -0.5f, 0}, {30, 1, 30}).Owner().layer = 11;
  SceneObject &figure = Create("Figure"), &enemy = Create("Enemy"), &post = Create("Post");
  figure.SetPosition({0, 0, 5});
  post.SetPosition({7, 0, 7});
  auto& route = Create("Route").Add<PatrolPathHolder>();
  route.SetPath({&post});
  struct Case {
    SelectMoveTargetType kind;
    Vec3 place;
    bool follows;
  };
  using Kind = SelectMoveTargetType;
  // The figure is 5 m from the enemy along z. The range attack point is 1 m from the enemy but 30
  // degrees off the direct line: 0.5 m to the side and the root of 0.75, about 0.87 m, along it.
  // The step back point lies on the line itself, 3 m from the enemy.
  for (const Case& one :
       {Case{Kind::PatrolPoint, post.Position(), false}, Case{Kind::MeleeAttackPoint, Vec3(0), true},
        Case{Kind::RangeAttackPoint, {0, 0, std::sqrt(0.75f)}, true},
        Case{Kind::StepBackPoint, {0, 0, 3}, false}}) {
    SCOPED_TRACE(EnumName(one.kind));
    // The previous round left the enemy at x = 1, and the expected places are measured from the
    // origin.
    enemy.SetPosition(Vec3(0));
    Tree& tree = Create("Tree").Add<Tree>(TreeFile(Json::parse(
        R"({ "variables": { "unitController": "UnitControllerVar", "pathHolder": "PathHolderVar",
               "attackTarget": "SharedTransform", "attackTargetRoot": "SharedTransform",
               "advancedMovement": "SharedBool", "PointToMove": "SharedTransform" },
             "root": { "task": "SelectPointToMove", "selectType": )" +
        std::to_string(static_cast<int>(one.kind)) + "} }")));
    for (const char* name : {"attackTarget", "attackTargetRoot"}) tree.SetVariableValue(name, &enemy);
    tree.SetVariableValue("unitController", &figure.Add<CharacterMover>());
    tree.SetVariableValue("pathHolder", &route);
    tree.SetVariableValue("advancedMovement", true);
    PlayFrame();
    Ref<SceneObject> marker;
    ASSERT_TRUE(tree.GetVariable("PointToMove")->GetValue().Store(marker) && marker);
    Vec3 place = marker->Position();
    if (one.kind == Kind::RangeAttackPoint) {
      // Either side is allowed, so only the size of the offset is checked. It is then removed, to
      // compare the rest with the place in the table.
      EXPECT_NEAR(std::abs(place.x), 0.5f, 0.01f) << "the point must be beside the direct line to the enemy";
      place.x = 0;
    }
    EXPECT_LT(Distance(place, one.place), 0.01f);
    // The tree goes before the enemy moves, so its task can't be what shifts the marker. A marker
    // that moves along has to be attached to the enemy.
    DestroyNow(&tree.Owner());
    enemy.SetPosition({1, 0, 0});
    EXPECT_EQ(marker->Position() != place, one.follows);
  }
}

TEST_F(TasksTest, UnreachablePlacesAreGivenUp) {
  SetTree(R"({ "task": "MoveToPos", "maxMovingTime": 3 })");
  auto& brain = AddBot("Ashen");
  // At 0.1 m/s the bot could cover at most 0.3 m of the 10 m in the 3 s allowed, so only the time
  // limit can end the attempt.
  brain.Agent()->speed = 0.1f;
  brain.Agent()->stopped = true;
  SceneObject& place = Create("Place");
  place.SetPosition({10, 0, 0});
  brain.DataHolder()->Me.MovementSettings.Target = &place;
  Play(2.9f);
  EXPECT_TRUE(brain.DataHolder()->Me.MovementSettings.Target);
  // 2.9 s and 0.2 s make 3.1 s, just past the limit of 3 s. The two checks around this line thus
  // catch giving up too early as well as too late.
  Play(0.2f);
  EXPECT_FALSE(brain.DataHolder()->Me.MovementSettings.Target);
  EXPECT_TRUE(brain.Agent()->stopped);
}

// One situation for a bot that looks along z at an enemy 6 m ahead, so that a movement to the side
// is a change of x, with negative values on the left.
struct Step {
  const char* why;
  Vec3 at;
  float width;        // of the ground, in metres
  float left, right;  // the expected movement to the side is between these
  bool isHidden = false;
};

TEST_F(TasksTest, BotsStepAsideIfTheySeeTheirEnemyAndHaveRoom) {
  // With 30 m of width the ground ends at x = 15. A bot at x = 14 has only 1 m on its right, less
  // than the 1.3 m a step must cover, so it has to go left. At x = -14 it is the other way round.
  for (const Step& one : {Step{"the ground ends on the right", {14, 0, 0}, 30, -3, -1.3f},
                          {"the ground ends on the left", {-14, 0, 0}, 30, 1.3f, 3},
                          {"no room on either side: steps back", {0, 0, 0}, 2, -0.1f, 0.1f},
                          {"hidden: doesn't step aside", {0, 0, 0}, 30, -0.1f, 0.1f, true}}) {
    SCOPED_TRACE(one.why);
    SceneObject& ground = Create("Hall");
    ground.Add<NavMesh>().Bake({{.centre = {0, -0.5f, 0}, .size = {one.width, 1, 30}}});
    SceneObject& screen = Create("Screen");
    // Stands between the bot and the enemy, at 4 m of the 6 m, and blocks the view only in the row
    // where it is switched on.
    screen.SetPosition(one.at + Vec3(0, 0, 4));
    screen.Add<BoxCollider>().size = {30, 4, 0.2f};
    screen.SetActive(one.isHidden);
    for (int time = 0; time < 6; ++time) {  // the first choice of a side is random
      auto& enemy = AddIdler("Cinder", one.at + Vec3(0, 0, 6));
      SetTree(R"({ "task": "SeesEnemy" }, { "task": "MoveToEnemy" }, { "task": "FearPoint" },
                 { "task": "MoveToPos", "checkingTime": 0.8, "needRotate": true })");
      auto& brain = AddBot("Ashen", one.at);
      Arm(brain);
      EnemyOf(brain).SetAttackTarget(&enemy.Owner().Root());
      Play(0.75f);
      // Both are taken after the movement: the step from the starting place, and the line to the
      // enemy from where the bot is now.
      const Vec3 step = PlaceOf(brain) - one.at, way = PlaceOf(enemy) - PlaceOf(brain);
      EXPECT_GE(step.x, one.left);
      EXPECT_LE(step.x, one.right);
      const bool stepsBack = one.width < 3;
      // Stepping back adds about 1.9 m to the 6 m. A step aside hardly changes the distance: 2 m
      // to the side gives the root of 36 + 4, about 6.3 m, which is within the tolerance.
      EXPECT_NEAR(Length(way), stepsBack ? 7.9f : 6, 0.4f);
      // Although it walks sideways or backwards, the bot must keep facing the enemy, which is what
      // needRotate asks for.
      EXPECT_LT(Angle(brain.Owner().Root().Forward(), way), 10);
      DestroyNow(&brain.Owner().Root());
      DestroyNow(&enemy.Owner().Root());
    }
    DestroyNow(&screen);
    DestroyNow(&ground);
  }
}

// For example, the enemy stands on a lift.
TEST_F(TasksTest, BotsDoNotWaitBelowAHiddenEnemyOutOfReach) {
  auto& enemy = AddIdler("Cinder", Vec3(0));
  // Disabled before the move, so that the enemy can be placed at a height where there is nothing
  // to walk on. The two tests below do the same.
  enemy.Agent()->SetEnabled(false);
  enemy.Owner().Root().SetPosition({0, 8, 0});
  SceneObject& floor = Create("Floor");
  floor.SetPosition({0, 4, 0});
  // Half way up to the enemy and wider than the ground, so it cuts the line of sight wherever the
  // bot goes on the ground.
  floor.Add<BoxCollider>().size = {40, 0.2f, 40};
  SetTree(R"({ "task": "RangeAttack", "checkingTime": 1, "atackDelay": 0.5 }, { "task": "IsEnemyOutOfReach" },
             { "task": "MoveToEnemy" }, { "task": "GetNearPoint" }, { "task": "MoveToPos", "checkingTime": 2 })");
  auto& brain = AddBot("Ashen", {0, 0, 2});
  Arm(brain);
  EnemyOf(brain).SetAttackTarget(&enemy.Owner().Root());
  float farthest = 0;
  for (int second = 0; second < 10; ++second) {
    Play(1);
    // The greatest distance counts and not the last one, as the bot may have come back by the end.
    // It starts 2 m from the origin, so 2.5 m shows that it moved away.
    farthest = std::max(farthest, Length(PlaceOf(brain)));
  }
  EXPECT_GT(farthest, 2.5f);
}

// The roof above the enemy is closer to it than the ground from which it can be reached.
TEST_F(TasksTest, AnEnemyOnACrateIsChasedOnTheGround) {
  // The roof's top is at 2.85 + 0.15 = 3 m, only 1.1 m above the enemy at 1.9 m, while the ground
  // is 1.9 m below. The link offers a real way up, so a bot that went for the nearest surface
  // would end up on the roof.
  Create("Hall").Add<NavMesh>().Bake(
      {{.centre = {0, -0.5f, 0}, .size = {30, 1, 30}}, {.centre = {0, 2.85f, 8}, .size = {10, 0.3f, 10}}},
      {{{0, 0, 1}, {0, 3, 4}, true}});
  auto& enemy = AddIdler("Cinder", Vec3(0));
  enemy.Agent()->SetEnabled(false);
  enemy.Owner().Root().SetPosition({0, 1.9f, 8});
  SetTree(R"({ "task": "MoveToEnemy" })");
  auto& brain = AddBot("Ashen", {0, 0.9f, -8});
  brain.Agent()->baseOffset = 0.9f;
  EnemyOf(brain).SetAttackTarget(&enemy.Owner().Root());
  Play(6);
  // The bot's origin is 0.9 m above its feet, so this is the ground right under the enemy. On the
  // roof it would be at 3.9 m.
  EXPECT_LT(Distance(PlaceOf(brain), {0, 0.9f, 8}), 1);
}

// The enemy's middle is already above the lower ground, and the way down is far away.
TEST_F(TasksTest, AnEnemyOnAnEdgeIsChasedWhereItStands) {
  // The upper ground has its top at 1.5 m and ends at z = 0, where the lower one begins with its
  // top at 0. The only link between them is at x = 12.
  const Vec3 high{0, 1, -10}, low{0, -0.5f, 10};
  for (const Vec3 centre : {high, low}) AddBlock(centre, {30, 1, 20});
  Create("Terrace").Add<NavMesh>().Bake(
      {{.centre = high, .size = {30, 1, 20}}, {.centre = low, .size = {30, 1, 20}}},
      {{{12, 1.5f, -1}, {12, 0, 1}, true}});
  auto& enemy = AddIdler("Cinder", Vec3(0));
  enemy.Agent()->SetEnabled(false);
  // 0.9 m above the upper ground, but 0.1 m past its edge. Looking straight down from here finds
  // the lower ground, and a bot sent there would set off for the link instead of the edge.
  enemy.Owner().Root().SetPosition({0, 2.4f, 0.1f});
  SetTree(R"({ "task": "MoveToEnemy" })");
  auto& brain = AddBot("Ashen", {0, 2.4f, -8});
  brain.Agent()->baseOffset = 0.9f;
  EnemyOf(brain).SetAttackTarget(&enemy.Owner().Root());
  Play(4);
  EXPECT_LT(Distance(PlaceOf(brain), {0, 2.4f, 0}), 1);
}

// A kind of bot and the time it may take before it chooses its next place.
struct Wait {
  bool isRangeAttacker, lingers;
  float shortest, longest;  // seconds
};

TEST_F(TasksTest, ABotWaitsLongerAfterLosingItsTarget) {
  SetTree(R"({ "task": "MovementWait" }, { "task": "GetNearPoint" }, { "task": "MoveToPos" })");
  for (const Wait& one : {Wait{true, false, 1, 1.5f}, {false, false, 0, 0.02f}, {true, true, 3, 9}}) {
    auto& brain = AddBot("Ashen");
    BehaviorData::Unit& me = brain.DataHolder()->Me;
    me.AttackSettings.IsRangeAttacker = one.isRangeAttacker;
    me.UnitSettings.DelayAfterLoseTarget = one.lingers;
    float seconds = 0;
    // GetNearPoint follows MovementWait in the sequence, so the moment a target appears marks the
    // end of the wait. The limit of 20 s keeps the loop from hanging and is above every allowed
    // time, so a bot that waits forever fails the check below.
    for (; !me.MovementSettings.Target && seconds < 20; seconds += Time::FrameTime()) PlayFrame();
    EXPECT_GE(seconds, one.shortest);
    EXPECT_LE(seconds, one.longest + 0.05f);
    brain.ReleaseTree();
  }
}

// --- fighting ---

TEST_F(TasksTest, ABotRunsAtVisibleEnemiesAndFiresBursts) {
  auto& enemy = AddIdler("Cinder", {0, 0, 14});
  SetTree(R"({ "task": "RangeAttack", "atackDelay": 1, "atackCoef": 0.5 })");
  auto& brain = AddBot("Ashen", {0, 0, -14});
  kv_Gun& gun = Arm(brain);
  brain.DataHolder()->Me.BotVsBotDmgCoef = 0.2f;
  EnemyOf(brain).SetAttackTarget(&enemy.Owner().Root());
  EnemyOf(brain).IsBot = true;
  while (enemy.DamageManager()->health == 100 && Time::Now() < 20) PlayFrame();
  // One hit takes 10 * 0.2 = 2 points, as the coefficient for bots against bots applies. The loop
  // stops at the first loss of health, so exactly one hit is expected.
  EXPECT_EQ(enemy.DamageManager()->health, 98);
  EXPECT_EQ(enemy.DamageManager()->m_LastShot, "Ashen");
  const float distance = Distance(PlaceOf(brain), PlaceOf(enemy));
  EXPECT_LE(distance, 10) << "the bot must come within the gun's range minus 10 m before it fires";
  EXPECT_GT(distance, 8);
  EXPECT_EQ(brain.AISync()->WeaponState, "Firing");
  EXPECT_EQ(brain.AISync()->target, &enemy.Owner().Root());

  // The burst ends when the magazine is empty. Each hit here costs one round, and the gun uses up another.
  Play(0.9f);
  // Eight rounds at two per hit make four hits, and four hits of 2 points leave 100 - 8 = 92.
  EXPECT_EQ(enemy.DamageManager()->health, 92);
  EXPECT_EQ(brain.AISync()->WeaponState, "Aimed");
  EXPECT_EQ(gun.bulletsLeft, 0);
}

TEST_F(TasksTest, ABotsFireRateDoesntDependOnTheFrameRate) {
  auto& enemy = AddIdler("Cinder", {0, 0, 8});
  SetTree(R"({ "task": "RangeAttack", "atackDelay": 60 })");
  auto& brain = AddBot("Ashen");
  brain.Agent()->speed = 0;
  brain.DataHolder()->Me.BotVsBotDmgCoef = 0.1f;  // one point of damage per hit
  // Enough for all the rates: 5 runs of 7 s with 10 hits per second use about 700 rounds at two
  // each. An empty magazine would end the burst and spoil the count.
  Arm(brain).bulletsPerClip = 2000;
  EnemyOf(brain).SetAttackTarget(&enemy.Owner().Root());
  EnemyOf(brain).IsBot = true;
  // Lets the bot take aim and start firing, so the first rate measured doesn't include that delay.
  Play(1);
  for (const int rate : {60, 144, 45, 30, 20}) {
    enemy.DamageManager()->health = 100;
    for (int frame = 0; frame < 7 * rate; ++frame) Frame::Run(1 / static_cast<float>(rate));
    // A shot every 0.1 s makes 70 hits in 7 s, at one point each. If the gun waited for whole
    // frames and forgot the remainder, 45 frames per second would give a shot every 5 frames, or
    // 63 hits.
    EXPECT_NEAR(100 - enemy.DamageManager()->health, 70, 1) << rate;
  }
}

// The order matters: as the tasks run in sequence, the attack has its turn before the bot looks
// for a place to step to.
constexpr const char* kFight =
    R"({ "task": "RangeAttack", "atackDelay": 1.5 }, { "task": "SeesEnemy" }, { "task": "MoveToEnemy" },
       { "task": "FearPoint" }, { "task": "MoveToPos", "checkingTime": 0.8, "needRotate": true })";

// If both stepped aside at the corner, they would walk back and forth and never fire.
TEST_F(TasksTest, BotsThatMeetAtACornerFireBeforeSteppingAside) {
  auto& enemy = AddIdler("Cinder", {0, 0, 4});
  SetTree(kFight);
  auto& brain = AddBot("Ashen", {0, 0, -4});
  Arm(brain);
  EnemyOf(brain).SetAttackTarget(&enemy.Owner().Root());
  SceneObject& corner = Create("Corner");  // hides the enemy until the bot is two steps away
  corner.SetPosition({0, 0, 2.5f});
  corner.Add<BoxCollider>().size = {4, 4, 0.2f};
  Play(8);
  EXPECT_LT(enemy.DamageManager()->health, 100);
  EXPECT_GT(Distance(PlaceOf(brain), PlaceOf(enemy)), 1) << "the bot must step aside after it has fired";
}

TEST_F(TasksTest, BotsWithoutRoomToStepAsideDefendThemselves) {
  SceneObject& roof = Create("Roof");
  // Only 1 m of ground on each side of the bots and half a metre behind them, so there is neither
  // a place to step aside nor one to retreat to.
  roof.Add<NavMesh>().Bake({{.centre = {0, -0.5f, 0}, .size = {2, 1, 3}}});
  auto& enemy = AddIdler("Cinder", {0, 0, 1});
  SetTree(kFight);
  auto& brain = AddBot("Ashen", {0, 0, -1});
  Arm(brain);
  EnemyOf(brain).SetAttackTarget(&enemy.Owner().Root());
  Play(2);
  EXPECT_LT(enemy.DamageManager()->health, 100);
}

// Within MinAtackRange, they fire only single shots.
TEST_F(TasksTest, BotsKeepTheirDistanceInAFight) {
  SetTree(kFight);
  auto &one = AddBot("Ashen", {0, 0, -8}), &other = AddBot("Cinder", {0, 0, 8});
  int near = 0;
  for (auto* bot : {&one, &other}) {
    // Harmless guns keep both alive for the whole 30 s. If one died, the distance would no longer
    // say anything about how they fight.
    Arm(*bot).damage = 0;
    EnemyOf(*bot).SetAttackTarget(&(bot == &one ? other : one).Owner().Root());
  }
  for (int moment = 0; moment < 300; ++moment) {
    Play(0.1f);
    near += Distance(PlaceOf(one), PlaceOf(other)) < 3;
  }
  // Of 300 samples, fewer than 30 may be closer than 3 m, which is less than 3 s of the 30 s.
  // Coming close for a moment is allowed, staying there is not.
  EXPECT_LT(near, 30);
}

// Each wants to get to the other's side of a gap.
TEST_F(TasksTest, BotsDontKeepJumpingPastEachOther) {
  for (const char* chase : {R"({ "task": "RangeAttack" })", R"({ "task": "MoveToEnemy" })"}) {
    SetTree(chase);
    // One stands on the ground, which ends at x = 15, and the other on the platform that begins at
    // x = 19, so each has to jump the 4 m gap to get to its enemy.
    std::array bots{&AddBot("Ashen", {12, 0, 0}), &AddBot("Cinder", {22, 0, 0})};
    for (auto* bot : bots) {
      Arm(*bot).damage = 0;
      // With so short a range neither can fire across the gap, so the attack task has to move the
      // bot as well.
      bot->DataHolder()->Me.Gun->range = 1;
      // The comparison serves as the index: true, which is 1, for the first bot and 0 for the
      // second, so each gets the other as its enemy.
      EnemyOf(*bot).SetAttackTarget(&bots[bot == bots[0]]->Owner().Root());
    }
    int jumps = 0;
    std::array<bool, 2> wasJumping{};
    for (int frame = 0; frame < 500; ++frame) {
      PlayFrame();
      for (std::size_t i = 0; i < bots.size(); ++i) {
        const bool isJumping = bots[i]->DataHolder()->Me.IsJumping();
        // Counts only the change from not jumping to jumping, because a jump lasts for several
        // frames.
        jumps += isJumping && !wasJumping[i];
        wasJumping[i] = isJumping;
      }
    }
    // One bot crosses and the other stays. With two jumps they would just have swapped sides, and
    // with none nobody would have reached the enemy.
    EXPECT_EQ(jumps, 1) << chase;
    for (auto* bot : bots) Rooms::Destroy(&bot->Owner().Root());
    PlayFrame();
  }
}

TEST_F(TasksTest, BotsDontShootThroughWallsOrAtTeammates) {
  PlayInTeams();
  auto& enemy = AddIdler("Cinder", {0, 0, 8});
  SetTree(R"({ "task": "RangeAttack" })");
  auto& brain = AddBot("Ashen");
  brain.Agent()->speed = 0;
  const kv_Gun& gun = Arm(brain);
  EnemyOf(brain).SetAttackTarget(&enemy.Owner().Root());
  SceneObject& wall = Create("Wall");
  wall.Add<BoxCollider>().size = {4, 4, 0.2f};
  gun.Owner().SetPosition({0, 1, 0.6f});
  for (const float distance : {4.0f, 0.6f}) {  // at the short distance, the bot's gun is inside the wall
    wall.SetPosition({0, 0, distance});
    Play(2);
    EXPECT_EQ(enemy.DamageManager()->health, 100);
    // Full health alone could also mean that the shots hit the wall. A full magazine shows that
    // the bot didn't fire at all.
    EXPECT_EQ(gun.bulletsLeft, gun.bulletsPerClip);
  }
  DestroyNow(&wall);
  enemy.AISync()->SetTeam(brain.AISync()->Team());
  Play(3);
  EXPECT_EQ(enemy.DamageManager()->health, 100);
  // Only the team changes here, and now the enemy must be hurt. This proves that the bot was able
  // to fire and that it held back before because of the wall and the shared team.
  enemy.AISync()->SetTeam(Team::Recon);
  Play(3);
  EXPECT_LT(enemy.DamageManager()->health, 100);
}

}
