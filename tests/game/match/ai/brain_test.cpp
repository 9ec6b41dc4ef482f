// Behaviour trees are taken from a pool, given to bots, and returned.
#include "engine/time/time.h"
#include "game/match/bots/bot_damage.h"
#include "game/match/bots/patrol_path.h"
#include "game/match/bots/wall_point.h"
#include "game/match/rules/utility_helper.h"
#include "services/device/remote_settings.h"
#include "tests/game/account/store_test.h"
#include "tests/game/match/ai/skirmish.h"

namespace {

class BrainTest : public StoreTest {
 protected:
  BrainTest() {
    // An offline room lets bots be created through the network code without a server. Receiving in
    // the message phase of each frame delivers what the room sends.
    Rooms::SetOffline(true);
    Rooms::Create("room", {});
    Frame::At(Phase::Messages, Rooms::Receive);
    PrepareSkirmish();
    BuildField();
    AddMatch();
  }
  static UnitBehaviorInitializer& AddBot(Vec3 at = Vec3(0)) {
    // The prefab's root is returned, while the brain sits on an object below it.
    return *Rooms::InstantiateForRoom("Prefabs/AI/Bot", at, kNoTurn, {})->GetBelow<UnitBehaviorInitializer>();
  }
  static bool HasTicked(const UnitBehaviorInitializer& brain) {
    // Ticks are counted per data object, so this tells whether some tree runs with this bot's
    // data. Note that asking plays a frame.
    const int before = CountTicks::ticks[brain.DataHolder().get()];
    PlayFrame();
    return CountTicks::ticks[brain.DataHolder().get()] > before;
  }
  TreesController& pool = *TreesController::Instance();
};

TEST_F(BrainTest, ABotGetsATreeThatRefersToIt) {
  auto& brain = AddBot();
  ASSERT_TRUE(brain.BehaviorTree());
  // The number in the name counts the trees created so far, starting at 0. The tests use it to
  // tell a new tree from a reused one.
  EXPECT_EQ(brain.BehaviorTree()->Owner().name, "ShareBehaviorTree_0");
  EXPECT_TRUE(HasTicked(brain));
  const BehaviorData::Unit& me = brain.DataHolder()->Me;
  EXPECT_EQ(me.Root, &brain.Owner().Root());
  EXPECT_TRUE(me.Agent && me.Animator && me.AISync && me.DamageManager && me.GameManager);
  EXPECT_EQ(me.WeaponType, kv_Gun::weaponType::Machinegun);
  EXPECT_TRUE(me.MovementSettings.RandomPatrol);

  // Linking the same data again keeps it unchanged.
  brain.DataHolder()->Me.Effects.InFear = true;
  const Tree* tree = brain.BehaviorTree();
  brain.SetDataHolder();
  EXPECT_TRUE(brain.DataHolder()->Me.Effects.InFear);
  EXPECT_EQ(brain.BehaviorTree(), tree);
}

TEST_F(BrainTest, TheTreeOfADeadBotIsReused) {
  auto &first = AddBot(), &second = AddBot();
  EXPECT_EQ(second.BehaviorTree()->Owner().name, "ShareBehaviorTree_1");
  Tree* tree = first.BehaviorTree();
  first.ReleaseTree();
  // Releasing takes away the tree and also switches the agent off, so the bot stops both thinking
  // and walking.
  EXPECT_FALSE(first.BehaviorTree() || HasTicked(first) || first.Agent()->Enabled());

  auto& third = AddBot();
  EXPECT_EQ(third.BehaviorTree(), tree);
  EXPECT_TRUE(HasTicked(third));
  // The first bot can no longer return this tree or change its data.
  first.ReleaseTree();
  first.SetDataHolder();
  EXPECT_EQ(third.BehaviorTree(), tree);
  EXPECT_EQ(first.BehaviorTree()->Owner().name, "ShareBehaviorTree_2");
  EXPECT_TRUE(HasTicked(third) && HasTicked(first) && first.Agent()->Enabled());

  first.ReleaseTree();
  first.DamageManager()->dead = true;
  first.SetDataHolder();
  // A dead bot gets no tree, even when it asks for one.
  EXPECT_FALSE(first.BehaviorTree());
}

TEST_F(BrainTest, ATreeDestroyedWithItsBotIsNotReused) {
  auto &kept = AddBot(), &lost = AddBot();
  const Ref<Tree> tree = kept.BehaviorTree(), lostTree = lost.BehaviorTree();
  // The tree in use hangs below its bot and is destroyed with it, so the pool has to forget it.
  Destroy(&lost.Owner().Root());
  PlayFrame();
  EXPECT_FALSE(lostTree);
  // Disabling returns the trees to the pool, so this one survives the destruction of its bot below
  // and can be given out again.
  pool.DisableAllTrees();
  EXPECT_FALSE(HasTicked(kept));
  Destroy(&kept.Owner().Root());
  PlayFrame();
  EXPECT_EQ(AddBot().BehaviorTree(), tree.Get());
  // The pool is empty again, so a new tree is made. The number of the destroyed one isn't used
  // twice.
  EXPECT_EQ(AddBot().BehaviorTree()->Owner().name, "ShareBehaviorTree_2");
}

TEST_F(BrainTest, EachBossHasItsOwnTree) {
  const Ref<Tree> first = pool.GetBossBehaviorTree(MorkinType::BossCorran);
  ASSERT_TRUE(first);
  EXPECT_EQ(pool.GetBossBehaviorTree(MorkinType::BossCorran), first.Get())
      << "the tree hasn't been taken, so it must be returned again";
  // Moving the tree below another object is what marks it as taken, so the next request has to
  // create a new one.
  first->Owner().SetParent(&Create("Boss"));
  const Ref<Tree> second = pool.GetBossBehaviorTree(MorkinType::BossCorran);
  EXPECT_NE(second, first);
  // The second tree was destroyed while it waited in the pool. The next request must notice this
  // and not return a dead reference.
  DestroyNow(&second->Owner());
  EXPECT_TRUE(pool.GetBossBehaviorTree(MorkinType::BossCorran));
  // This type is no boss, so there is no tree for it.
  EXPECT_FALSE(pool.GetBossBehaviorTree(MorkinType::Female));

  pool.ReleaseBehaviorTree(first.Get());
  // A boss keeps its tree on release: it stays active, unlike the trees of ordinary bots.
  EXPECT_TRUE(first->Owner().Active());
  pool.ReleaseBehaviorTree(nullptr);
}

TEST_F(BrainTest, NewPlayersAreNotAttackedForAMinute) {
  Play(59);
  EXPECT_FALSE(pool.CanAtackPlayer);
  Play(2);
  EXPECT_TRUE(pool.CanAtackPlayer);
}

TEST_F(BrainTest, AttacksOnlyEnemies) {
  auto &me = AddBot(), &other = AddBot();
  auto& bots = kv_UtilityHelper::GetGameManager()->Bots();
  bots = {&me.Owner().Root(), &other.Owner().Root()};
  other.AISync()->SetTeam(Team::Recon);
  BehaviorData::GameVars& look = me.DataHolder()->GameVars;
  ASSERT_EQ(look.AllBots().size(), 2u);
  EXPECT_EQ(kv_PhotonHelper::GetTeamEnum(look.AllBots()[1].player), Team::Recon);
  EXPECT_TRUE(look.AllPlayers().empty());

  // An avatar is matched to its player by the object's name, which has to be the nickname, and is
  // found by its tag.
  SceneObject& avatar = Create(Rooms::LocalPlayer()->nickname);
  avatar.tag = "Player";
  PlayFrame();
  ASSERT_EQ(look.AllPlayers().size(), 1u);
  EXPECT_EQ(look.AllPlayers()[0].avatar, &avatar);
  EXPECT_EQ(look.AllPlayers()[0].player, Rooms::LocalPlayer());
  DestroyNow(&avatar);
  DestroyNow(&other.Owner().Root());
  // No frame is played after the destruction, so the lists must leave out destroyed objects when
  // they are read.
  EXPECT_TRUE(look.AllPlayers().empty());
  EXPECT_EQ(look.AllBots().size(), 1u);
}

TEST_F(BrainTest, DeadEnemiesDontCountAsTargets) {
  auto &me = AddBot(), &other = AddBot();
  BehaviorData::Enemy& enemy = me.DataHolder()->Enemy;
  EXPECT_FALSE(enemy.Exist());
  // The target may be any part of a bot; its root and its health are found from there.
  enemy.SetAttackTarget(&other.Owner());
  EXPECT_TRUE(enemy.Exist());
  EXPECT_EQ(enemy.Root, &other.Owner().Root());
  other.DamageManager()->dead = true;
  EXPECT_FALSE(enemy.Exist());
  enemy.SetAttackTarget(nullptr);
  // Clearing the target keeps the last enemy known. Only Reset forgets it.
  EXPECT_TRUE(enemy.Root);
  enemy.Reset();
  EXPECT_FALSE(enemy.Root);
  enemy.SetAttackTarget(&Create("Crate"));  // a crate has no health
  EXPECT_FALSE(enemy.Exist());
}

TEST_F(BrainTest, NewPlayersTakeLessDamageAndWinnersMore) {
  float factor = 0.1f;
  // The factors are 0.2, 0.3, 0.4, 0.5, 0.6 and 0.7 in the order of the keys, so each result below
  // names the setting it came from: 0.2 is MidDamage and 0.7 is MaxDamage.
  for (const char* key :
       {"MidDamage", "LowDamage", "LowestDamage", "HighDamage", "HigherDamage", "MaxDamage"})
    RemoteSettings::Set(key, factor += 0.1f);
  EXPECT_EQ(DamageFactorOfPlayer(), 1) << "the factor must be 1 while nobody is signed in";
  SignIn();
  Load();
  const auto factorOf = [](int wins, int battles, int level) {
    PlayFabManager::Instance()->SetStatistics("NumOfWins", wins);
    PlayFabManager::Instance()->SetStatistics("NumOfBattles", battles);
    Profile()->Progress.CurrentLevel = level;
    return DamageFactorOfPlayer();
  };
  // Without a win, the number of battles decides: 0, 1 and 2 battles give 0.2, 0.3 and 0.4, and
  // from the third on damage is normal.
  EXPECT_FLOAT_EQ(factorOf(0, 0, 1), 0.2f);
  EXPECT_FLOAT_EQ(factorOf(0, 1, 1), 0.3f);
  EXPECT_FLOAT_EQ(factorOf(0, 2, 1), 0.4f);
  EXPECT_FLOAT_EQ(factorOf(0, 3, 1), 1);
  // After a win the level decides instead. The factor doesn't simply rise: level 3 already gets
  // the maximum, level 4 a little less.
  EXPECT_FLOAT_EQ(factorOf(1, 0, 2), 0.5f);
  EXPECT_FLOAT_EQ(factorOf(1, 0, 3), 0.7f);
  EXPECT_FLOAT_EQ(factorOf(1, 0, 4), 0.6f);
  EXPECT_FLOAT_EQ(factorOf(1, 0, 5), 0.7f);
  // The first limit now equals the next one, so a single battle fits both steps.
  RemoteSettings::Set("LossesBeforeFirstDamageReduction", 1);
  EXPECT_FLOAT_EQ(factorOf(0, 1, 1), 0.3f) << "of two equal limits, the later one must count";
}

// --- jumps ---

struct LeapCase {
  Vec3 from, to;
  // The peak has to lie between these two heights.
  float lowest, highest;  // highest point of the jump, in metres above the ground
  float rest;             // seconds between landing and walking on
};

TEST_F(BrainTest, JumpsAcrossLinks) {
  for (const LeapCase& leap :
       {LeapCase{{0, 0, 13}, {0, 0, 22}, 1.5f, 2, 0.3f}, {{13, 0, 0}, {24, 0, 0}, 2, 3, 0.4f}}) {
    SCOPED_TRACE(leap.rest);
    auto& brain = AddBot(leap.from);
    NavAgent& agent = *brain.Agent();
    const BehaviorData::Unit& me = brain.DataHolder()->Me;
    agent.SetDestination(leap.to);
    // The agent needs some time to reach the link. The limit of frames keeps a failure from
    // looping forever.
    for (int frame = 0; frame < 200 && !agent.Link(); ++frame) PlayFrame();
    ASSERT_TRUE(agent.Link());
    // A copy, because the agent drops its link on landing while the distance is still needed
    // afterwards.
    const NavLink link = *agent.Link();

    brain.StartRoutine(BehaviorData::Unit::JumpParabola(brain.DataHolder()));
    ASSERT_TRUE(me.IsJumping());
    // The routine moves the bot itself, so the agent must neither walk nor cross the link on its
    // own meanwhile.
    EXPECT_TRUE(agent.stopped && !agent.crossesLinks);
    // While the first one runs, a second one has no effect.
    brain.StartRoutine(BehaviorData::Unit::JumpParabola(brain.DataHolder()));
    float top = 0, flight = 0, rest = 0;
    // Time counts as flight while the agent is on the link, and as rest from landing until the
    // jump is over.
    for (int frame = 0; frame < 200 && me.IsJumping(); ++frame) {
      PlayFrame();
      top = std::max(top, agent.Owner().Position().y);
      (agent.Link() ? flight : rest) += Time::FrameTime();
    }
    EXPECT_FALSE(me.IsJumping() || agent.stopped || !agent.crossesLinks);
    // A jump takes 0.14 seconds per metre, so a link of 5 m would take 0.7 seconds.
    EXPECT_NEAR(flight, Distance(link.start, link.end) * 0.14f, 0.05f);
    EXPECT_NEAR(rest, leap.rest, 0.05f);
    // The height is only seen once per frame, so the true peak may fall between two frames. Hence
    // the tolerance.
    EXPECT_GE(top, leap.lowest * 0.95f);
    EXPECT_LE(top, leap.highest + 0.05f);
    Play(5);
    EXPECT_LT(Distance(agent.Owner().Position(), leap.to), 0.3f) << "the bot must walk on after the jump";
  }
}

TEST_F(BrainTest, AnInterruptedJumpLeavesTheAgentUsable) {
  auto& brain = AddBot({13, 0, 0});
  const auto jump = [&] {
    // Started on the tree and not on the brain as above, so releasing the tree cuts the routine
    // off in mid-air.
    brain.BehaviorTree()->StartRoutine(BehaviorData::Unit::JumpParabola(brain.DataHolder()));
  };
  jump();  // there is no link nearby
  EXPECT_FALSE(brain.DataHolder()->Me.IsJumping());
  brain.Agent()->SetDestination({24, 0, 0});
  for (int frame = 0; frame < 200 && !brain.Agent()->Link(); ++frame) PlayFrame();
  jump();
  Play(0.2f);
  ASSERT_TRUE(brain.DataHolder()->Me.IsJumping());
  brain.ReleaseTree();
  // The end of the routine is never reached, yet its changes to the agent have to be undone, or
  // the bot could not walk again.
  EXPECT_FALSE(brain.DataHolder()->Me.IsJumping() || brain.Agent()->stopped);
  EXPECT_TRUE(brain.Agent()->crossesLinks);
}

// --- routes and walls ---

TEST_F(BrainTest, PatrolsAlongRoutes) {
  std::vector<Ref<SceneObject>> points;
  for (const char* name : {"0", "1", "2", "3"}) points.push_back(&Create(name));
  const auto walk = [&](PatrolPath::PatrolType type, int count) {
    SceneObject& object = Create("Path");
    // The path is filled while inactive, because it prepares its route on activation.
    object.SetActive(false);
    auto& path = object.Add<PatrolPath>();
    path._pathPoints.assign(points.begin(), points.begin() + count);
    path._patrolType = type;
    object.SetActive(true);
    std::string route;
    for (int step = 0; step < 8; ++step) {
      const SceneObject* next = path.GetNextPoint();
      route += next ? next->name : "-";
    }
    return route;
  };
  // A path begins with the point after the first one. A cycle goes from 3 back to 0, while
  // ping-pong turns round at both ends without repeating them: 1, 2, 3, 2, 1, 0. A single point is
  // returned again and again, and an empty path gives none.
  EXPECT_EQ(walk(PatrolPath::PatrolType::Cycle, 4), "12301230");
  EXPECT_EQ(walk(PatrolPath::PatrolType::PingPong, 4), "12321012");
  EXPECT_EQ(walk(PatrolPath::PatrolType::PingPong, 2), "10101010");
  EXPECT_EQ(walk(PatrolPath::PatrolType::Cycle, 1), "00000000");
  EXPECT_EQ(walk(PatrolPath::PatrolType::Cycle, 0), "--------");

  auto& holder = Create("Holder").Add<PatrolPathHolder>();
  EXPECT_TRUE(holder.IsEmpty());
  EXPECT_FALSE(holder.GetNextPathPoint());
  const auto take = [&](int count) {
    std::string route;
    for (; count > 0; --count) route += holder.GetNextPathPoint()->name;
    return route;
  };
  // The missing point is skipped. Unlike the path above, the holder begins with the first point:
  // 0, 1, 2, and then 0 again.
  holder.SetPath({points[0], nullptr, points[1], points[2]});
  EXPECT_EQ(take(5), "01201");
  holder.endlessPath = false;
  holder.SetPath({});  // an empty path doesn't change the route
  EXPECT_EQ(take(4), "2011");
  holder.Owner().SetActive(false);
  // A holder that is switched off counts as empty, although it still has its points.
  EXPECT_TRUE(holder.IsEmpty());

  auto& walls = Create("Walls").Add<WallPoint>();
  EXPECT_FALSE(walls.GetNearestPoint(Vec3(0)));
  // The distances are 5, 2 and 2, so the first point in the list isn't the nearest and the other
  // two are equal.
  points[0]->SetPosition({5, 0, 0});
  points[1]->SetPosition({-2, 0, 0});
  points[2]->SetPosition({2, 0, 0});
  walls._points = {points[0], points[1], points[2]};
  EXPECT_EQ(walls.GetNearestPoint(Vec3(0)), points[1].Get())
      << "of two equally near points, the first one must be returned";
}

}
