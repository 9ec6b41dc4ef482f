// The monster mode, from the button in the menu to the second wave.
#include "app/autopilot.h"
#include "app/rooms.h"
#include "app/services.h"
#include "content/content.h"
#include "engine/animation/animator.h"
#include "engine/input/input.h"
#include "engine/navigation/nav_agent.h"
#include "engine/physics/colliders.h"
#include "engine/physics/layers.h"
#include "engine/scene/find.h"
#include "engine/scene/scenes.h"
#include "engine/sound/audio_source.h"
#include "engine/storage/files.h"
#include "engine/trees/tree.h"
#include "engine/ui/text.h"
#include "game/framework/core/app_controller.h"
#include "game/match/bots/ai_sync.h"
#include "game/match/bots/monster_waves.h"
#include "game/match/bots/new_bot.h"
#include "game/match/bots/trees_controller.h"
#include "game/match/bots/unit_behavior_initializer.h"
#include "game/match/damage_info.h"
#include "game/match/player/player_damage_manager.h"
#include "game/match/rules/game_manager.h"
#include "game/match/rules/room_menu.h"
#include "services/rooms/client.h"
#include "tests/support/world_test.h"

namespace {

// Reaches a running monster match the way a player does: local services and rooms start, the first
// scene loads, and the autopilot goes through the menu. After that the tests steer the player
// themselves. The helpers look their objects up at each call, because the player and the monsters
// can vanish between two frames.
class MonstersTest : public WorldTest {
 protected:
  MonstersTest() {
    StartRooms({}, StartServices({{}, Files::PlayerFolder() / "services", false}));
    RegisterContent();
    Scenes::Load(0);
    PlayFrame();
    StartAutopilotAgainstMonsters();
    // There may be no room menu yet while the scenes change, hence the first half of the
    // condition.
    const auto isPlaying = [] { return Find<kv_RoomMenu>() && Find<kv_RoomMenu>()->isPlaying; };
    for (int second = 0; second < 60 && !isPlaying(); ++second) Play(1);
    EXPECT_TRUE(isPlaying());
    DestroyNow(FindByName("Autopilot"));
    // The player's gun mustn't fire automatically.
    AppController::Instance()->Model()->InputSettings().SetIsTournament(true);
  }

