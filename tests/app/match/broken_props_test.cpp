// The level's crates, panes and barrels in a match of two players.
#include "game/match/player/player_damage_manager.h"
#include "game/match/weapons/blast.h"
#include "game/match/weapons/destructible_object.h"
#include "tests/app/match/match_games.h"

namespace {

// Ann breaks a barrel, and both games count the props that are left and look for a blast. Both run
// the same test body, and isAnn and isBob choose who acts. The calls of Play stand outside these
// branches, so that both games pass through the same time.
class BrokenPropsTest : public MatchGames {
 protected:
  static std::size_t Left() { return FindAll<DestructibleProps>().size(); }
  // A prop with a DestroyFx counts as a barrel. The result is null once none is left.
  static DestructibleProps* FirstBarrel() {
    for (DestructibleProps* prop : FindAll<DestructibleProps>())
      if (prop->DestroyFx) return prop;
    return nullptr;
  }
};

TEST_F(BrokenPropsTest, PropsBrokenByOnePlayerAreBrokenForAll) {
  Enter(GameMode::FFA);
  Deploy();
  Manager().SetBotCanSpawn(false);
  const std::size_t before = Left();
  ASSERT_TRUE(FirstBarrel());
  auto& health = *Manager().OurPlayer->Get<kv_PlayerDamageManager>();
  // Bob goes to the first barrel of his own game and Ann breaks the first of hers, so both games
  // must list the props in the same order.
  if (isBob) Manager().OurPlayer->SetPosition(FirstBarrel()->Owner().Position() + Vec3(2, 0.9f, 0));
  Play(0.2f);
  if (isAnn) FirstBarrel()->GetDamage(1000, Vec3{0}, "Ann");
  Play(0.1f);
  EXPECT_LT(Left(), before);
  EXPECT_TRUE(Find<kv_Blast>());
  // The barrel hurts Bob once, not once per game.
  if (isBob) {
    EXPECT_LT(health.health, health.maxHealth);
    EXPECT_GT(health.health, 0);
  }
}

TEST_F(BrokenPropsTest, LateJoinersSeeBrokenPropsWithoutAnotherExplosion) {
  LogIn();
  EnterLobby();
  if (isAnn) Rooms::Create("room", RoomFor(GameMode::FFA, 600));
  Play(0.1f);
  if (isAnn) Rooms::LoadLevel("Kestrun");
  Play(1);
  std::size_t before = 0;
  // The props are counted before the hit, in the same branch.
  if (isAnn) before = Left(), FirstBarrel()->GetDamage(1000, Vec3{0}, "Ann");
  Play(4);
  if (isBob) Rooms::Join("room");
  bool hasExploded = false;
  // Looks after each of 100 short steps, two seconds in all, because a blast could come and go
  // between two distant checks.
  for (int frame = 0; frame < 100; ++frame) {
    Play(0.02f);
    hasExploded = hasExploded || Find<kv_Blast>();
  }
  EXPECT_FALSE(hasExploded);
  // Each game publishes its own count, so that the other can compare it with what it sees itself.
  Rooms::LocalPlayer()->SetProperties({{"props", static_cast<int>(Left())}});
  Play(0.1f);
  EXPECT_EQ(Property<int>(Rooms::FindPlayer(isAnn ? 2 : 1)->Table(), "props"), static_cast<int>(Left()));
  if (isAnn) {
    EXPECT_LT(Left(), before);
  }
}

}
