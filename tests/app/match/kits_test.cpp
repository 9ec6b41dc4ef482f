// Kits placed in the level, and kits called from the air, in the games of two players.
#include "game/match/weapons/kits.h"
#include "content/match/match_scene.h"
#include "engine/input/input.h"
#include "engine/scene/find.h"
#include "engine/scene/template.h"
#include "game/match/event_handler.h"
#include "game/match/player/player_damage_manager.h"
#include "game/match/rules/game_manager.h"
#include "game/match/weapons/gun.h"
#include "game/match/weapons/gun_manager.h"
#include "game/match/weapons/supply_drops.h"
#include "tests/app/match/avatar_games.h"
#include "tests/support/blocks.h"

namespace {

// Checks in both games that a kit heals or refills the player who takes it, and that its state
// agrees on both sides. Each test body runs once as Ann and once as Bob, so the branches decide
// who acts, and the shared Play calls carry the result to the other game.
constexpr Vec3 kKit{0, 0.1f, 6};

class KitsTest : public AvatarGames {
 protected:
  KitsTest() {
    AddBlock({0, -0.5f, 0}, {200, 1, 200});
    SceneObject& root = Create("GameManager");
    root.Add<kv_GameManager>();
    kit = &Instantiate(*Resources::Load<Template>("Kits/MedKit"), kKit, kNoTurn);
    AddKits({root, root, {}});
  }
  // Only x and z of the place count. The height is fixed at 0.9, because the floor's top is at y =
  // 0.
  static void StandOn(SceneObject& avatar, Vec3 place) { avatar.SetPosition({place.x, 0.9f, place.z}); }
  float& Health() { return own->Get<kv_PlayerDamageManager>()->health; }

  Ref<SceneObject> kit;
};

TEST_F(KitsTest, AMedKitHealsInjuredPlayersAndReappears) {
  Enter();
  if (isBob) StandOn(*own, kKit);
  Play(0.2f);
  EXPECT_TRUE(kit->Active());  // Bob isn't hurt, so he doesn't need it
  for (int life = 0; life < 2; ++life) {
    if (isAnn) {
      Health() = 30;
      StandOn(*own, kKit);
    }
    Play(0.2f);
    EXPECT_FALSE(kit->Active());
    if (isAnn) {
      EXPECT_EQ(Health(), 80);
      // With 80 of 100 health Ann still counts as injured, so she must step away or she would take
      // the kit as soon as it returns.
      StandOn(*own, {20, 0, 0});
    }
    Play(20);
    EXPECT_TRUE(kit->Active());
  }
}

// Bob is already on the kit when he gets hurt, so healing can't depend on the moment of stepping
// onto it.
TEST_F(KitsTest, PlayersHitWhileStandingOnAMedKitAreHealed) {
  Enter();
  if (isBob) StandOn(*own, kKit);
  Play(0.2f);
  if (isBob) Health() = 30;
  Play(0.2f);
  EXPECT_EQ(Health(), isBob ? 80 : 100);
  EXPECT_FALSE(kit->Active());
}

TEST_F(KitsTest, CalledAmmunitionIsForWhoeverTakesIt) {
  Enter();
  if (isAnn) kv_EventHandler::KitAirEvent({0, kInfinity, 0}, 0);  // an impossible place
  Play(0.1f);
  EXPECT_FALSE(Find<kv_AirInstance>());
  if (isAnn) Input::FeedKey(Key::J, true);
  Play(5.5f);
  const Ref<kv_AmmoKit> dropped = Find<kv_AmmoKit>();
  ASSERT_TRUE(dropped);
  const Vec3 place = dropped->Owner().Position();
  EXPECT_LT(place.y, 0.1f);
  EXPECT_GT(place.z, 3);
  if (isBob) {
    const kv_Gun& gun = *own->GetBelow<kv_GunManager>()->CurrentGun();
    // The count is copied first, because gun refers to the live weapon.
    const int clips = gun.clipsLeft;
    StandOn(*own, place);
    PlayFrame();
    PlayFrame();
    EXPECT_EQ(gun.clipsLeft, clips + 2);
  }
  Play(0.2f);
  EXPECT_FALSE(dropped);
}

TEST_F(KitsTest, CalledKitsAreLimited) {
  Enter();
  if (isBob) {
    for (int i = 0; i < 100; ++i) kv_EventHandler::KitAirEvent({0, 0, 1000}, 0);
  }
  Play(0.1f);
  EXPECT_EQ(FindAll<kv_AirInstance>().size(), 12u);
  // Bob's 100 calls left 12 drops. One more from Ann makes 13, so the limit applies to each caller
  // and not to the match.
  if (isAnn) kv_EventHandler::KitAirEvent({0, 0, 1000}, 0);
  Play(0.1f);
  EXPECT_EQ(FindAll<kv_AirInstance>().size(), 13u);
}

}
