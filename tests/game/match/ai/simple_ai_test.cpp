// Bots without a behaviour tree: one that fights on its own, and one that the tutorial controls.
#include "engine/time/time.h"
#include "game/match/ai/ai_humanoid.h"
#include "game/match/ai/ai_tutor.h"
#include "tests/game/account/store_test.h"
#include "tests/game/match/ai/skirmish.h"

namespace {

// Sets up bots without behaviour trees on a walkable field, plays some time and checks whom they
// target and hurt. The constructor opens an offline room, lets its messages arrive in each frame's
// Messages phase, and only then prepares templates, field and match. AddBot registers a prefab for
// one brain type, spawns it through the room and enters it in the match's list of bots. The tests
// then read target, velocity and health from the bots' components.
class SimpleAITest : public StoreTest {
 protected:
  SimpleAITest() {
    Rooms::SetOffline(true);
    Rooms::Create("room", {});
    Frame::At(Phase::Messages, Rooms::Receive);
    PrepareSkirmish();
    BuildField();
    match = &AddMatch();
  }
  template <class Brain>
  Brain& AddBot(const std::string& name, Vec3 at) {
    Template::Register("Prefabs/AI/" + name, [](SceneObject& root) {
      BuildSkirmishBot(root);
      // BuildSkirmishBot also adds a child that starts a behaviour tree. It has to go, or a tree
      // would drive the bot alongside the brain added below.
      DestroyNow(root.FindChild("Brain"));
      auto& gun = root.AddChild("Gun").Add<kv_Gun>();
      gun.typeOfGun = kv_Gun::weaponType::Machinegun;
      gun.damage = 10;
      gun.range = 20;
      gun.fireRate = 0.1f;
      root.Add<Brain>().IsAI = true;
    });
    const auto made = Rooms::InstantiateForRoom("Prefabs/AI/" + name, at, kNoTurn, {});
    made->name = made->Get<kv_AISync>()->aiName = name;
    match->Bots().push_back(made);
    return *made->Get<Brain>();
  }
  static float HealthOf(const kv_SimpleAI& bot) { return bot.Get<kv_PlayerDamageManager>()->health; }

  Ref<kv_GameManager> match;
};

TEST_F(SimpleAITest, TwoBotsFindAndFightEachOther) {
  auto &one = AddBot<kv_AIHumanoid>("Ashen", {0, 0, 0}), &other = AddBot<kv_AIHumanoid>("Cinder", {0, 0, 12});
  Play(1.2f);
  EXPECT_EQ(one.Target(), &other.Owner());
  EXPECT_EQ(one.Get<kv_AISync>()->target, &other.Owner());
  while (HealthOf(one) > 0 && HealthOf(other) > 0 && Time::Now() < 60) Play(0.1f);
  // If the loop ends at the time limit with both alive, this picks the second bot, and the check
  // for zero health fails as it should.
  const auto& dead = HealthOf(one) > 0 ? other : one;
  EXPECT_EQ(HealthOf(dead), 0);
  EXPECT_EQ(dead.Get<kv_PlayerDamageManager>()->m_LastShot, &dead == &one ? "Cinder" : "Ashen");
}

TEST_F(SimpleAITest, ASimpleBotHurtsNearbyEnemies) {
  const auto& bot = AddBot<kv_SimpleAI>("Ashen", {0, 0, 0});
  const auto& victim = AddBot<kv_AITutor>("Cinder", {0, 0, 4});
  Play(3);
  EXPECT_EQ(HealthOf(bot), 100);
  EXPECT_LT(HealthOf(victim), 100);
  EXPECT_EQ(victim.Get<kv_PlayerDamageManager>()->m_LastShot, "AI");
}

TEST_F(SimpleAITest, AScriptedBotFightsOnlyWhenAllowed) {
  auto &bot = AddBot<kv_AITutor>("Ashen", {0, 0, 0}), &victim = AddBot<kv_AITutor>("Cinder", {0, 0, 8});
  SceneObject& hand = Create("Hand");
  hand.Add<MoveTransform>();
  Play(1.2f);
  EXPECT_FALSE(bot.Target());
  hand.SetPosition({1, 0, 0});
  PlayFrame();
  PlayFrame();
  // One metre within 0.02 s makes 50 m/s. A frame later the bot has arrived and the velocity is
  // back to zero.
  EXPECT_EQ(bot.Get<kv_AISync>()->velocity.x, 50);
  PlayFrame();
  EXPECT_EQ(bot.Owner().Position(), Vec3(1, 0, 0));
  EXPECT_EQ(bot.Get<kv_AISync>()->velocity, Vec3(0));

  bot.TraceTarget = true;
  Play(1);
  EXPECT_EQ(bot.Target(), &victim.Owner());
  // Tracing alone finds the target but does no harm. Damage starts only after CanFire is set as
  // well.
  EXPECT_EQ(HealthOf(victim), 100);
  bot.CanFire = true;
  Play(0.5f);
  EXPECT_LT(HealthOf(victim), 100);
}

}
