/*
 * Checks when grenades explode and whom the explosion harms. Throw builds a grenade from the
 * fixture's shot and explosion, so a test changes shot before it calls Throw. The grenade then
 * leaves a kv_Blast, which does the damage. The first test needs no grenade and asks a blast
 * directly for the damage at a distance.
 */
#include "game/match/weapons/blast.h"

#include "engine/physics/rigid_body.h"
#include "game/match/weapons/destructible_object.h"
#include "game/match/weapons/grenade.h"
#include "tests/game/match/arena_test.h"
#include "tests/support/blocks.h"

namespace {

class BlastTest : public ArenaTest {
 protected:
  BlastTest() {
    explosion = Template::Register("test/explosion", [](SceneObject& root) { root.Add<kv_Blast>(); });
    shot.m_damage = 100;
    shot.m_range = 10;
  }
  kv_Grenade& Throw(Vec3 from, float fuse) {
    SceneObject& made = Create("Grenade");
    made.SetPosition(from);
    made.tag = "Projectile";
    made.Add<SphereCollider>().radius = 0.06f;
    made.Add<RigidBody>();
    auto& grenade = made.Add<kv_Grenade>();
    grenade.explosion = explosion;
    grenade.TimeToExploit = fuse;
    grenade.SetUp(shot);
    return grenade;
  }

  std::shared_ptr<Template> explosion;
  kv_BulletInitSettings shot;
};

TEST_F(BlastTest, DamageDecreasesTowardsTheRadius) {
  struct Case {
    float damage, radius, distance;
    int harm;
  };
  kv_Blast& blast = Create("Blast").Add<kv_Blast>();
  blast.isNetwork = true;
  SceneObject& victim = Create("Victim");
  // The damage falls in a straight line to 0 at the radius: 100 * (1 - 2.5 / 10) = 75. Fractions
  // are dropped, so 99.9 becomes 99. With a radius of 0, only a victim at the very centre is hurt,
  // and nothing may be divided by the radius.
  for (const Case& one :
       {Case{100, 10, 0, 100}, Case{100, 10, 2.5f, 75}, Case{100, 10, 9.99f, 0}, Case{100, 10, 12, 0},
        Case{99.9f, 10, 0, 99}, Case{100, 0, 0, 100}, Case{100, 0, 1, 0}}) {
    blast.explosionDamage = one.damage;
    blast.explosionRadius = one.radius;
    victim.SetPosition({0, 0, one.distance});
    EXPECT_EQ(blast.CalculatePlayerDamage(victim), one.harm) << one.distance << " of " << one.radius;
  }
}

TEST_F(BlastTest, GrenadesExplodeOnceAndOnBodiesImmediately) {
  Enter(GameMode::FFA);
  AddBlock({0, -0.5f, 0}, {20, 1, 20});
  const Ref<kv_Grenade> onGround = &Throw({0, 0.2f, 0}, 0.5f);
  Play(1.2f);
  // The fuse of 0.5 s doesn't simply run from the throw: the grenade must still be there after 1.2
  // s and be gone after 1.7 s.
  EXPECT_TRUE(onGround);
  Play(0.5f);
  EXPECT_FALSE(onGround);
  EXPECT_EQ(FindAll<kv_Blast>().size(), 1u);
  Play(3);
  EXPECT_TRUE(FindAll<kv_Blast>().empty());

  // The two blocks meet at x = 0, where the grenade falls, so it can touch both at once and must
  // still explode only once. Its fuse of 10 s can't be the cause within half a second.
  for (const float x : {-0.5f, 0.5f}) AddBlock({x, 0.5f, 5}, {1, 1, 1}).Owner().tag = "BodyPart";
  const Ref<kv_Grenade> onBodies = &Throw({0, 1.2f, 5}, 10);
  Play(0.5f);
  EXPECT_FALSE(onBodies);
  EXPECT_EQ(FindAll<kv_Blast>().size(), 1u);
}

TEST_F(BlastTest, OnlyTheThrowersGameCausesDamage) {
  Enter(GameMode::FFA);
  auto& prop = AddBlock({0, 0, 5}, {1, 1, 1}).Owner().Add<DestructibleObject>();
  prop.Owner().tag = "DestructibleObject";
  // The shot from another game comes first and must leave the prop at 100. The own one then takes
  // 100 * (1 - 5 / 10) = 50, as the prop is halfway to the radius.
  for (const bool isNetwork : {true, false}) {
    shot.isNetwork = isNetwork;
    Throw({0, 0, 0}, 10).Detonation();
    Play(0.1f);
    EXPECT_EQ(prop.health, isNetwork ? 100 : 50);
  }
}

TEST_F(BlastTest, ABotsGrenadeCountsForItAndSparesItsTeam) {
  Enter(GameMode::TDM);
  match->SpawnBots();
  Play(1);
  ASSERT_GE(match->Bots().size(), 2u);
  const auto& bots = match->Bots();
  const Ref<SceneObject> thrower = bots[0], victim = bots[1];
  shot.m_ownername = thrower->name;
  // The order matters: the teammate loses nothing in the first round, so the enemy starts the
  // second with 100 and ends with 100 - 40 = 60.
  for (const Team side : {Team::Delta, Team::Recon}) {
    thrower->Get<kv_AISync>()->SetTeam(Team::Delta);
    victim->Get<kv_AISync>()->SetTeam(side);
    shot.m_damage = 40;
    Throw(victim->Position(), 10).Detonation();
    Play(0.1f);
    const auto& health = *victim->Get<kv_PlayerDamageManager>();
    EXPECT_EQ(health.health, side == Team::Delta ? 100 : 60);
    EXPECT_EQ(health.m_LastShot, side == Team::Delta ? "" : thrower->name);
  }
}

}