  static kv_GameManager& Match() { return *Find<kv_GameManager>(); }
  static const MorkinSpawnManager& Waves() { return *Match().MorkinSpawnManager; }
  // Needs a living player: OurPlayer is empty after a death.
  static kv_PlayerDamageManager& Player() { return *Match().OurPlayer->Get<kv_PlayerDamageManager>(); }
  static std::vector<kv_AISync*> Monsters() { return FindAll<kv_AISync>(); }
  // A monster can act when it has both a behaviour tree and an enabled agent for finding its way.
  // One of them alone isn't enough.
  static bool HasBrain(kv_AISync& monster) {
    return monster.BehaviorInitializer()->BehaviorTree() && monster.Get<NavAgent>()->Enabled();
  }
  // The damage is far above a first-wave monster's 50 health, so one hit kills. It takes the usual
  // way through GetDamage, in the name of the local player.
  static void Kill(const kv_AISync& monster) {
    kv_OnDamageInfo hit;
    hit.mFrom = Rooms::LocalPlayer()->nickname;
    hit.mDamage = 1000;
    monster.Get<kv_PlayerDamageManager>()->GetDamage(hit);
  }
  // The result is empty if nothing was spawned, and it becomes empty when the monster is destroyed
  // later. Callers must check it before use.
  static Ref<kv_AISync> Add(MorkinType kind, int level) {
    const auto made = Match().SpawnBot({.team = Team::Morkins, .morkinLevel = level, .morkinType = kind});
    return made ? made->Get<kv_AISync>() : nullptr;
  }
  // Runs frames until the condition holds. Keeps the player alive and active, and checks every frame, because
  // two monsters may strike in quick succession.
  template <class Condition>
  static bool PlayUntil(float seconds, Condition holds) {
    // A step counts as 0.02 seconds, so 2 seconds are about 100 frames. The condition is checked
    // before the first frame, too, and runs a second time once it has held, so it must bear being
    // repeated.
    for (float time = 0; time < seconds && !holds(); time += 0.02f) {
      Input::FeedMouseMovement({0.01f, 0});
      // The refill comes before the frame and the check after it. A condition on the player's
      // health therefore sees just the damage of the latest frame.
      if (Match().OurPlayer) Player().health = Player().maxHealth;
      PlayFrame();
    }
    return holds();
  }
};

TEST_F(MonstersTest, AWaveAppearsAttacksAndIsFollowedByTheNext) {
  EXPECT_EQ(Waves().WavesCount, 1);
  ASSERT_TRUE(PlayUntil(6, [&] { return !Waves().IsSpawning(); }));
  // The number must be right before back() is used below, as an empty list has no last element.
  ASSERT_EQ(Monsters().size(), 4u);
  kv_AISync& last = *Monsters().back();
  EXPECT_FALSE(HasBrain(last)) << "a monster must not act while it is still rising";
  EXPECT_TRUE(PlayUntil(3, [&] { return HasBrain(last); }));
  EXPECT_EQ(last.Get<kv_PlayerDamageManager>()->maxHealth, 50);
  EXPECT_EQ(FindByName("Wave")->FindChild("Words")->Get<Text>()->text, "WAVE 1   4 left");

  const auto distance = [&] { return Distance(last.Owner().Position(), Player().Owner().Position()); };
  const float before = distance();
  ASSERT_TRUE(PlayUntil(15, [&] { return distance() < before - 2; }))
      << "the monster didn't come closer to the player";

  // Compares with the full health, which PlayUntil restores before the frame, so a single blow is
  // enough to end the wait.
  ASSERT_TRUE(PlayUntil(90, [] { return Player().health < Player().maxHealth; }));
  EXPECT_TRUE(Player().m_LastShot.starts_with("Morkin")) << Player().m_LastShot;

  Kill(*Monsters().front());
  Play(0.1f);
  EXPECT_EQ(FindByName("Wave")->FindChild("Words")->Get<Text>()->text, "WAVE 1   3 left");

  // Kills all but the last one: the next wave comes when one or two are left.
  while (Waves().WavesCount == 1 && !Monsters().empty()) {
    // The list is fetched anew in each round, because the one that was killed has left it. The
    // loop also ends when nobody is left, so front() has an element.
    Kill(*Monsters().front());
    Play(0.1f);
  }
  EXPECT_EQ(Waves().WavesCount, 2);
  EXPECT_TRUE(PlayUntil(6, [&] { return Monsters().size() >= 4; }));
  EXPECT_FALSE(Match().Bots().empty());
}

// The second boss appears while the first one is still alive.
TEST_F(MonstersTest, EachKindAppearsAndFightsIncludingTwoBossesAtOnce) {
  // The result isn't checked here: what counts are the four monsters that are added below.
  PlayUntil(6, [&] { return !Waves().IsSpawning(); });
  for (const kv_AISync* monster : Monsters()) Rooms::Destroy(&monster->Owner());
  Play(0.1f);
  const std::vector<Ref<kv_AISync>> all{Add(MorkinType::Female, 1), Add(MorkinType::Monster1, 2),
                                        Add(MorkinType::BossCorran, 4), Add(MorkinType::BossCorran, 4)};
  for (const auto& one : all) ASSERT_TRUE(one);
  std::set<const AudioClip*> voices;
  // Sets of addresses show what is shared. The four monsters are of three kinds, so four trees but
  // three voices are expected: the two bosses share a clip, but two monsters on one tree would
  // disturb each other.
  std::set<const Tree*> trees;
  ASSERT_TRUE(
      PlayUntil(4, [&] { return std::ranges::all_of(all, [](auto& one) { return HasBrain(*one); }); }));
  for (const auto& one : all) {
    SCOPED_TRACE(EnumName(one->MorkinType));
    trees.insert(one->BehaviorInitializer()->BehaviorTree());
    voices.insert(one->Owner().FindChild("Voice")->Get<AudioSource>()->clip.get());
    EXPECT_TRUE(one->Gun());
    // As if this game had lost the master role and got it back.
    one->BehaviorInitializer()->ReleaseTree();
    // The tree was noted above, before its release. Taking the role again must give the monster a
    // tree and switch its agent on without a new spawn.
    one->BehaviorInitializer()->SetDataHolder();
    EXPECT_TRUE(HasBrain(*one));
  }
  EXPECT_EQ(trees.size(), all.size());
  EXPECT_EQ(voices.size(), 3u);
  // Waits until each of the four has hurt the player at least once. The player's record of damages
  // is kept by the attacker's name, so the two bosses need different names to be told apart.
  EXPECT_TRUE(PlayUntil(60, [&] {
    return std::ranges::all_of(all, [](auto& one) { return Player().damages.Contains(one->aiName); });
  }));
}

// Monsters reach the roofs and the bell tower, but can't hit players on high walls.
TEST_F(MonstersTest, PlayersOutOfTheMonstersReachDie) {
  // The monsters can't reach these three places. The places in the next lines are within their
  // reach, though some of them are high up, too.
  constexpr Vec3 kOuterWall{0, 5.16f, -27}, kNave{11.2f, 7.16f, 20}, kRuin{-5, 2.2f, -22};
  constexpr Vec3 kRoof{0, 3, 8}, kBellTower{-21.6f, 3, -21}, kTomb{-3.4f, 1.5f, 0.2f}, kMarsh{0, 0, -17};
  // The edge of a wall: the player hangs there, and the wall's top is above the player's feet.
  constexpr Vec3 kEdge{13.41f, 4.7f, 0.58f};
  // Puts the player at a place, lets the time pass and tells whether the warning is shown at the
  // end. The object's position is one unit above the feet, hence kUp. The player may be dead
  // already or die meanwhile; then it stops early and still reports the warning.
  const auto isWarnedAt = [](Vec3 feet, float seconds) {
    if (Match().OurPlayer) Match().OurPlayer->SetPosition(feet + kUp);
    PlayUntil(seconds, [] { return !Match().OurPlayer; });
    return kv_GameManager::KillZone->ActiveSelf();
  };
  for (const Vec3 place : {kRoof, kBellTower, kTomb, kEdge, kMarsh})
    EXPECT_FALSE(isWarnedAt(place, 2)) << place.x;
  // Half a second up there is too short for a warning, while the 3 seconds used below are enough.
  EXPECT_FALSE(isWarnedAt(kOuterWall, 0.5f)) << "a player who only jumps over the wall must not be warned";
  EXPECT_FALSE(isWarnedAt(kMarsh, 1));
  // Three rounds make 9 seconds out of reach and 9 within reach. That is more time outside than
  // the 8 seconds that kill at the end of this test, so the time within reach must count in the
  // player's favour.
  for (const Vec3 refuge : {kOuterWall, kNave, kRuin}) {
    EXPECT_TRUE(isWarnedAt(refuge, 3)) << refuge.x;
    EXPECT_FALSE(isWarnedAt(kMarsh, 3));
  }
  EXPECT_TRUE(kv_GameManager::isAlive)
      << "the player was within reach of the monsters half of the time, so they must survive";
  SceneObject& body = Create("Body");
  // The box stands for the body of a monster: it is on the same layer as hit boxes and carries the
  // player.
  body.layer = Physics::Layer("HitBox");
  body.Add<BoxCollider>();
  const auto isWarnedOnBody = [&](Vec3 top) {
    // The middle of the box is half a unit below the feet, so a box of height 1 ends exactly where
    // the player stands.
    body.SetPosition(top - kUp * 0.5f);
    return isWarnedAt(top, 3);
  };
  EXPECT_FALSE(isWarnedOnBody(kTomb + Vec3{0.8f, 1, 0}))
      << "a player whom a crowd of monsters pushes up at the tomb's edge must not be warned";
  EXPECT_TRUE(isWarnedOnBody(kMarsh + kUp * 2.3f)) << "a player who rides on a boss must be warned";
  // The body must go first, or the player could land on it in the marsh and the warning would
  // stay.
  DestroyNow(&body);
  EXPECT_FALSE(isWarnedAt(kMarsh, 3));
  // The same 3 seconds on the same wall led to a warning above, so the finished match is the sole
  // difference.
  Find<kv_RoomMenu>()->IsFinish = true;
  EXPECT_FALSE(isWarnedAt(kOuterWall, 3)) << "players must not be warned while they read the results";
  Find<kv_RoomMenu>()->IsFinish = false;
  // Two rounds of 4 seconds outside and 1 second within reach: the short returns don't make up for
  // the 8 seconds outside. If the player dies in the first round, isWarnedAt copes with the
  // missing player.
  for (int hops = 0; hops < 2; ++hops) {
    isWarnedAt(kOuterWall, 4);
    isWarnedAt(kMarsh, 1);
  }
  EXPECT_FALSE(kv_GameManager::isAlive)
      << "the player was hardly ever within reach of the monsters, so they must die";
  EXPECT_FALSE(kv_GameManager::KillZone->ActiveSelf());
}

TEST_F(MonstersTest, MonstersStayBelowAPlayer) {
  struct Case {
    const char* who;
    Vec3 player, monsters;
  };
  // Spawning may take 6 seconds and rising another 3, as in the first test, so 10 are enough for
  // both. Monsters without a brain would stay below for the wrong reason.
  ASSERT_TRUE(PlayUntil(10, [] {
    return !Waves().IsSpawning() && std::ranges::all_of(Monsters(), [](auto* one) { return HasBrain(*one); });
  }));
  Match().MorkinSpawnManager->WavesCount = 10;  // they run and leap
  SceneObject& crowd = Create("Crowd");
  crowd.layer = Physics::Layer("HitBox");
  crowd.Add<BoxCollider>();
  for (const Case& one : {Case{"lifted by a crowd, nearer to the roof", {5.7f, 2.05f, 5.7f}, {4, 1.4f, 3.4f}},
                          {"lifted on a chimney", {-8.6f, 5.2f, -4}, {-7.4f, 3.9f, -3.4f}}}) {
    // The box holds the player up in the air as a crowd would; without it they would fall to the
    // monsters.
    crowd.SetPosition(one.player - kUp * 0.5f);
    Match().OurPlayer->SetPosition(one.player + kUp);
    for (kv_AISync* const monster : Monsters()) monster->Owner().SetPosition(one.monsters);
    // A change of height by more than 2 counts as having left. From 1.4, for example, that means
    // above 3.4 or below -0.6, so small hops are allowed.
    const auto hasLeft = [&one](const kv_AISync* monster) {
      return std::abs(monster->Owner().Position().y - one.monsters.y) > 2;
    };
    // Here the time is expected to run out: the condition must stay false for the full 10 seconds.
    EXPECT_FALSE(PlayUntil(10, [&] { return std::ranges::any_of(Monsters(), hasLeft); })) << one.who;
  }
}

TEST_F(MonstersTest, MonstersHitPlayersWhoHangFromARoofOrStandOnALadder) {
  ASSERT_TRUE(PlayUntil(10, [] { return !Waves().IsSpawning(); }));
  for (const Vec3 place : {Vec3{5.71f, 3.59f, -5}, Vec3{-18.8f, 2.95f, -20.6f}}) {
    EXPECT_TRUE(PlayUntil(40, [&] {
      // The condition puts the player back before the next frame, because nothing else holds them
      // at the edge or on the ladder.
      Match().OurPlayer->SetPosition(place);
      return Player().health < Player().maxHealth;
    })) << place.x;
  }
}

// The slope to their right ends in a ledge, so the way to its top is long.
TEST_F(MonstersTest, MonstersDontJumpToPlacesBehindALedge) {
  // The two places are 5.7 apart and almost equally high. A straight leap looks short, which is
  // what tempts the monsters.
  constexpr Vec3 kBelowLedge{-24, 0.9f, -5.2f}, kPlayer{-24, 0.95f, 0.5f};
  ASSERT_TRUE(PlayUntil(10, [] {
    return !Waves().IsSpawning() && std::ranges::all_of(Monsters(), [](auto* one) { return HasBrain(*one); });
  }));
  Match().MorkinSpawnManager->WavesCount = 5;  // they jump aside, but not yet onto the player
  Match().OurPlayer->SetPosition(kPlayer);
  // The longest way that a monster has covered in one uninterrupted leap, over all rounds.
  float longest = 0;
  for (int round = 0; round < 10; ++round) {
    std::map<const kv_AISync*, float> ways;
    for (kv_AISync* const monster : Monsters()) monster->Owner().SetPosition(kBelowLedge);
    // The condition serves as a hook that runs after each frame. It returns false so that the
    // whole second is played.
    PlayUntil(1, [&] {
      for (kv_AISync* const monster : Monsters()) {
        const bool isJumping = monster->HeatAnimator()->State(0).name.starts_with("Leap");
        float& way = ways[monster];
        // Adds speed times the 0.02 seconds of a frame and starts at 0 again when the leap ends. A
        // speed of 5 over 10 frames gives 1, for example. The factor must match the step in
        // PlayUntil.
        way = isJumping ? way + Length(monster->velocity) * 0.02f : 0;
        longest = std::max(longest, way);
      }
      return false;
    });
  }
  // Without this check the next one would also pass if the monsters just stood there.
  EXPECT_GT(longest, 0) << "no monster has jumped";
  EXPECT_LT(longest, 3) << "a monster has dashed around the ledge";
}

TEST_F(MonstersTest, ABossThatDiesImmediatelyIsHarmless) {
  PlayUntil(6, [&] { return !Waves().IsSpawning(); });
  const std::size_t others = Monsters().size();
  const auto boss = Add(MorkinType::BossCorran, 4);
  ASSERT_TRUE(boss);
  // No frame has run since the boss was made, so it dies before it has risen or received a brain.
  Kill(*boss);
  Play(0.5f);
  EXPECT_FALSE(boss);
  EXPECT_EQ(Monsters().size(), others);
}

// What the last master has said about the wave applies here, too.
TEST_F(MonstersTest, AnInvalidCountIsHarmless) {
  // The two methods aren't accessible from here, and the using declaration opens them. Their
  // member pointers still belong to MorkinSpawnManager, so they can be applied to the real object
  // without a cast.
  struct Opened : MorkinSpawnManager {
    using MorkinSpawnManager::ListCalls, MorkinSpawnManager::WhenMasterSwitched;
  };
  MorkinSpawnManager& waves = *Match().MorkinSpawnManager;
  CallList calls;
  (waves.*&Opened::ListCalls)(calls);
  PlayUntil(6, [&] { return !waves.IsSpawning(); });
  // One count is far below zero and the other is the largest int, where adding one would overflow.
  // Both are sent the way a master would send them. Then this game becomes the master and must
  // still finish the wave in time, with the same object in both rounds.
  for (const int count : {-1'000'000'000, std::numeric_limits<int>::max()}) {
    for (const char* call : {"SyncCountLiveMorkins", "SyncCountSpawnMorkins"})
      ASSERT_TRUE(calls.Find(call)->run(waves, {count}, {}));
    (waves.*&Opened::WhenMasterSwitched)(Rooms::LocalPlayer());
    EXPECT_TRUE(PlayUntil(10, [&] { return !waves.IsSpawning(); })) << count;
  }
}

}
